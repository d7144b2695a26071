/*
 * Tells staff that a terminal payment was refused, ran out of time or is in doubt, and lets them
 * drop it or try again. Both answers give up the old payment first. A retry then either sets a
 * flag for the payment screen or starts the terminal from here, with the popup showing that it is
 * loading.
 */
import { ClockAlert, CreditCardX } from 'lucide-react'
import { useState } from 'react'
import { StyleSheet } from 'react-native'
import { Colors, u } from '../../common/theme'
import { string } from '../../i18n'
import { after } from '../../platform/timers'
import { showToast } from '../../platform/toast'
import { giveUpPayment } from '../../shared/cardTerminalPayments'
import { useMoney } from '../../shared/useMoney'
import { ActionTypes, useAppSelector, useAppStore } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Button, Column, MyAppText, Question, Row, useDelay } from '../../ui'
import { selectIsRefused, startOnTerminal, type TerminalPopupProps } from './terminalActions'

/**
 * The guest hasn't paid in time, or their card was declined. Over the desk, where staff have other things to do, it goes
 * by itself.
 */
export function PineLabTimeout({ payment, isFromPaymentScreen }: TerminalPopupProps) {
  const store = useAppStore()
  const money = useMoney()
  const isStarting = useAppSelector(({ payments }) => payments.isTerminalStarting)
  const isRefused = useAppSelector((state) => selectIsRefused(state, payment))
  const [wasRetried, setRetried] = useState(false)
  // Without the server nobody here knows whether the guest has paid in time.
  const isOnline = useAppSelector(({ user }) => user.netStatus)
  // A refusal is a definite answer and rules out doubt; otherwise the payment's own mark or a lost
  // connection is enough. Doubt changes only the text, while the heading remains that of a
  // timeout.
  const isInDoubt = !isRefused && (payment.isInDoubt || !isOnline)
  const reason = isInDoubt ? 'paymentInDoubtDesc' : 'paymentTimeOutDesc'

  const close = () => store.dispatch(setPopupVisible('openPineLabTimeoutVisible', false))
  const giveUp = () => {
    void giveUpPayment(payment)
    close()
  }
  const retry = () => {
    // Turns the delay below to null, so that the automatic giving up doesn't run on top of the
    // retry.
    setRetried(true)
    void giveUpPayment(payment)
    if (isFromPaymentScreen) {
      store.dispatch({ type: ActionTypes.SET_RETRY_PAYMENT_PINE_LAB_INITIATE, payload: true })
      close()
    } else {
      // Carries over the first order and those merged with it, so the new payment is asked for the
      // same orders as the old one.
      const orders = { order_id: payment.orderId, merged_order_ids: payment.mergedOrderArr }
      void startOnTerminal(store, orders).then((hasStarted) => {
        // Staff read the service's own words first.
        if (!hasStarted) after(3000, () => showToast(string('somethingWentWrong')))
      })
    }
  }
  // Goes by itself only away from the payment screen, before any retry and with no doubt about the
  // outcome. A payment in doubt waits for staff, since the guest may have paid.
  useDelay(isFromPaymentScreen || wasRetried || isInDoubt ? null : 5000, giveUp)

  return (
    <Question
      band
      icon={isRefused ? CreditCardX : ClockAlert}
      tone="red"
      heading={string(isRefused ? 'paymentFailed' : 'paymentTimeOut')}
      text={string(isRefused ? 'paymentFailedDesc' : reason)}
      loading={isStarting}
      footer={
        <>
          <Button main grow kind="plain" title={string('cancel')} onPress={giveUp} />
          <Button main grow title={string('retry')} onPress={retry} />
        </>
      }
    >
      <Column gap={8} style={styles.facts}>
        <Fact name={string('amountWithColon')} value={money(Number(payment.amount))} />
        <Fact name={string('paymentMode')} value={string('pineLabsCreditCard')} />
      </Column>
    </Question>
  )
}

/**
 * The value is set as money even where it is a word, as with the payment mode.
 */
function Fact({ name, value }: { name: string; value: string }) {
  return (
    <Row between gap={8}>
      <MyAppText size={16} tone="quiet">
        {name}
      </MyAppText>
      <MyAppText money size={16} weight="bold" tone="ink">
        {value}
      </MyAppText>
    </Row>
  )
}

const styles = StyleSheet.create({
  facts: { marginTop: u(8), padding: u(12), borderRadius: u(8), backgroundColor: Colors.mist },
})
