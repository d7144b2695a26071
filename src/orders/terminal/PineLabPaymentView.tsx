/*
 * Shows a strip for a payment that is running at the card terminal: the sum, a bar that fills, and
 * the time left. The hook reads the clock again several times a second, and each new figure
 * redraws both the bar and the text. The button reopens the processing popup for the same payment.
 */
import { SquarePlus } from 'lucide-react'
import { StyleSheet } from 'react-native'
import { Colors, u } from '../../common/theme'
import { formatTime } from '../../common/time'
import type { Bill } from '../../database/schema'
import { useMoney } from '../../shared/useMoney'
import { useAppDispatch, type PineLabPaymentInfo } from '../../store'
import { Column, MyAppText, Row, ToolButton, useString } from '../../ui'
import { openPaymentProcessing } from './terminalPayment'
import { TimeBar, useSecondsLeft } from './TimeBar'

/** How long the guest at the card terminal still has, and the way back to its popup. */
export function PineLabPaymentView({ payment, bill }: { payment: PineLabPaymentInfo; bill: Bill }) {
  const string = useString()
  const money = useMoney()
  const dispatch = useAppDispatch()
  // The hook goes below 0 once the deadline has passed. Held at 0, the text stops there and the
  // bar stays full.
  const secondsLeft = Math.max(useSecondsLeft(payment), 0)

  // With merged orders the sum shown is the bill's balance; otherwise it is the payment's own
  // amount, turned into a number for formatting.
  const amount = payment.mergedOrderArr.length > 0 ? bill.balance : Number(payment.amount)
  const heading = string('paymentProcessing', { amount: money(amount) })
  return (
    <Row gap={8} style={styles.strip}>
      <Column grow gap={6}>
        <MyAppText size={14} weight="bold" tone="ink">
          {heading}
        </MyAppText>
        <TimeBar secondsLeft={secondsLeft} style={styles.bar} />
        <MyAppText size={12} tone="quiet">{`${formatTime(secondsLeft)} ${string('left')}`}</MyAppText>
      </Column>
      <ToolButton
        icon={SquarePlus}
        label={heading}
        color={Colors.primaryBlue}
        onPress={() => openPaymentProcessing(dispatch, payment)}
      />
    </Row>
  )
}

const styles = StyleSheet.create({
  strip: { paddingLeft: u(16), paddingRight: u(4), paddingVertical: u(12), backgroundColor: Colors.blueTint },
  bar: { height: u(6), backgroundColor: Colors.white },
})
