import { isInCoins, shareOut } from '../billing/amounts'
import { paidWith, payerOf, withoutPayments } from '../billing/splits'
import { AppConstants } from '../common/appConstants'
import { roundUptoN } from '../common/money'
import { getGuestBill } from '../common/orderLookups'
import { PaymentStatus } from '../common/orderStatus'
import { generateRandomString, newUuid } from '../common/randomText'
import { order_billing_paymentsSchema, type Bill, type Payment } from '../database/schema'
import { newRecord } from '../database/schema/records'
import { owedOn, type Settlement } from './settlement'

/** What a guest hands over at the counter. */
export interface Tender {
  /** A `payment_config` record will do. */
  method: { name: string | null; config_id?: string | null; data: { channel_id: string | null } | null }
  amount: number
  /** The reference of the card machine or app that took the money. */
  transactionId?: string | null
}

/** When and where it is taken. */
export type Stamp = Pick<Payment, 'epoch' | 'device_id' | 'counter_name'>

export const cashMethod: Tender['method'] = {
  name: 'Cash',
  config_id: 'cash',
  data: { channel_id: AppConstants.kPaymentChannelCash },
}

export const isCash = ({ method }: Tender): boolean => method === cashMethod

/** The settlement's bills, each with its part of the tender as its last payment. Nothing when nothing is due. */
export function withPayment(settlement: Settlement, tender: Tender, stamp: Stamp, coin: number): Bill[] | null {
  const { kind, due } = settlement
  if (due === 0 || !(tender.amount > 0) || (!isCash(tender) && tender.amount > due)) return null
  return kind === 'merged'
    ? updatePaymentOfMultipleOrder(settlement, tender, stamp, coin)
    : updatePaymentsSingle(settlement, tender, stamp)
}

/** The bill after one of its payments is deleted. The record stays, so that other devices learn of it. */
export function withoutPayment(bill: Bill, payment: Payment): Bill {
  const amount = payment.amount ?? 0
  return {
    ...bill,
    payments: bill.payments.map((each) =>
      each.payment_id === payment.payment_id ? { ...each, status: PaymentStatus.Deleted } : each,
    ),
    balance: roundUptoN((bill.balance ?? 0) + amount),
    paid: roundUptoN((bill.paid ?? 0) - roundUptoN(amount)),
    guests: deletePaymentFromGuest(bill, payment),
  }
}

/** One order, or one guest of it, who pays the whole share. */
function updatePaymentsSingle(
  { bills: [bill], guestId, due }: Settlement,
  tender: Tender,
  stamp: Stamp,
): Bill[] | null {
  if (!guestId) return [updateNonSplitBillPayment(bill, tender, stamp)]
  return tender.amount < due ? null : [updateSplitBillPayment(bill, guestId, tender, stamp)]
}

function updateNonSplitBillPayment(bill: Bill, tender: Tender, stamp: Stamp): Bill {
  const amount = Math.min(tender.amount, owedOn(bill))
  return payWhole(bill, {
    ...createPaymentObject(amount, tender, stamp),
    collected_amt: tender.amount,
    returned_amt: roundUptoN(tender.amount - amount),
  })
}

function updateSplitBillPayment(bill: Bill, guest_id: string, tender: Tender, stamp: Stamp): Bill {
  const share = getGuestBill(bill, guest_id)?.balance ?? 0
  const amount = isCash(tender) ? Math.min(share, owedOn(bill)) : share
  const payment = {
    ...createPaymentObject(amount, tender, stamp),
    collected_amt: tender.amount,
    returned_amt: Math.max(roundUptoN(tender.amount - share), 0),
    guest_amounts: [{ guest_id, amount: share }],
  }
  const guests = bill.guests.map((guest) => {
    if (guest.guest_id !== guest_id) return guest
    const payment_ids = [...guest.payment_ids, payment.payment_id!]
    return { ...guest, balance: 0, paid: roundUptoN((guest.paid ?? 0) + amount), payment_ids }
  })
  return { ...append(bill, payment), guests }
}

/** Each bill gets its share of the tender, so that what is left on it can be paid in coins; change is recorded on none. */
function updatePaymentOfMultipleOrder(
  { bills, orderIds, due }: Settlement,
  tender: Tender,
  stamp: Stamp,
  coin: number,
): Bill[] {
  const debts = bills.map(owedOn)
  // A card may have left cents on one of them.
  const unit = debts.every((debt) => isInCoins(debt, coin)) ? coin : 0.01
  const shares = tender.amount >= due ? debts : shareOut(tender.amount, debts, unit)
  return bills.map((bill, position) => {
    if (shares[position] === 0) return bill
    return payWhole(bill, {
      ...createPaymentObject(shares[position], tender, stamp),
      payment_id: newUuid(),
      config_id: isCash(tender) ? cashMethod.config_id! : null,
      merged_with: orderIds[0],
      merged_along: orderIds.filter((id) => id !== bill.order_id),
    })
  })
}

function createPaymentObject(amount: number, tender: Tender, stamp: Stamp): Payment {
  const { name, config_id, data } = tender.method
  return newRecord(order_billing_paymentsSchema, {
    ...stamp,
    payment_id: isCash(tender) ? newUuid() : generateRandomString(30),
    status: PaymentStatus.Successful,
    amount,
    collected_amt: amount,
    returned_amt: 0,
    config_id,
    payment_method: name,
    payment_channel: data?.channel_id,
    transaction_id: isCash(tender) ? '' : tender.transactionId,
  })
}

const payWhole = (bill: Bill, payment: Payment): Bill => ({
  ...append(bill, payment),
  guests: addPaymentsToSplit(bill, payment),
})

function append(bill: Bill, payment: Payment): Bill {
  const paid = roundUptoN((bill.paid ?? 0) + payment.amount!)
  const balance = Math.max(roundUptoN(owedOn(bill) - payment.amount!), 0)
  return { ...bill, payments: [...bill.payments, payment], paid, balance }
}

/** A payment of the whole bill ends its split, whatever the amount: the rest is settled as a whole. */
const addPaymentsToSplit = ({ guests }: Bill, payment: Payment) => guests.map((guest) => paidWith(guest, payment))

function deletePaymentFromGuest(bill: Bill, payment: Payment): Bill['guests'] {
  const payer = payerOf(payment)
  // A guest leaves the split when all their dishes are voided; their payment can still be taken back.
  const hasLeft = bill.paid_guests.some(({ payment_id }) => payment_id === payment.payment_id)
  if (payer && !hasLeft && !getGuestBill(bill, payer)) throw new Error(`Guest with id ${payer} not found`)
  return bill.guests.map((share) => withoutPayments(share, [payment]))
}
