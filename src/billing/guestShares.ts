import { roundUptoN } from '../common/money'
import type { Bill, BillGuest } from '../database/schema'
import { billAmount, shareOut, sum } from './amounts'
import { hasPaid } from './splits'

interface GuestItem {
  item_quantity?: number | null
  item_price?: number | null
}

/**
 * Divides a bill by what each guest had. A guest who has paid keeps the share that they paid, also when guests before
 * them have left the split.
 */
export function updateBillGuestsAfterSave(
  bill: Bill,
  guests: readonly { guest_id: string | null }[],
  items: readonly (readonly GuestItem[])[],
): BillGuest[] {
  const { item_total, bill_total, savings, earnings, tax } = bill
  const shares = items.flatMap((own, index) => {
    const guest_id = guests[index]?.guest_id ?? ''
    const before = bill.guests.find((guest) => guest.guest_id === guest_id)
    if (before && hasPaid(before)) return before
    if (item_total == null || bill_total == null || savings == null || earnings == null || tax == null) return []

    const total = calculateItemTotal(own)
    const part = item_total ? total / item_total : 0
    const share = (amount: number | null) => roundUptoN((amount ?? 0) * part)
    return {
      guest_id,
      item_total: roundUptoN(total),
      bill_total: share(bill_total),
      balance: share(bill_total),
      paid: 0,
      payment_ids: [],
      savings: share(savings),
      earnings: share(earnings),
      tax: share(tax),
      fees: bill.fees.map((line) => ({ ...line, fee: share(line.fee), tax: share(line.tax) })),
    }
  })
  return withinBalance(shares, bill)
}

/**
 * After a discount or a void, the guests who paid before it have paid more than their part. That comes off what the
 * others owe, in proportion, so that the table never pays more than its bill.
 */
function withinBalance(shares: BillGuest[], { bill_total, paid }: Bill): BillGuest[] {
  const due = Math.max(roundUptoN((bill_total ?? 0) - (paid ?? 0)), 0)
  const debts = shares.map(({ balance }) => balance ?? 0)
  // Each share is rounded by itself; those cents are nobody's.
  if (Math.round((sum(debts, (debt) => debt) - due) * 100) < shares.length) return shares
  const balances = shareOut(due, debts)
  return shares.map((share, position) => ({ ...share, balance: balances[position] }))
}

/**
 * The part of a share that dishes worth `itemTotal` have. A share stays as it was paid, so after a void it comes to more
 * than the guest's dishes do.
 */
export function shareOfDishes<S extends Share>(share: S, itemTotal: number): S {
  const part = share.item_total ? roundUptoN(itemTotal) / share.item_total : 1
  if (part === 1) return share
  const partOf = (amount: number | null | undefined) => roundUptoN((amount ?? 0) * part)
  const fees = share.fees?.map((line) => ({ ...line, fee: partOf(line.fee) }))
  const [item_total, bill_total, paid] = [share.item_total, share.bill_total, share.paid].map(partOf)
  return { ...share, fees, item_total, bill_total, paid }
}

interface Share {
  readonly item_total?: number | null
  readonly bill_total?: number | null
  readonly paid?: number | null
  readonly fees?: readonly Line[] | null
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
