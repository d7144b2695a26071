import { log } from '../../common/log'
import { paymentRefusal, refuseIfEnded } from '../../common/orderEnding'
import { fetchOrderBillObj, fetchOrderDetailObj } from '../../common/orderLookups'
import { string } from '../../i18n'
import { showToast } from '../../platform/toast'
import { ActionTypes, type RootState } from '../../store'
import type { Editor } from '../engine/editor'
import { owePrint } from '../owedPrints'
import { order_billing, order_detail, type Bill, type Order } from '../schema'
import { isAdvance } from '../steps/decideStep'
import { writeStep } from '../steps/writeStep'
import { enterCash, returnCash } from './cashJournal'
import type { Job, JobContext } from './context'
import { takeOverPayments } from './takeOverPayments'

/** Stores the payments that the payment screens have put on their copies of one bill or of merged ones. */
export const paymentAddition: Job = (context, asked) => {
  const { realm, openDrawer } = context
  const isCash = asked.realmReducer.initiateCashMgtEntry
  const isMerged = asked.dashboard.mergeBillIds.length > 1
  const paid = isMerged ? mergedBills(asked.dashboard) : [selectedBill(asked.dashboard)]
  const stopWaiting =
    isMerged || asked.payments.guestId !== null ? null : onPaymentSuccessWriteListener(context, paid[0].bill._id)
  try {
    const added = realm.write((edit) =>
      paid.flatMap(({ bill: copy, order }) => {
        const bill = billOf(edit, copy)
        refuseIfEnded(edit.objects(order_detail, { order_id: bill.order_id })[0], paymentRefusal)
        const payments = takeOverPayments(edit, bill, copy, order)
        if (isCash) for (const payment of payments) enterCash(edit, asked, payment, order?.order_no ?? '')
        if (!isMerged && order) printFor(edit, order, asked)
        return payments
      }),
    )
    if (!added.length) {
      stopWaiting?.()
      showStoredBills(context, asked)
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

/** A payment accepts an order that waited for it, which the kitchen hears of; guests of any other get their bill. */
function printFor(edit: Editor, order: Order, { realmReducer, payments, dashboard }: RootState): void {
  const { restaurantDetail: restaurant } = realmReducer
  const staffName = dashboard.staffDetails?.user_name
  const accepted = writeStep(edit, order._id, 'acceptPaid', restaurant, staffName)
  if (isAdvance(accepted) || payments.guestId !== null) return
  if (restaurant?.settings?.print?.post_settle) owePrint(edit, order, { kind: 'finalBill', staffName })
}

/** Stores a bill of which one payment was deleted; cash leaves the drawer again. */
export const paymentDeletion: Job = (context, asked) => {
  const { selectedOrderBill: copy } = asked.dashboard
  try {
    const deleted = context.realm.write((edit) => {
      const payments = takeOverPayments(edit, billOf(edit, copy), copy!, null)
      if (asked.realmReducer.initiateDelCashMgtEntry) for (const payment of payments) returnCash(edit, asked, payment)
      return payments
    })
    // Another till has deleted the payment already.
    if (!deleted.length) showStoredBills(context, asked)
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

/** Tells the payment screens once the bill with its payment is in the store's lists. Returns what calls it off. */
function onPaymentSuccessWriteListener({ realm, store }: JobContext, billId: string): () => void {
  const remove = realm.addRecordListener(order_billing, billId, (_, { changedFields }) => {
    if (!changedFields.includes('payments')) return
    remove()
    store.dispatch({ type: ActionTypes.SET_PAYMENT_SUCCESS, payload: true })
  })
  return remove
}

/** Replaces the screens' copies by the stored bills. Their copies hold a payment that wasn't stored. */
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
