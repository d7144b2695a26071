import { roundUptoN } from '../common/money'
import type { Bill, BillFeeLine, BillGuest } from '../database/schema'
import { billAmount, shareOut, sum } from './amounts'
import {
  divisionOf,
  partsAfter,
  restAfter,
  shareOfDishes,
  type Division,
  type GuestItem,
  type Part,
  type Shares,
} from './division'
import { givenToTable, hasPaid, isPaidAsWhole, payersOf, sumOfTable } from './splits'

/**
 * Divides a bill by what each guest's dishes cost. Whoever has paid for themselves keeps the share that they paid: what
 * has come onto the bill since, or off it, is for the others. But what was taken off their own dishes goes back to them.
 *
 * All shares are whole coins and come to the total, as far as its dishes are somebody's. The coins that rounding leaves
 * over are with those who still owe; once nobody does, with those who get money back.
 */
export function updateBillGuestsAfterSave(
  bill: Bill,
  guests: readonly { guest_id: string | null }[],
  items: readonly (readonly GuestItem[])[],
  coin: number,
): BillGuest[] {
  const { item_total, bill_total, savings, earnings, tax } = bill
  if (item_total == null || bill_total == null || savings == null || earnings == null || tax == null) {
    return bill.guests.filter(hasPaid)
  }
  const payers = payersOf(bill)
  // Also those who have left with all of their dishes.
  const ids = [...new Set([...guests, ...payers].map(({ guest_id }) => guest_id))]
  const kept = ids.map((id) => payers.find(({ guest_id }) => guest_id === id)?.kept ?? 0)
  const stored = ids.map((id) => bill.guests.find(({ guest_id }) => guest_id === id))
  const division = divisionOf(
    bill,
    ids.map((_, place) => items[place] ?? []),
    coin,
  )
  const settled = settledShares(stored, kept, division)
  const overpaid = settled.map((share, place) => (share ? billAmount(kept[place] - totalOf(share)) : 0))
  const refunds = Math.max(billAmount(sum(overpaid, Number) - givenToTable(bill)), 0)
  // What the table owes if all of that goes back.
  const due = billAmount(sumOfTable(bill, coin) + refunds)

  // Those who still owe pay it among them: nobody's refund pays for their dishes.
  const parts = partsAfter(settled, division)
  const debts = parts.map((part, place) => (settled[place] ? 0 : Math.max(billAmount(totalOf(part) - kept[place]), 0)))
  const nobodys = billAmount(totalOf(restAfter(settled, division)) - sum(parts, totalOf))
  const isWhole = isPaidAsWhole(bill)
  const isOpen = !isWhole && guests.some((_, place) => debts[place] > 0)
  const balances = shareOut(isOpen ? due : 0, [...debts, nobodys], coin)

  // Once nobody does, it comes off the refunds. What is too much is theirs too, unless somebody has paid for all.
  const isTheirs = !isOpen && !(isWhole && due < -upTo(coin))
  const moved = shareOut(isTheirs ? Math.min(due, refunds) : 0, due > 0 ? overpaid : settled.map(totalOf), coin)
  const shares = settled.map((share, place) => share && withMore(share, moved[place], coin))

  // What refunds have paid for the table makes nobody else's part smaller; a coin that rounding moves does.
  const others = due > upTo(coin) ? parts : partsAfter(shares, division)
  return guests.map(({ guest_id }, place) => {
    const unpaid = { guest_id, paid: 0, payment_ids: [] }
    return shares[place] ?? { ...unpaid, ...stored[place], ...others[place], balance: balances[place] }
  })
}

const totalOf = (share: Pick<BillGuest, 'bill_total'> | undefined): number => billAmount(share?.bill_total ?? 0)

/** A difference of one coin is only rounding. */
const upTo = (coin: number) => coin + 0.005

/** Of those who have paid for themselves, but for whoever owes again: for a dish that came back after its refund. */
function settledShares(stored: Shares, kept: readonly number[], division: Division): Shares {
  const most = upTo(division.coin)
  const paid = stored.map((share, place) =>
    share && kept[place] > 0 ? shareOfDishes(share, place, division) : undefined,
  )
  // A late discount may leave less than has been paid. Then everybody has their part of the bill as it stands, but
  // nobody who has paid gets a larger one.
  const asItStands = partsAfter([], division)
  const isTooLittle = totalOf(restAfter(paid, division)) < -most
  const small = paid.map((share, place) => (totalOf(share) < totalOf(asItStands[place]) ? share : undefined))
  const parts = isTooLittle ? partsAfter(small, division) : []
  return paid.map((share, place) => {
    if (!share) return undefined
    const now = isTooLittle && !small[place] ? { ...share, ...parts[place] } : share
    const missing = totalOf(now) - kept[place]
    if (missing > most) {
      const fees = lowerOf(share, asItStands[place])
      // Both what they paid and what they got back was rounded.
      const isOwed = sum(fees, ({ fee }) => fee ?? 0) - kept[place] > 2 * most
      return isOwed ? undefined : { ...now, fees, bill_total: kept[place] }
    }
    // What has gone back already was rounded with the bill of that time.
    const hasGoneBack = kept[place] !== totalOf(stored[place])
    return hasGoneBack && missing > -most ? { ...now, bill_total: kept[place] } : now
  })
}

/** What a guest has paid or what it would be now, line by line: they don't owe what has come onto the bill since. */
function lowerOf(paid: Part, now: Part): BillGuest['fees'] {
  const feeOf = (part: Part, id: string | null) => part.fees.find((line) => line.id === id)?.fee ?? 0
  const lines = new Map([...paid.fees, ...now.fees].map((line) => [line.id, line]))
  lines.delete('round_off')
  return [...lines].map(([id, line]) => ({ ...line, fee: Math.min(feeOf(paid, id), feeOf(now, id)) }))
}

/** Money that a guest doesn't get back, because the table owes a top-up, stands there. */
function withMore(share: BillGuest, amount: number, coin: number): BillGuest {
  const isTopUp = ({ id }: BillFeeLine) => amount > upTo(coin) && id === 'topup'
  const fees = share.fees.map((line) => (isTopUp(line) ? { ...line, fee: billAmount((line.fee ?? 0) + amount) } : line))
  return { ...share, bill_total: billAmount(totalOf(share) + amount), fees }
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
