import { useEffect, useRef, type ComponentType } from 'react'
import { AppConstants } from '../../common/appConstants'
import { nowInSeconds } from '../../common/clock'
import { Colors } from '../../common/theme'
import { isOnBill, showTerminalPayment } from '../../orders/terminal/terminalPayment'
import { getPaymentInfoObject } from '../../shared/cardTerminalPayments'
import type { HostedPopup } from '../../shared/PopupHost'
import { ActionTypes, useAppDispatch, useAppSelector, useAppStore, type RootState } from '../../store'
import { Loader, PopupContainer } from '../../ui'
import { selectSettlement } from '../settlement'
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

/** And in that of the home screen, for a payment that was minimised. */
export const terminalOnHomeScreen: readonly HostedPopup[] = popups.map(([flag, Popup]) => [
  ({ popup, sideMenu }) => popup[flag] && sideMenu.currentScreen !== AppConstants.PAYMENT_SCREEN,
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
 * Tells staff when the terminal's payment stands on one of the bills that are being settled. A countdown that the
 * time-out screen has closed comes back, or they would take cash from a guest whose card is in the terminal.
 */
function TerminalWatch() {
  const dispatch = useAppDispatch()
  const {
    orderIds: [orderId],
    bills,
  } = useAppSelector(selectSettlement)
  const selected = useAppSelector(({ payments }) => payments.selectedPineLabPaymentObj?.transactionId)
  const isFirstLook = useRef(true)

  useEffect(() => {
    let isCurrent = true
    void getPaymentInfoObject(orderId).then((payment) => {
      if (!isCurrent) return
      const isResumed = isFirstLook.current
      isFirstLook.current = false
      if (!payment) return
      if (bills.some((bill) => isOnBill(payment, bill))) showTerminalPayment(dispatch, payment, 'paid')
      else if (isResumed && payment.deadlineTime >= nowInSeconds()) showTerminalPayment(dispatch, payment, 'running')
    })
    return () => void (isCurrent = false)
    // Also at a start: the money may have come in before the service's answer did.
  }, [dispatch, orderId, bills, selected])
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
