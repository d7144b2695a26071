/**
 * Tells running from scheduled orders by status code; '5' counts like 5, and a missing or zero
 * status is neither.
 */
type WithStatus = { order_status?: number | string | null } | null | undefined

const hasStatus = (order: WithStatus, statuses: readonly number[]): boolean =>
  !!order?.order_status && statuses.includes(Number(order.order_status))

export const isRunningOrder = (order: WithStatus): boolean => hasStatus(order, [1, 5, 2, 3])

export const isScheduledOrder = (order: WithStatus): boolean => hasStatus(order, [11, 12])
