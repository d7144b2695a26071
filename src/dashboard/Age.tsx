import { StyleSheet } from 'react-native'
import { isRunningOrder } from '../common/orderStatus'
import { getDuration } from '../common/time'
import type { Order } from '../database/schema'
import { useTime } from '../shared/MinuteClock'
import { MyAppText } from '../ui'

const lateAfter = 30 * 60_000

/** How long ago an order was placed: in bold once its guests have been waiting long. */
export function Age({ order }: { order: Order }) {
  const placedAt = (order.created_at ?? 0) * 1000
  const isLate = useTime() - placedAt >= lateAfter && isRunningOrder(order)
  const look = isLate ? ({ weight: 'bold', tone: 'ink' } as const) : ({ tone: 'quiet' } as const)
  return (
    <MyAppText size={12} {...look} style={styles.age}>
      {getDuration(placedAt, undefined, true)}
    </MyAppText>
  )
}

const styles = StyleSheet.create({
  // Short of room it takes two lines, long before a capsule does.
  age: { flexShrink: 1000, minWidth: 52, marginLeft: 'auto', lineHeight: 12, textAlign: 'right' },
})
