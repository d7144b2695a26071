import { StyleSheet } from 'react-native'
import { isRunningOrder } from '../common/orderStatus'
import { Colors, font, u } from '../common/theme'
import { getDuration } from '../common/time'
import type { Order } from '../database/schema'
import { useTime } from '../shared/MinuteClock'
import { MyAppText } from '../ui'

const lateAfter = 30 * 60_000

/** How long ago an order was placed: on a dark ground once its guests have been waiting long. */
export function Age({ order }: { order: Order }) {
  const placedAt = (order.created_at ?? 0) * 1000
  const isLate = useTime() - placedAt >= lateAfter && isRunningOrder(order)
  return (
    <MyAppText size={12} tone="quiet" style={[styles.age, isLate && styles.late]}>
      {getDuration(placedAt, undefined, true)}
    </MyAppText>
  )
}

const styles = StyleSheet.create({
  // Short of room it takes two lines, long before a capsule does.
  age: { flexShrink: 1000, minWidth: 52, marginLeft: 'auto', lineHeight: 12, textAlign: 'right' },
  // It reaches into the card's margin: beside three capsules there is no room to spare.
  late: {
    ...font.bold,
    minWidth: Math.max(60, u(64)),
    marginRight: -u(4),
    paddingHorizontal: u(4),
    paddingVertical: u(3),
    borderRadius: u(4),
    textAlign: 'center',
    color: Colors.white,
    backgroundColor: Colors.ink,
  },
})
