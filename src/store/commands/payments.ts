import { AppConstants } from '../../common/appConstants'
import type { Bill, Order, Payment } from '../../database/schema'
import { ActionTypes } from '../actions'
import type { AppDispatch } from '../rootReducer'
import { answerOf } from './answers'

/** Copies that already hold the new state; they become the selected order and bill. */
interface Changed {
  order: Order
  bill: Bill
}

/** Stores the payment that was put on the bill, for all of it or for the guest of `guestId`. */
export function addPayment(
  dispatch: AppDispatch,
  { isCash, ...changed }: Changed & { isCash: boolean },
): Promise<boolean> {
  select(dispatch, changed)
  return raiseAddition(dispatch, isCash)
}

/** Stores the payments that were put on the bills of `mergeBillIds`. */
export function addMergedPayment(
  dispatch: AppDispatch,
  { orders, bills, isCash }: { orders: Order[]; bills: Bill[]; isCash: boolean },
): Promise<boolean> {
  dispatch({ type: ActionTypes.SET_MERGE_BILL_RECORDS, payload: { billRecords: bills, detailRecords: orders } })
  return raiseAddition(dispatch, isCash)
}

/** Stores a bill on which `payment` was marked as deleted; cash leaves the drawer again. */
export function deletePayment(
  dispatch: AppDispatch,
  { payment, ...changed }: Changed & { payment: Payment },
): Promise<boolean> {
  const isCash = payment.payment_channel === AppConstants.kPaymentChannelCash
  dispatch({ type: ActionTypes.SET_DELETING_PAYMENT_ID, payload: payment.payment_id })
  select(dispatch, changed)
  dispatch({ type: ActionTypes.SET_INIT_DEL_CASH_MGT_ENTRY, payload: isCash })
  dispatch({ type: ActionTypes.SET_INIT_PAYMENT_DELETION, payload: true })
  return answerOf(dispatch, 'paymentDeletion')
}

/** Stores the `guests` of order and bill in place of an earlier split. */
export function saveSplit(dispatch: AppDispatch, changed: Changed): Promise<boolean> {
  select(dispatch, changed)
  dispatch({ type: ActionTypes.INIT_UPDATE_GUESTS, payload: true })
  return answerOf(dispatch, 'updateOrderGuests')
}

function select(dispatch: AppDispatch, { order, bill }: Changed): void {
  dispatch({ type: ActionTypes.SET_SELECTED_ORDER, payload: { orderDetail: order, orderBill: bill } })
}

function raiseAddition(dispatch: AppDispatch, isCash: boolean): Promise<boolean> {
  dispatch({ type: ActionTypes.SET_INIT_CASH_MGT_ENTRY, payload: isCash })
  dispatch({ type: ActionTypes.SET_INIT_PAYMENT_ADDITION, payload: true })
  return answerOf(dispatch, 'paymentAddition')
}
