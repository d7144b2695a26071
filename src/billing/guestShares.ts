import { roundUptoN } from '../common/money'
import type { Bill, BillFeeLine, BillGuest } from '../database/schema'
import { billAmount, shareOut, sum } from './amounts'
import { hasPaid, keptFrom, owingAgain } from './splits'

interface GuestItem {
  item_quantity?: number | null
  item_price?: number | null
  /** What staff took off these units. */
  discount?: number
}

/**
 * Divides a bill by what each guest's dishes cost. Whoever has paid keeps the share that they paid: what has come onto
 * the bill since, or off it, is for the others. But what was taken off their own dishes comes off their own share.
 * All shares are whole coins and come to the total, as far as its dishes are somebody's.
 */
export function updateBillGuestsAfterSave(
  bill: Bill,
  guests: readonly { guest_id: string | null }[],
  items: readonly (readonly GuestItem[])[],
  coin: number,
): BillGuest[] {
  const { item_total, bill_total, savings, earnings, tax } = bill
  const ids = items.map((_, place) => guests[place]?.guest_id ?? '')
  const paid = ids.map((id) => bill.guests.find((share) => share.guest_id === id && hasPaid(share)))
  if (item_total == null || bill_total == null || savings == null || earnings == null || tax == null) {
    return paid.flatMap((share) => share ?? [])
  }

  const dishes = items.map(costOf)
  const discount = sum(dishes, (own) => own.discount)
  const fees = bill.fees.map((line) => ({ ...line, fee: billAmount(line.fee ?? 0) }))
  const whole = { ...bill, fees, cost: item_total - discount, discount }
  const restAfter = (kept: readonly (BillGuest | undefined)[]) =>
    kept.reduce<Whole>((rest, share, place) => (share ? without(rest, share, dishes[place]) : rest), whole)

  const held = paid.map((share) => (share ? keptFrom(share, bill) : 0))
  const asPaid = paid.map((share, place) => {
    const now = share && shareOfDishes(share, dishes[place], coin)
    if (!now || held[place] === share.bill_total) return now
    // What has gone back was rounded with the bill of that time.
    return Math.abs((now.bill_total ?? 0) - held[place]) < coin + 0.005 ? { ...now, bill_total: held[place] } : now
  })
  // A late discount may leave less than has been paid. Then everybody has their part of the bill as it stands, but
  // nobody who has paid gets a larger one.
  const isTooLittle = billAmount(restAfter(asPaid).bill_total ?? 0) < -coin
  const asItStands = partsOf(whole, dishes, coin)
  const isSettled = (share: BillGuest, place: number) =>
    owingAgain(share, bill, coin) === share &&
    !(isTooLittle && (share.bill_total ?? 0) >= (asItStands[place].bill_total ?? 0))
  const settled = asPaid.map((share, place) => (share && isSettled(share, place) ? share : undefined))
  const taker = settled.every(Boolean) ? takerOfRest(held, settled, restAfter(settled), coin) : -1
  const kept = settled.map((share, place) => (place === taker ? undefined : share))
  const open = dishes.map((own, place) => (kept[place] ? nothing : own))
  return partsOf(restAfter(kept), open, coin).map((part, place) => {
    const unpaid = { guest_id: ids[place], balance: part.bill_total, paid: 0, payment_ids: [] }
    return kept[place] ?? owingAgain({ ...(paid[place] ?? unpaid), ...part }, bill, coin)
  })
}

/**
 * Once everybody has paid, a void may round the total otherwise than their shares, and nobody is left to owe the coin.
 * It comes off the largest sum that somebody gets back, or is added to it. If nobody gets any, it is nobody's.
 */
function takerOfRest(
  held: readonly number[],
  shares: readonly (BillGuest | undefined)[],
  rest: Whole,
  coin: number,
): number {
  const left = billAmount(rest.bill_total ?? 0)
  const overpaid = shares.map((share, place) => held[place] - (share?.bill_total ?? 0))
  const most = Math.max(...overpaid)
  if (most < 0.005 && isOnlyRounding(rest, [], coin)) return -1
  return left !== 0 && left <= most + 0.005 && rest.cost < 0.01 ? overpaid.indexOf(most) : -1
}

