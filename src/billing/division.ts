/** How the amounts on a bill, line by line, are parted between its guests. */
import { roundUptoN } from '../common/money'
import type { Bill, BillFeeLine, BillGuest } from '../database/schema'
import { billAmount, shareOut, sum } from './amounts'

export interface GuestItem {
  item_quantity?: number | null
  item_price?: number | null
  /** What staff took off these units. */
  discount?: number
}

/** A bill, and what the dishes of each guest cost. */
export interface Division {
  whole: Whole
  dishes: readonly Cost[]
  coin: number
}

export function divisionOf(bill: Bill, items: readonly (readonly GuestItem[])[], coin: number): Division {
  const dishes = items.map(costOf)
  const discount = sum(dishes, (own) => own.discount)
  const fees = bill.fees.map((line) => ({ ...line, fee: billAmount(line.fee ?? 0) }))
  return { whole: { ...bill, fees, cost: (bill.item_total ?? 0) - discount, discount }, dishes, coin }
}

export type Shares = readonly (BillGuest | undefined)[]

/** What is left of the bill once these shares are taken out. */
export const restAfter = (shares: Shares, { whole, dishes }: Division): Whole =>
  shares.reduce<Whole>((rest, share, place) => (share ? without(rest, share, dishes[place]) : rest), whole)

/** What everybody else has then, by what their dishes cost. */
export function partsAfter(shares: Shares, division: Division): Part[] {
  const open = division.dishes.map((own, place) => (shares[place] ? nothing : own))
  return partsOf(restAfter(shares, division), open, division.coin)
}

/** A share as it was paid, without what has been taken off its dishes since. */
export function shareOfDishes(share: BillGuest, place: number, { dishes, coin }: Division): BillGuest {
  const own = dishes[place]
  const [cost, before] = [share.item_total ?? 0, costBeforeDiscount(share)]
  const now = roundUptoN(own.cost)
  // Without a portion that was free they cost the same, but other lines come to it.
  const isSameCost = now === cost && roundUptoN(own.cost + own.discount) < before
  if (now >= cost && !isSameCost) return share
  return { ...share, ...partsOf({ ...share, cost, discount: before - cost }, [own], coin)[0] }
}

/** Dishes have come back to the guest since. */
export const hasMore = (share: BillGuest, place: number, { dishes }: Division): boolean =>
  roundUptoN(dishes[place].cost + dishes[place].discount) > costBeforeDiscount(share)

/** What a guest's dishes cost without what staff took off single ones. */
const costBeforeDiscount = ({ fees, item_total }: BillGuest): number =>
  fees.find(({ id }) => id === 'item_total')?.fee ?? item_total ?? 0

/** What a guest's dishes cost, after the discount that staff gave on single ones. */
interface Cost {
  cost: number
  discount: number
}

const nothing: Cost = { cost: 0, discount: 0 }

export type Part = Pick<BillGuest, 'item_total' | 'bill_total' | 'savings' | 'earnings' | 'tax' | 'fees'>
type Whole = Pick<Bill, 'bill_total' | 'savings' | 'earnings' | 'tax' | 'fees'> & Cost

function costOf(items: readonly GuestItem[]): Cost {
  const discount = sum(items, (item) => item.discount ?? 0)
  return { cost: calculateItemTotal(items) - discount, discount }
}

/** What each guest has of every amount. Dishes that are nobody's keep their part too. */
function partsOf(whole: Whole, dishes: readonly Cost[], coin: number): Part[] {
  const costs = dishes.map(({ cost }) => cost)
  const others = roundUptoN(Math.max(whole.cost - sum(costs, Number), 0))
  const share = (amount: number | null, unit?: number) => shareOut(amount ?? 0, [...costs, others], unit)
  const totals = share(Math.max(whole.bill_total ?? 0, 0), coin)
  const [savings, earnings, taxes] = [share(whole.savings), share(whole.earnings), share(whole.tax)]
  const lines = whole.fees.map((line) => ({
    line,
    fees: share(line.id === 'item_total' ? 0 : (line.fee ?? 0) - ofDishes(line, whole)),
    taxes: share(line.tax),
  }))
  return dishes.map((own, place) => ({
    item_total: roundUptoN(own.cost),
    bill_total: totals[place],
    savings: savings[place],
    earnings: earnings[place],
    tax: taxes[place],
    fees: lines.map(({ line, fees, taxes }) => ({
      ...line,
      fee: roundUptoN(ofDishes(line, own) + fees[place]),
      tax: taxes[place],
    })),
  }))
}

/** What stands on a line for these dishes alone; all else on it is everybody's. */
function ofDishes({ id }: Pick<BillFeeLine, 'id'>, { cost, discount }: Cost): number {
  if (id === 'item_total') return cost + discount
  return id === 'coupon_discount' ? -discount : 0
}

function without(whole: Whole, share: BillGuest, own: Cost): Whole {
  const less = (amount: number | null, paid: number | null | undefined) => (amount ?? 0) - (paid ?? 0)
  return {
    cost: whole.cost - own.cost,
    discount: whole.discount - own.discount,
    bill_total: less(whole.bill_total, share.bill_total),
    savings: less(whole.savings, share.savings),
    earnings: less(whole.earnings, share.earnings),
    tax: less(whole.tax, share.tax),
    fees: whole.fees.map((line) => {
      const own = share.fees.find(({ id }) => id === line.id)
      return { ...line, fee: less(line.fee, own?.fee), tax: less(line.tax, own?.tax) }
    }),
  }
}

export const calculateItemTotal = (items: readonly GuestItem[]): number =>
  sum(items, ({ item_quantity, item_price }) => (item_quantity ?? 0) * (item_price ?? 0))
