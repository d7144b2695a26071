/*
 * Works out the rows below the dishes of a bill: fees, total, fees after the total, payments and
 * what is still open. Successful payments are gathered by channel, and the group of the channel
 * decides which rows they give. A bill with nothing paid gets a single mark instead. Names and
 * order of the rows matter, as the layout, the merging of bills and the pay code find rows by
 * them.
 */
import { billAmount } from '../../billing/amounts'
import { splitAtTotal } from '../../billing/platforms'
import { refundsOf } from '../../billing/refunds'
import { getIsPaid } from '../amounts'
import { KeyName, type PrintLanguage } from '../constants'
import { getPrintLanguage, type SlipRestaurant } from '../printSettings'
import type { SlipBill, SlipOrder } from '../slipInputs'
import { localize } from '../texts/localize'
import type { BillRow, BillSlip } from './billSlip'
import {
  getOnlySuccessfulPayments,
  getPmtMethodName,
  isPaidInApp,
  PaymentGroup,
  paymentGroupOf,
} from './paymentMethods'

/** What a bill adds up to below its dishes, and the ways in which it was paid. */
export function billRows(
  order: SlipOrder,
  restaurant: SlipRestaurant,
  bill: SlipBill | undefined,
): { rows: BillRow[]; paymentModes: string[] } {
  // Only a missing list of fees stops the bill; an empty one passes and leaves the total without
  // fees above it.
  if (!bill?.fees) throw new Error(`Order ${order.order_id} has no bill`)
  const total = { name: KeyName.TOTAL, value: billAmount(bill.bill_total ?? 0) }
  const groups = paymentGroups(order, bill)
  // `toSorted` makes a copy: the rows go by key, while `paymentModes` below keeps the order in
  // which the ways first came. An empty list isn't null, so when the filter leaves no group the
  // bill shows neither payments nor a mark.
  const payments = groups ? groups.toSorted(byKey).flatMap(({ rows }) => rows) : [paidMark(bill)]
  const { above, below } = splitAtTotal(bill.fees, order, bill.bill_total)
  return {
    rows: [
      ...feeRows(order, above, bill.subtotal),
      total,
      ...below.map(rowOf),
      ...payments,
      ...balanceRows(order, bill, restaurant),
    ],
    paymentModes: groups?.map(({ mode }) => mode) ?? [],
  }
}

/** What a slip, merged or not, says is still open. */
export function amountToBePaid({ order }: BillSlip, language: PrintLanguage): number {
  // The row is found by its translated name, so the language has to be the one in which the rows
  // were made. A missing row counts as 0.
  return Number(order.bill.find(({ name }) => name === localize(KeyName.AMOUNT_TO_BE_PAID, language))?.value ?? 0)
}

type Fee = NonNullable<SlipBill['fees']>[number]

function feeRows({ order_by, platform }: SlipOrder, fees: readonly Fee[], subtotal: SlipBill['subtotal']): BillRow[] {
  // This platform sends the sub-total that its guests saw; that of the dishes keeps its own name then.
  const hasOwnSubtotal = order_by === 'auto' && platform === 'foodpanda'
  const rows = fees.map((fee) => ({
    ...rowOf(fee),
    ...(fee.id === 'item_total' && !hasOwnSubtotal && { name: subTotal }),
  }))
  // The platform's own sub-total follows the fees above the total; when it is missing or 0, no row
  // is added.
  return hasOwnSubtotal && subtotal ? [...rows, { name: subTotal, value: subtotal }] : rows
}

const subTotal = 'Sub-Total'
const rowOf = ({ fee_name, fee }: Fee): BillRow => ({ name: fee_name ?? '', value: billAmount(fee ?? 0) })

function paidMark(bill: SlipBill): BillRow {
  return { name: KeyName.PAYMENT_MODE, value: getIsPaid(bill) > 2 ? KeyName.PAID : KeyName.UNPAID }
}

