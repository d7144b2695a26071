import { coinOf } from '../../src/billing/roundOff'
import { paidWith } from '../../src/billing/splits'
import { openBalance } from '../../src/billing/storedBill'
import { nowInSeconds } from '../../src/common/clock'
import { roundUptoN } from '../../src/common/money'
import { isReceived, PaymentStatus } from '../../src/common/orderStatus'
import type { Editor } from '../../src/database/engine/editor'
import { mendSplit } from '../../src/database/mendOrders'
import { order_billing_paymentsSchema, order_detail, rd, type Bill, type Payment } from '../../src/database/schema'
import { newRecord } from '../../src/database/schema/records'

/**
 * Puts a payment that the server has taken onto a bill that is being written. A failed one settles nothing; what is left
 * is due in whole coins.
 */
export function recordPayment(
  edit: Editor,
  bill: Bill,
  taken: Partial<Payment> & { payment_id: string; amount: number },
): void {
  const payment = newRecord(order_billing_paymentsSchema, {
    status: PaymentStatus.Successful,
    epoch: nowInSeconds(),
    collected_amt: taken.amount,
    returned_amt: 0,
    ...taken,
  })
  bill.payments.push(payment)
  if (!isReceived(payment)) return
  bill.paid = roundUptoN((bill.paid ?? 0) + taken.amount)
  bill.guests = bill.guests.map((share) => paidWith(share, payment))
  const [order] = edit.objects(order_detail, { order_id: bill.order_id })
  if (order) mendSplit(edit, order, bill)
  bill.balance = openBalance(bill, coinOf(edit.objects(rd)[0], order?.order_type))
}
