/** The words for where an order, its dishes, its payments and a cash drawer stand. The numbers are the servers'. */

export const OrderStatus = {
  JustPlaced: 1,
  Confirmed: 2,
  Preparing: 3,
  Served: 4,
  /** Guests have added dishes that the restaurant hasn't accepted yet. */
  ItemsAdded: 5,
  Cancelled: 6,
  Deleted: 9,
  ScheduledNew: 11,
  ScheduledConfirmed: 12,
} as const

export const runningStatuses: readonly number[] = [
  OrderStatus.JustPlaced,
  OrderStatus.Confirmed,
  OrderStatus.Preparing,
  OrderStatus.ItemsAdded,
]
export const scheduledStatuses: readonly number[] = [OrderStatus.ScheduledNew, OrderStatus.ScheduledConfirmed]

export const ItemStatus = {
  New: 0,
  Accepted: 1,
  Preparing: 2,
  Prepared: 3,
  Served: 4,
  Declined: 5,
  /** Only servers write it; it counts as declined. */
  Cancelled: 6,
} as const

export const OrderType = { DineIn: 0, Delivery: 1, Takeaway: 2 } as const

export const PaymentStatus = { Successful: 1, Failed: 2, Deleted: 4, Hidden: 9 } as const

/** The `cancel_code` of an order that staff have declined, or whose last dish they have voided. */
export const staffCancelCode = 2

type Maybe<T> = T | null | undefined
type AnyOrder = Maybe<{ readonly order_status?: Maybe<number | string> }>
type Owed = Maybe<{ readonly balance?: Maybe<number> }>

const hasStatus = (order: AnyOrder, ...statuses: number[]) => statuses.includes(Number(order?.order_status))

/** The restaurant hasn't answered yet, to the whole order or to its latest dishes. */
export const awaitsAcceptance = (order: AnyOrder): boolean =>
  hasStatus(order, OrderStatus.JustPlaced, OrderStatus.ItemsAdded)

export const isRunningOrder = (order: AnyOrder): boolean => hasStatus(order, ...runningStatuses)

export const isScheduledOrder = (order: AnyOrder): boolean => hasStatus(order, ...scheduledStatuses)

export const isPastOrder = (order: AnyOrder): boolean => hasStatus(order, OrderStatus.Served, OrderStatus.Cancelled)

/** It is on no list any more. */
export const isDeletedOrder = (order: AnyOrder): boolean => hasStatus(order, OrderStatus.Deleted)

/** The kitchen needn't hear of it any more. */
export const isOff = (order: AnyOrder): boolean => hasStatus(order, OrderStatus.Cancelled, OrderStatus.Deleted)

/** Such a dish is in no bill and on no docket. */
export const isDeclined = ({ item_status }: { readonly item_status?: Maybe<number> }): boolean =>
  item_status === ItemStatus.Declined || item_status === ItemStatus.Cancelled

/** Money that the restaurant has got: not failed, deleted or hidden. */
export const isReceived = ({ status }: { readonly status?: Maybe<number> }): boolean =>
  status === PaymentStatus.Successful

/** Less than a cent is due, or too much was paid. */
export const isPaid = (bill: Owed): boolean => bill?.balance != null && bill.balance < 0.01

/** Nothing is due and nothing to be given back: what a guest's share and an order that completes itself must be. */
export const isPaidExactly = (bill: Owed): boolean => bill?.balance === 0

/** A cashier has opened it and not closed it yet. */
export const isDrawerOpen = (drawer: Maybe<{ readonly active_epoch?: Maybe<number> }>): boolean =>
  Boolean(drawer?.active_epoch)