/**
 * Whether these shares come to the bill but for rounding: a dish, a top-up or a discount is on its lines. Those of a share
 * are in whole cents.
 */
export function isOnlyRounding(bill: Pick<Bill, 'fees'>, shares: readonly BillGuest[], coin: number): boolean {
  const exact = ({ fees }: Pick<Bill, 'fees'>) =>
    sum(fees, ({ id, fee }) => (id === 'round_off' ? 0 : billAmount(fee ?? 0)))
  return Math.abs(exact(bill) - sum(shares, exact)) < Math.max(coin / 2, 0.015)
}

function shareOfDishes(share: BillGuest, own: Cost, coin: number): BillGuest {
  const [cost, before] = [share.item_total ?? 0, costBeforeDiscount(share)]
  const now = roundUptoN(own.cost)
  // Without a portion that was free they cost the same, but other lines come to it.
  const isSameCost = now === cost && roundUptoN(own.cost + own.discount) < before
  if (now >= cost && !isSameCost) return share
  return { ...share, ...partsOf({ ...share, cost, discount: before - cost }, [own], coin)[0] }
}

/** What a guest's dishes cost without what staff took off single ones. */
const costBeforeDiscount = ({ fees, item_total }: BillGuest): number =>
  fees.find(({ id }) => id === 'item_total')?.fee ?? item_total ?? 0

/** What a guest's dishes cost, after the discount that staff gave on single ones. */
interface Cost {
  cost: number
  discount: number
}

const nothing: Cost = { cost: 0, discount: 0 }

type Part = Pick<BillGuest, 'item_total' | 'bill_total' | 'savings' | 'earnings' | 'tax' | 'fees'>
type Whole = Pick<Bill, 'bill_total' | 'savings' | 'earnings' | 'tax' | 'fees'> & Cost

function costOf(items: readonly GuestItem[]): Cost {
  const discount = sum(items, (item) => item.discount ?? 0)
  return { cost: calculateItemTotal(items) - discount, discount }
}

/** What each guest has of every amount. Dishes that are nobody's keep their part too. */
function partsOf(whole: Whole, dishes: readonly Cost[], coin: number): Part[] {
  const costs = dishes.map(({ cost }) => cost)
  const others = Math.max(whole.cost - sum(costs, Number), 0)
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

interface Units {
  readonly order_item_id?: string | null
  readonly item_quantity?: number | null
}

/** The guest's part of what staff took off a dish that several guests share. */
export function discountFor(
  guestId: string | null,
  {
    order_item_id,
    item_quantity,
    item_discount,
  }: Units & { readonly item_discount?: { amount?: number | null } | null },
  guests: readonly { readonly guest_id?: string | null; readonly items?: readonly Units[] | null }[],
): number {
  if (!item_discount?.amount) return 0
  const units = guests.map(({ items }) => items?.find((own) => own.order_item_id === order_item_id)?.item_quantity ?? 0)
  const left = Math.max((item_quantity ?? 0) - sum(units, (count) => count), 0)
  return shareOut(item_discount.amount, [...units, left])[guests.findIndex(({ guest_id }) => guest_id === guestId)]
}

interface Line {
  readonly id?: string | null
  readonly fee_name?: string | null
  readonly fee?: number | null
}

/** A guest's lines as they come to what the guest pays: the round-off takes what rounding each of them leaves over. */
export function guestLines({ fees, bill_total }: { fees?: readonly Line[] | null; bill_total?: number | null }) {
  const lines = (fees ?? []).map(({ id = null, fee_name = null, fee }) => ({ id, fee_name, fee: billAmount(fee ?? 0) }))
  const roundOff = lines.find(({ id }) => id === 'round_off') ?? { id: 'round_off', fee_name: 'Round Off', fee: 0 }
  const others = lines.filter((line) => line !== roundOff)
  const fee = roundUptoN((bill_total ?? 0) - sum(others, (line) => line.fee))
  return fee === 0 && others.length === lines.length ? lines : [...others, { ...roundOff, fee }]
}

export const calculateItemTotal = (items: readonly GuestItem[]): number =>
  sum(items, ({ item_quantity, item_price }) => (item_quantity ?? 0) * (item_price ?? 0))
