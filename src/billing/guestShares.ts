import type { Bill, BillFeeLine, BillGuest } from '../database/schema'
import { billAmount, shareOut, sum } from './amounts'
import {
  divisionOf,
  hasMore,
  partsAfter,
  restAfter,
  shareOfDishes,
  type Division,
  type GuestItem,
  type Shares,
} from './division'
import { withRoundOff } from './roundOff'
import {
  givenTooMuch,
  hasPaid,
  isPaidAsWhole,
  isPaidBarRounding,
  payersOf,
  sumOfTable,
  upTo,
  type Payer,
} from './splits'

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
  const paid = payersOf(bill)
  const payers = guests.map(({ guest_id }) => paid.find((payer) => payer.guest_id === guest_id) ?? unpaid)
  const stored = guests.map(({ guest_id }) => bill.guests.find((share) => share.guest_id === guest_id))
  const division = divisionOf(bill, items, coin)
  const settled = settledShares(stored, payers, division)
  const rest = restAfter(settled, division)
  const parts = partsAfter(settled, division)
  const tooMuch = payers.map(({ kept }, place) => billAmount(kept - totalOf(settled[place] ?? parts[place])))
  const overpaid = tooMuch.map((amount) => Math.max(amount, 0))
  const refunds = Math.max(billAmount(sum(overpaid, Number) - givenTooMuch(bill)), 0)
  // What the table owes if all of that goes back.
  const due = billAmount(sumOfTable(bill, coin) + refunds)

  // As long as dishes are to be paid, also such as are nobody's, no refund pays for them.
  const debts = tooMuch.map((amount) => Math.max(-amount, 0))
  const nobodys = billAmount(totalOf(rest) - sum(parts, totalOf))
  const isWhole = isPaidAsWhole(bill)
  const isOpen = due > (isWhole ? upTo(coin) : 0) && (rest.cost > upTo(coin) || debts.some((debt) => debt > 0))
  const balances = shareOut(isOpen ? due : 0, [...debts, nobodys], coin)

  // Once it is a mere top-up, it comes off the refunds. What is too much is theirs too, unless somebody has paid for all.
  const isEven = isPaidBarRounding({ ...bill, guests: settled.flatMap((share) => share ?? []) }, coin)
  const isTheirs = !isOpen && !isEven && !(isWhole && due < -upTo(coin))
  const moved = shareOut(isTheirs ? Math.min(due, refunds) : 0, due > 0 ? overpaid : settled.map(totalOf), coin)
  const shares = settled.map((share, place) => share && withMore(share, moved[place], coin))

  // What refunds have paid for the table makes nobody else's part smaller; a coin that rounding moves does.
  const others = due > upTo(coin) ? parts : partsAfter(shares, division)
  return guests.map(({ guest_id }, place) => {
    const added = { guest_id, paid: 0, payment_ids: [] }
    return shares[place] ?? { ...added, ...stored[place], ...others[place], balance: balances[place] }
  })
}

const unpaid: Money = { kept: 0, given: 0 }
type Money = Pick<Payer, 'kept' | 'given'>

const totalOf = (share: Pick<BillGuest, 'bill_total'> | undefined): number => billAmount(share?.bill_total ?? 0)

/**
 * Of those who have paid for themselves, but for whoever owes again: for a dish that came back after its refund, or
 * because one of their payments was deleted.
 */
function settledShares(stored: Shares, payers: readonly Money[], division: Division): Shares {
  const most = upTo(division.coin)
  const paid = stored.map((share, place) => {
    const { kept, given } = payers[place]
    if (!share || kept <= 0 || (given > 0 && hasMore(share, place, division))) return undefined
    const now = shareOfDishes(share, place, division)
    return totalOf(now) - kept > most ? undefined : now
  })
  // A late discount may leave less than has been paid. Then everybody has their part of the bill as it stands, but
  // nobody who has paid gets a larger one.
  const asItStands = partsAfter([], division)
  const isTooLittle = totalOf(restAfter(paid, division)) < -most
  const small = paid.map((share, place) => (totalOf(share) < totalOf(asItStands[place]) ? share : undefined))
  const parts = isTooLittle ? partsAfter(small, division) : []
  return paid.map((share, place) => {
    const now = share && { ...share, ...(!small[place] && parts[place]) }
    return now && { ...now, bill_total: Math.min(totalOf(now), payers[place].kept) }
  })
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
  return withRoundOff(lines, bill_total ?? 0, { id: 'round_off', fee_name: 'Round Off', fee: 0 })
}
