import { isRunningOrder } from '../common/orderStatus'
import { getDuration } from '../common/time'
import type { Order } from '../database/schema'
import { MyAppText } from '../ui'
import { useTime } from './MinuteClock'

const lateAfter = 30 * 60_000

/** How long ago an order was placed: in bold once its guests have been waiting long. */
export function Age({ order }: { order: Order }) {
  const placedAt = (order.created_at ?? 0) * 1000
  const isLate = useTime() - placedAt >= lateAfter && isRunningOrder(order)
  return (
    <MyAppText money size={12} weight={isLate ? 'bold' : 'regular'} tone={isLate ? 'ink' : 'quiet'}>
      {getDuration(placedAt, undefined, true)}
    </MyAppText>
  )
}
