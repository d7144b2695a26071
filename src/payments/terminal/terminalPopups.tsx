import { useEffect, useState, type ComponentType } from 'react'
import { shallowEqual } from 'react-redux'
import { AppConstants } from '../../common/appConstants'
import { nowInSeconds } from '../../common/clock'
import { fetchOrderBillObj } from '../../common/orderLookups'
import { Colors } from '../../common/theme'
import { isOnBill, openPaymentProcessing, showTerminalPayment } from '../../orders/terminal/terminalPayment'
import { ordersOf, paymentsUnderWay } from '../../shared/cardTerminalPayments'
import type { HostedPopup } from '../../shared/PopupHost'
import { ActionTypes, useAppSelector, useAppStore, type RootState } from '../../store'
import { Loader, PopupContainer } from '../../ui'
import { selectOrderIds, selectSettlement } from '../settlement'
import { PineLabPaymentSuccess } from './PineLabPaymentSuccess'
import { PineLabTerminalPopup } from './PineLabTerminalPopup'
import { PineLabTimeout } from './PineLabTimeout'
import { openPineLabTerminal, type TerminalPopupProps } from './terminalActions'

const popups = [
  ['openPineLabTerminalVisible', PineLabTerminalPopup],
  ['openPineLabTimeoutVisible', PineLabTimeout],
  ['openPineLabSuccessVisible', PineLabPaymentSuccess],
] as const

/** The card terminal's lines in the table of the payment screen. */
export const terminalOnPaymentScreen: readonly HostedPopup[] = [
  [() => true, TerminalWatch],
  [({ payments }) => payments.retryPineLabPaymentInitiate, Retry],
  [({ payments }) => payments.isTerminalStarting, Starting],
  ...popups.map(([flag, Popup]): HostedPopup => [flag, withSelectedPayment(Popup, true)]),
]

const isOverDesk = ({ sideMenu }: RootState) => sideMenu.currentScreen !== AppConstants.PAYMENT_SCREEN

/** And in that of the home screen, for a payment that was minimised. */
export const terminalOnHomeScreen: readonly HostedPopup[] = popups.map(([flag, Popup]) => [
  (state) => state.popup[flag] && isOverDesk(state),
  withSelectedPayment(Popup, false),
])

export const isTerminalShown = ({ popup }: RootState): boolean => popups.some(([flag]) => popup[flag])

function withSelectedPayment(Popup: ComponentType<TerminalPopupProps>, isFromPaymentScreen: boolean) {
  return function Selected() {
    const payment = useAppSelector(({ payments }) => payments.selectedPineLabPaymentObj)
    return payment && <Popup key={payment.transactionId} {...{ payment, isFromPaymentScreen }} />
  }
}

/**
 * Tells staff when the terminal's payment stands on one of the bills that the screen was opened for. A countdown that
 * the time-out screen has closed, or that began before bills were merged, comes back, or they would take cash from a
 * guest whose card is in the terminal.
 */
function TerminalWatch() {
  const store = useAppStore()
  const [orderIds] = useState(() => selectOrderIds(store.getState()))
  // Also those of orders that another till has ended: the guest may still pay.
  const bills = useAppSelector(
    ({ realmReducer }) => orderIds.flatMap((id) => fetchOrderBillObj(id, realmReducer.orderBillingList) ?? []),
    shallowEqual,
  )
  const selected = useAppSelector(({ payments }) => payments.selectedPineLabPaymentObj?.transactionId)
  const isAwaited = useAppSelector((state) => selectSettlement(state).due > 0 && !isTerminalShown(state))

  useEffect(() => {
    let isCurrent = true
    void paymentsUnderWay().then((stored) => {
      if (!isCurrent) return
      const payments = stored?.filter((payment) => ordersOf(payment).some((id) => orderIds.includes(id))) ?? []
      const paid = payments.find((payment) => bills.some((bill) => isOnBill(payment, bill)))
      const running = payments.find(({ deadlineTime }) => deadlineTime >= nowInSeconds())
      if (paid) showTerminalPayment(store.dispatch, paid, 'paid')
      else if (isAwaited && running) openPaymentProcessing(store.dispatch, running)
    })
    return () => void (isCurrent = false)
    // Also at a start: the money may have come in before the service's answer did.
  }, [store, orderIds, bills, selected, isAwaited])
  return null
}

/** Starts anew with what is due now, which may be less than the payment that ran out. */
function Retry() {
  const store = useAppStore()
  useEffect(() => {
    void openPineLabTerminal(store)
    store.dispatch({ type: ActionTypes.SET_RETRY_PAYMENT_PINE_LAB_INITIATE, payload: false })
  }, [store])
  return null
}

/** No other way to pay can be chosen while the service is being asked. */
function Starting() {
  return (
    <PopupContainer isOpen>
      <Loader showLoader bgColor={Colors.transparent} spinnerColor={Colors.white} />
    </PopupContainer>
  )
}