/** One guest may get money back while others still owe their shares. */
function balanceRows(order: SlipOrder, bill: SlipBill, restaurant: SlipRestaurant): BillRow[] {
  // Undefined leaves these rows out altogether, which a guest's share makes use of. Null goes on
  // and counts as 0.
  if (bill.balance === undefined) return []
  const { given, open } = refundsOf(order, bill)
  const due = Math.max(bill.balance ?? 0, 0)
  const row = (name: string, value: number) => ({ name: localize(name, getPrintLanguage(restaurant)), value })
  // With 5 to refund and nothing due there is one row, of -5. With 5 to refund and 3 due there are
  // both. With neither, the amount to be paid prints as 0.
  return [
    ...(given ? [row(KeyName.REFUND_GIVEN, given)] : []),
    ...(open ? [row(KeyName.AMOUNT_TO_REFUND, -open)] : []),
    ...(open && !due ? [] : [row(KeyName.AMOUNT_TO_BE_PAID, due)]),
  ]
}

type Payment = NonNullable<SlipBill['payments']>[number]

interface PaidGroup {
  readonly key: string
  readonly mode: string
  readonly rows: BillRow[]
}

/** The payments by the way they were made; null when nothing was paid. */
function paymentGroups({ platform }: SlipOrder, { payments, paid }: SlipBill): PaidGroup[] | null {
  const successful = getOnlySuccessfulPayments(payments)
  // A missing `paid` becomes NaN, which isn't above 0, so it counts as nothing paid.
  if (!successful.length || !(Number(paid) > 0)) return null
  const byChannel = new Map<string, Payment[]>()
  for (const payment of successful) {
    // Lower case brings "Cash", the name filled in where a channel is missing, back to the key
    // "cash".
    const key = payment.payment_channel?.toLowerCase() ?? ''
    byChannel.set(key, [...(byChannel.get(key) ?? []), payment])
  }
  // What guests have paid a delivery platform in its app is the platform's own business.
  const isOwnOrder = (platform || 'corvana').toLowerCase() === 'corvana'
  // The first payment can speak for its group, since the test reads only the channel, and that is
  // the same for the whole group apart from case.
  const isOurs = ([, [payment]]: [string, Payment[]]) => isOwnOrder || !isPaidInApp(payment)
  return [...byChannel].filter(isOurs).flatMap(([key, made]) => groupOf(key, made) ?? [])
}

function groupOf(key: string, payments: readonly Payment[]): PaidGroup | null {
  const name = getPmtMethodName(key)
  switch (paymentGroupOf(key)) {
    case PaymentGroup.CASH:
      return { key, mode: name, rows: cashRows(payments) }
    case PaymentGroup.OFFLINE_CARD:
      return paidBy(name, transactionIds(payments))
    case PaymentGroup.OFFLINE_METHOD:
      // "Offline Boost" prints as "Boost". The match is case-sensitive, so "QR OFFLINE CIMB" stays
      // whole.
      return paidBy(name.replace('Offline', '').trim(), transactionIds(payments))
    case PaymentGroup.ONLINE_WALLET:
    case PaymentGroup.ONLINE_CARD:
      return paidBy(name)
    case PaymentGroup.ONLINE_BANKING:
      return paidBy(`FPX - ${name}`)
    default:
      return null
  }

  // The amount has to stand right under the way to pay: when bills are merged, a row's way is read
  // from the row itself or the one above.
  function paidBy(mode: string, ids: BillRow[] = []): PaidGroup {
    const amount = { name: 'Amount Paid', value: sumOf(payments, 'amount') }
    return { key, mode, rows: [{ name: KeyName.FINAL_BILL_PAYMENT_MODE, value: mode }, amount, ...ids] }
  }
}

function cashRows(payments: readonly Payment[]): BillRow[] {
  return [
    { name: 'Cash Received', value: sumOf(payments, 'collected_amt') },
    { name: 'Cash Returned', value: sumOf(payments, 'returned_amt') },
    ...transactionIds(payments),
  ]
}

function transactionIds(payments: readonly Payment[]): BillRow[] {
  // Blank IDs are dropped, so two payments of which one has an ID print that ID without a stray
  // comma.
  const ids = payments.map(({ transaction_id }) => transaction_id?.trim()).filter(Boolean)
  return ids.length > 0 ? [{ name: 'Transaction ID', value: ids.join(', ') }] : []
}

function sumOf(payments: readonly Payment[], field: 'amount' | 'collected_amt' | 'returned_amt'): number {
  return payments.reduce((sum, payment) => sum + (payment[field] ?? 0), 0)
}

function byKey({ key: one }: PaidGroup, { key: other }: PaidGroup): number {
  // Keys come from a Map and never repeat, so a result of 0 isn't needed.
  return one < other ? -1 : 1
}
