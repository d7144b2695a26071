import { SquarePlus } from 'lucide-react'
import { useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { nowInSeconds } from '../../common/clock'
import { Colors, u } from '../../common/theme'
import { formatTime } from '../../common/time'
import type { Bill } from '../../database/schema'
import { useMoney } from '../../shared/useMoney'
import { useAppDispatch, type PineLabPaymentInfo } from '../../store'
import { Column, MyAppText, Row, ToolButton, useString } from '../../ui'
import { showTerminalPayment } from './terminalPayment'

/** How long the guest at the card terminal still has, and the way back to its popup. */
export function PineLabPaymentView({ payment, bill }: { payment: PineLabPaymentInfo; bill: Bill }) {
  const string = useString()
  const money = useMoney()
  const dispatch = useAppDispatch()
  const [now, setNow] = useState(nowInSeconds)
  useEffect(() => {
    const timer = setInterval(() => setNow(nowInSeconds()), 1000)
    return () => clearInterval(timer)
  }, [])

  const { startTime, deadlineTime, mergedOrderArr, amount } = payment
  const secondsLeft = Math.max(0, deadlineTime - now)
  const percent = Math.round(100 * (1 - secondsLeft / (deadlineTime - startTime)))
  const heading = string('paymentProcessing', { amount: money(mergedOrderArr.length > 0 ? bill.balance : amount) })
  return (
    <Row gap={8} style={styles.strip}>
      <Column grow gap={6}>
        <MyAppText size={14} weight="bold" tone="ink">{heading}</MyAppText>
        <View role="progressbar" aria-valuenow={percent} style={styles.track}>
          <View style={[styles.filled, { width: `${percent}%` }]} />
        </View>
        <MyAppText size={12} tone="quiet">{`${formatTime(secondsLeft)} ${string('left')}`}</MyAppText>
      </Column>
      <ToolButton
        icon={SquarePlus}
        label={heading}
        color={Colors.primaryBlue}
        onPress={() => showTerminalPayment(dispatch, payment, 'running')}
      />
    </Row>
  )
}

const styles = StyleSheet.create({
  strip: { paddingLeft: u(16), paddingRight: u(4), paddingVertical: u(12), backgroundColor: Colors.blueTint },
  track: { height: u(6), overflow: 'hidden', borderRadius: 999, backgroundColor: Colors.white },
  filled: { height: '100%', backgroundColor: Colors.primaryBlue },
})
