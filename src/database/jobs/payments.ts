import { openBalance, paidAmount } from '../../billing/storedBill'
import { log } from '../../common/log'
import { roundUptoN } from '../../common/money'
import { fetchOrderBillObj, fetchOrderDetailObj } from '../../common/orderLookups'
import { string } from '../../i18n'
import { showToast } from '../../platform/toast'
import { ActionTypes, type RootState } from '../../store'
import type { Editor } from '../editor'
import { order_billing, type Bill, type Order, type Payment } from '../schema'
import { writeStep } from '../steps/writeStep'
import { enterCash, returnCash } from './cashJournal'
import type { Job, JobContext } from './context'

const paymentStatus = { deleted: 4 }

/** Stores the payments that the payment screens have put on their copies of one bill or of merged ones. */
export const paymentAddition: Job = (context, asked) => {
  const { realm, openDrawer } = context
  const isCash = asked.realmReducer.initiateCashMgtEntry
  const isMerged = asked.dashboard.mergeBillIds.length > 1
  const paid = isMerged ? mergedBills(asked.dashboard) : [selectedBill(asked.dashboard)]
  const stopWaiting = isMerged || asked.payments.guestId !== null ? null : onPaymentSuccess(context, paid[0].bill._id)
  try {
    const added = realm.write((edit) => paid.flatMap(({ bill: copy, order }) => {
      const bill = billOf(edit, copy)
      const payments = book(bill, copy)
      if (isCash) for (const payment of payments) enterCash(edit, asked, payment, order?.order_no ?? '')
      if (!isMerged && order) writeStep(edit, order._id, 'acceptPaid', asked.realmReducer.restaurantDetail)
      return payments
    }))
    if (!added.length) {
      stopWaiting?.()
      return log('paymentAddition: the payment is stored already')
    }
  } catch (error) {
    stopWaiting?.()
    showStoredBills(context, asked)
    throw error
  }
  if (!isCash) return
  showToast(string('cashInDoneSuccess'))
  openDrawer?.(true)
}

/** Stores a bill of which one payment was deleted; cash leaves the drawer again. */
export const paymentDeletion: Job = (context, asked) => {
  const { selectedOrderBill: copy, deletingPaymentId } = asked.dashboard
  try {
    context.realm.write((edit) => {
      book(billOf(edit, copy), copy!)
      if (asked.realmReducer.initiateDelCashMgtEntry) returnCash(edit, asked, deletingPaymentId)
    })
  } catch (error) {
    showStoredBills(context, asked)
    throw error
  }
}

/** A bill as the payment screens have changed it, with its order. */
interface PaidBill {
  bill: Bill
  order: Order | null
}

function selectedBill({ selectedOrderBill: bill, selectedOrderDetail: order }: RootState['dashboard']): PaidBill {
  if (!bill) throw new Error('No bill is selected')
  return { bill, order }
}

function mergedBills({ mergeBillIds, mergeBillRecords, mergeBillDetailsRecords }: RootState['dashboard']): PaidBill[] {
  return mergeBillIds.map((id) => {
    const bill = fetchOrderBillObj(id, mergeBillRecords)
    if (!bill) throw new Error(`Order ${id} is merged without its bill`)
    return { bill, order: fetchOrderDetailObj(id, mergeBillDetailsRecords) ?? null }
  })
}

function billOf(edit: Editor, copy: Bill | null): Bill {
  const bill = copy && edit.objectForPrimaryKey(order_billing, copy._id)
  if (!bill) throw new Error(`There is no bill ${copy?._id}`)
  return bill
}

/** Brings a bill to the state of its copy. Returns the payments that are new or deleted since. */
function book(bill: Bill, copy: Bill): Payment[] {
  const statuses = ({ payments }: Bill) => new Map(payments.map(({ payment_id, status }) => [payment_id, status]))
  const [stored, copied] = [statuses(bill), statuses(copy)]
  const changed = copy.payments.filter(({ payment_id, status }) =>
    !stored.has(payment_id) || (status === paymentStatus.deleted && stored.get(payment_id) !== status))
  const changes = new Map(changed.map((payment) => [payment.payment_id, payment]))
  const isSameBill = bill.bill_total === copy.bill_total &&
    bill.payments.every(({ payment_id: id, status }) => changes.has(id) || copied.get(id) === status)

  if (isSameBill) {
    const { payments, guests } = copy
    Object.assign(bill, { payments, guests, paid: roundUptoN(copy.paid), balance: roundUptoN(copy.balance) })
    return changed
  }
  // Another device has changed the bill since it was copied: only what this payment is about is taken over.
  const isMeant = ({ payment_ids }: Bill['guests'][number]) => payment_ids.some((id) => changes.has(id))
  bill.guests = bill.guests.map((guest) => {
    const edited = copy.guests.find(({ guest_id }) => guest_id === guest.guest_id)
    return edited && (isMeant(edited) || isMeant(guest)) ? edited : guest
  })
  bill.payments = [
    ...bill.payments.map((payment) => changes.get(payment.payment_id) ?? payment),
    ...changed.filter(({ payment_id }) => !stored.has(payment_id)),
  ]
  bill.paid = paidAmount(bill)
  bill.balance = openBalance(bill)
  return changed
}

/** Tells the payment screens once the bill with its payment is in the store's lists. Returns what calls it off. */
function onPaymentSuccess({ realm, store }: JobContext, billId: string): () => void {
  const remove = realm.addRecordListener(order_billing, billId, (_, { changedFields }) => {
    if (!changedFields.includes('payments')) return
    remove()
    store.dispatch({ type: ActionTypes.SET_PAYMENT_SUCCESS, payload: true })
  })
  return remove
}

/** Screens go on from what is stored, not from copies with a payment that isn't. */
function showStoredBills({ realm, store }: JobContext, { dashboard }: RootState): void {
  const { selectedOrderBill, selectedOrderDetail, mergeBillRecords, mergeBillDetailsRecords } = dashboard
  const stored = (copy: Bill) => realm.objectForPrimaryKey(order_billing, copy._id) ?? copy
  if (mergeBillRecords.length) {
    const payload = { billRecords: mergeBillRecords.map(stored), detailRecords: mergeBillDetailsRecords }
    store.dispatch({ type: ActionTypes.SET_MERGE_BILL_RECORDS, payload })
  }
  if (selectedOrderBill) {
    const payload = { orderDetail: selectedOrderDetail, orderBill: stored(selectedOrderBill) }
    store.dispatch({ type: ActionTypes.SET_SELECTED_ORDER, payload })
  }
}
