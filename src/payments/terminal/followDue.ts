import { nowInSeconds } from '../../common/clock'
import { fetchOrderBillObj } from '../../common/orderLookups'
import { string } from '../../i18n'
import { hideTerminalPayment, isOnBill } from '../../orders/terminal/terminalPayment'
import { showToast } from '../../platform/toast'
import { giveUpPayment, ordersOf, paymentsUnderWay } from '../../shared/cardTerminalPayments'
import { follow, type AppStore, type PineLabPaymentInfo } from '../../store'
import { debtOf, isSame, setCalledOff, startOnTerminal } from './terminalActions'

/**
 * Has the card terminal ask for what is due, whichever screen staff are on. When another till changes a bill or is
 * paid, the payment that was started before is called off, and what is left is asked for anew.
 */
export function followDue(store: AppStore): () => void {
  let lastLook = Promise.resolve()
  const look = async () => {
    for (const payment of (await paymentsUnderWay()) ?? []) await keepInLine(store, payment)
  }
  return follow(
    store,
    ({ realmReducer, payments }) => [
      realmReducer.orderBillingList,
      realmReducer.orderList,
      payments.isTerminalStarting,
    ],
    ([, , isStarting]) => {
      if (!isStarting) lastLook = lastLook.then(look)
    },
  )
}

async function keepInLine(store: AppStore, payment: PineLabPaymentInfo): Promise<void> {
  const { dispatch, getState } = store
  const { realmReducer, popup, payments } = getState()
  const orderIds = ordersOf(payment)
  const bills = orderIds.flatMap((id) => fetchOrderBillObj(id, realmReducer.orderBillingList) ?? [])
  const { owing, due, reason } = debtOf(getState(), orderIds)
  // Once the bills are read, an order without one has ended days ago and left this device: it owes nothing.
  if (!realmReducer.isOrderBillingListSchemaRetrieved || bills.some((bill) => isOnBill(payment, bill))) return
  if (due === (payment.due ?? Number(payment.amount))) return

  const isSelected = isSame(payment, payments.selectedPineLabPaymentObj)
  const isShown = popup.openPineLabTerminalVisible && isSelected
  if (reason && (isShown || (popup.openPineLabTimeoutVisible && isSelected))) {
    hideTerminalPayment(dispatch)
    showToast(reason)
  }
  setCalledOff(dispatch, false)
  await giveUpPayment(payment)
  if (!reason && payment.deadlineTime >= nowInSeconds()) {
    const [order_id, ...merged_order_ids] = owing
    const hasStarted = await startOnTerminal(store, { order_id, merged_order_ids }, isShown)
    if (hasStarted) showToast(string('billHasChanged'))
    else if (isShown) hideTerminalPayment(dispatch)
  }
  setCalledOff(dispatch, true)
}
