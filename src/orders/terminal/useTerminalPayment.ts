import { useEffect, useState } from 'react'
import { nowInSeconds } from '../../common/clock'
import type { Bill, Order } from '../../database/schema'
import { after } from '../../platform/timers'
import { getPaymentInfoObject } from '../../shared/cardTerminalPayments'
import { isOpen, useAppDispatch, useAppSelector, type PineLabPaymentInfo } from '../../store'
import { phaseOf, showTerminalPayment } from './terminalPayment'

/**
 * The payment for this order that is under way on the card terminal while its popup is put away. Staff are told
 * when it has come in or run out of time.
 */
export function useTerminalPayment({ order_id }: Order, bill: Bill): PineLabPaymentInfo | null {
  const dispatch = useAppDispatch()
  const isPopupShown = useAppSelector(({ popup }) => popup.openPineLabTerminalVisible)
  const isCancelled = useAppSelector(({ payments }) => payments.cancelPineLabPaymentInitiate)
  const [running, setRunning] = useState<PineLabPaymentInfo | null>(null)

  useEffect(() => {
    let isCurrent = true
    let stopWaiting = () => {}
    const paymentTimeOutTriggerAction = (payment: PineLabPaymentInfo) => {
      setRunning(null)
      showTerminalPayment(dispatch, payment, 'over')
    }
    void getPaymentInfoObject(order_id ?? '').then((payment) => {
      if (!isCurrent) return
      if (!payment) return setRunning(null)
      const phase = phaseOf(payment, bill, nowInSeconds())
      setRunning(phase === 'running' && !isPopupShown ? payment : null)
      // The payment screen reports a success itself, and the popup counts down by itself.
      if (phase === 'paid' && !isOpen('PaymentScreen')) showTerminalPayment(dispatch, payment, phase)
      if (isPopupShown) return
      if (phase === 'over' && String(payment.orderId) === order_id) paymentTimeOutTriggerAction(payment)
      const secondsLeft = payment.deadlineTime + 1 - nowInSeconds()
      if (phase === 'running') stopWaiting = after(secondsLeft * 1000, () => paymentTimeOutTriggerAction(payment))
    })
    return () => {
      isCurrent = false
      stopWaiting()
    }
  }, [dispatch, order_id, bill, isPopupShown, isCancelled])
  return running
}
