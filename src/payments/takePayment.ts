/*
 * Turns a tender taken at the counter into payments on the orders being settled. The settlement
 * comes from the store, withPayment yields the bills with the payment on them, and the remaining
 * sum and the change go into the store before anything is saved. A merged settlement ends with the
 * result of its own save, while a single order goes on to announce the paid acceptance.
 */
import { sum } from '../billing/amounts'
import { coinOf } from '../billing/roundOff'
import { nowInSeconds } from '../common/clock'
import { roundUptoN } from '../common/money'
import { string } from '../i18n'
import { showToast } from '../platform/toast'
import { announcePaidAcceptance } from '../shared/takeStep'
import { ActionTypes, type AppStore, type RootState } from '../store'
import { addMergedPayment, addPayment } from '../store/commands'
import { selectCounterName } from '../store/selectors/cashiers'
import { isCash, withPayment, type Stamp, type Tender } from './paymentRecords'
import { paidOfDue, selectSettlement } from './settlement'

/**
 * Records a payment that was made at the counter on whatever is being settled, and has printed what follows from it.
 * True once it is stored; otherwise staff have been told, and nothing has changed.
 */
export async function takePayment(store: AppStore, tender: Tender): Promise<boolean> {
  const { dispatch, getState } = store
  const settlement = selectSettlement(getState())
  const { kind, due, orders } = settlement
  const coin = coinOf(getState().realmReducer.restaurantDetail!, orders[0]?.order_type)
  // A settlement without orders never reaches withPayment, and ends in the same refusal as a
  // tender that gives no bills.
  const bills = orders.length > 0 ? withPayment(settlement, tender, stampOf(getState()), coin) : null
  if (!bills) {
    showToast(string(due === 0 ? 'orderAlreadyBeenPaid' : 'enterValidAmount'))
    return false
  }

  // Above zero is still owed, below zero is change: 500 on a due of 430 leaves -70, so the change
  // is 70; 400 leaves 30 and the change is 0.
  const remaining = roundUptoN(due - tender.amount)
  dispatch({ type: ActionTypes.SET_CASH_REMAINING, payload: remaining })
  // Takes the last payment's id from each bill, to be stored with the change; a bill without
  // payments adds no id.
  const paymentIds = bills.flatMap(({ payments }) => payments.at(-1)?.payment_id ?? [])
  dispatch({ type: ActionTypes.SET_CHANGE, payload: { amount: Math.max(-remaining, 0), paymentIds } })
  if (kind === 'merged') {
    dispatch({ type: ActionTypes.SET_MERGE_PAID_BALANCE, payload: roundUptoN(sum(bills, paidOfDue)) })
    return addMergedPayment(dispatch, { orders: [...orders], bills, isCash: isCash(tender) })
  }
  // Awaited, because the steps after it may only run for a payment that has been stored.
  if (!(await addPayment(dispatch, { order: orders[0], bill: bills[0], isCash: isCash(tender) }))) return false

  dispatch({ type: ActionTypes.SET_PAYMENT_SUCCESS, payload: false })
  announcePaidAcceptance(store, orders[0])
  return true
}

function stampOf(state: RootState): Stamp {
  return { epoch: nowInSeconds(), device_id: state.dashboard.deviceIdentifier, counter_name: selectCounterName(state) }
}
