import { useContext, useEffectEvent, useLayoutEffect } from 'react'
import { StyleSheet, View } from 'react-native'
import { paymentRefusal, refusalText } from '../common/orderEnding'
import { Colors } from '../common/theme'
import { ShownScreen, useWhileShown } from '../platform/shownScreen'
import { showToast } from '../platform/toast'
import { mergeBills } from '../shared/openPaymentScreen'
import { PopupHost } from '../shared/PopupHost'
import { StaffScreen } from '../shared/StaffScreen'
import { ActionTypes, closeScreen, useAppDispatch, useAppSelector, type AppDispatch, type PropsOf } from '../store'
import { setPopupVisible } from '../store/popup'
import { useIsWide } from '../ui'
import { PaymentMode } from './methods/PaymentMode'
import { PaymentHeader } from './PaymentHeader'
import { popups } from './popups'
import { RemainingAmount } from './RemainingAmount'
import { selectSettlement } from './settlement'

/** Settles an order or merged bills; opened without an order, over the split bill, it settles one guest. */
export function PaymentScreen({ componentId, selectedOrderIdLocal }: PropsOf<'PaymentScreen'>) {
  const dispatch = useAppDispatch()
  const isShown = useContext(ShownScreen)
  const isWide = useIsWide()
  useWhileShown(() => () => void dispatch({ type: ActionTypes.CLOSE_ALL_POPUPS }))

  return (
    <StaffScreen>
      {selectedOrderIdLocal ? <OrderWatch orderId={selectedOrderIdLocal} /> : <GuestWatch componentId={componentId} />}
      <PaymentHeader />
      <View style={[styles.parts, isWide && styles.sideBySide]}>
        <RemainingAmount isBeside={isWide} />
        <PaymentMode />
      </View>
      {isShown && <PopupHost popups={popups} />}
    </StaffScreen>
  )
}

/** Holds the order for as long as the screen lives, and shows the success popup whenever nothing is left to pay. */
function OrderWatch({ orderId }: { orderId: string }) {
  const dispatch = useAppDispatch()
  const isShown = useContext(ShownScreen)
  const { kind, isPaid, orders, bills, ended } = useAppSelector(selectSettlement)
  // DuitNow's code stays in sight for a moment after merged bills are paid.
  const isWaiting = useAppSelector(({ popup }) => popup.duitNowVisible) && kind === 'merged'
  const [orderDetail] = orders
  const [orderBill] = bills
  const isOver = isPaid || orders.length === 0
  const news = ended.map((order) => refusalText(order, paymentRefusal)).join(', ')

  useLayoutEffect(() => {
    dispatch({ type: ActionTypes.SET_SETTLING_ORDER_ID, payload: orderId })
    return () => forgetSettlement(dispatch)
  }, [dispatch, orderId])

  const goOnWithTheRest = useEffectEvent(() => {
    showToast(news)
    if (!orderDetail) return
    mergeBills(dispatch, [...orders], [...bills])
    dispatch({ type: ActionTypes.SET_SETTLING_ORDER_ID, payload: orderDetail.order_id })
  })
  useLayoutEffect(() => {
    if (news) goOnWithTheRest()
  }, [news])

  // A layout effect, because `addPayment` hands its bill over in the selection, and a later effect could replace it.
  useLayoutEffect(() => {
    if (!orderDetail || !orderBill) return
    dispatch({ type: ActionTypes.SET_SELECTED_ORDER, payload: { orderDetail, orderBill } })
  }, [dispatch, orderDetail, orderBill])

  useLayoutEffect(() => {
    if (!isShown) return
    dispatch(setPopupVisible('paymentSuccessVisible', isPaid && !isWaiting))
    // Paid or deleted at another till, perhaps, while staff here were about to take the money or to give it back.
    if (isOver) for (const flag of unfinished) dispatch(setPopupVisible(flag, false))
    else {
      dispatch({ type: ActionTypes.SET_GUEST_ID, payload: null })
      dispatch({ type: ActionTypes.SET_CHANGE, payload: null })
    }
  }, [dispatch, isShown, isPaid, isOver, isWaiting])
  return null
}

const unfinished = [
  'balanceAmountVisible',
  'paymentCardPopupVisible',
  'voucherVisible',
  'deletePaymentVisible',
] as const

function forgetSettlement(dispatch: AppDispatch): void {
  dispatch({ type: ActionTypes.SET_PAYMENT_SUCCESS, payload: false })
  dispatch({ type: ActionTypes.DELETE_MERGE_BILL_RECORDS })
  dispatch({ type: ActionTypes.SET_GUEST_ID, payload: null })
  dispatch({ type: ActionTypes.SET_SETTLING_ORDER_ID, payload: null })
  dispatch({ type: ActionTypes.SET_CASH_REMAINING, payload: 0 })
  dispatch({ type: ActionTypes.SET_CHANGE, payload: null })
  dispatch({ type: ActionTypes.SET_SELECT_ORDER_TYPE_OBJ, payload: null })
  dispatch({ type: ActionTypes.IS_ORDER_UNDER_PAYMENT_PROCESS, payload: false })
}

/** Goes back to the split bill once the guest owes nothing. */
function GuestWatch({ componentId }: { componentId: string }) {
  const hasPaid = useAppSelector((state) => selectSettlement(state).due === 0)
  useLayoutEffect(() => {
    if (hasPaid) closeScreen(componentId)
  }, [hasPaid, componentId])
  return null
}

const styles = StyleSheet.create({
  parts: { flex: 1, minHeight: 0, backgroundColor: Colors.mist },
  sideBySide: { flexDirection: 'row' },
})
