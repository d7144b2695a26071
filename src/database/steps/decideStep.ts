import {
  awaitsAcceptance,
  isDeclined,
  isPaid,
  isPaidExactly,
  isRunningOrder,
  ItemStatus,
  OrderStatus,
} from '../../common/orderStatus'
import { getPrepaidOrderSettingsFromRestaurant } from '../../common/restaurantSettings'
import { bitMappings } from '../../common/restaurantTables'
import type { Bill, InputOf, Order, OrderItem, Restaurant, user_coupon } from '../schema'

/** What staff press, in the order of an evening. */
export type StaffStep = 'accept' | 'startPreparing' | 'markPrepared' | 'complete'

/**
 * Two more steps follow from a payment by themselves: accepting an order that had to be paid first, and completing one
 * in a restaurant that marks no steps.
 */
export type Step = StaffStep | 'acceptPaid' | 'completePaid'

export interface Situation {
  order: Order
  bill: Bill | undefined
  restaurant: Restaurant | null
  /** Whole epoch seconds. */
  now: number
}

export interface Advance {
  changes: Partial<Order>
  /** The batches that go to the kitchen: each gets its dockets. */
  acceptedBatches?: number[]
  /**
   * Whether the order stops ringing on all devices. An order for a later time goes on ringing until its alert times
   * out.
   */
  endsAlerts?: boolean
  couponUse?: InputOf<typeof user_coupon>
}

/** Null if the step can't be taken (any more), for example because another device has taken it. */
export type Outcome = Advance | 'payFirst' | null

/** What a step does to an order, its dishes, slips and notices. */
export function decideStep(step: Step, situation: Situation): Outcome {
  if (step === 'acceptPaid') return acceptPaid(situation)
  if (step === 'completePaid') return isZeroStep(situation) ? changeOrderToPastOrder(situation) : null
  return step === nextStep(situation.order) ? staffSteps[step](situation) : null
}

/** The one step that staff can take with an order as it stands. */
export function nextStep(order: Order): StaffStep | null {
  const has = (status: number) => order.items.some(({ item_status }) => item_status === status)
  switch (order.order_status) {
    case OrderStatus.JustPlaced:
    case OrderStatus.ScheduledNew:
      return has(ItemStatus.New) ? 'accept' : null
    case OrderStatus.Confirmed:
      return 'startPreparing'
    case OrderStatus.Preparing:
      return order.items.some(isUnprepared) ? 'markPrepared' : 'complete'
    case OrderStatus.ItemsAdded:
      return getLastOrderStatus(order)
    default:
      return null
  }
}

export const isAdvance = (outcome: Outcome): outcome is Advance => outcome !== null && outcome !== 'payFirst'

export const isNewDish = ({ item_status }: Pick<OrderItem, 'item_status'>): boolean => item_status === ItemStatus.New

/** The ordering batches that these dishes belong to, the earliest first. */
export const batchesOf = (dishes: readonly Pick<OrderItem, 'itr'>[]): number[] =>
  [...new Set(dishes.map(({ itr }) => itr || 1))].sort((a, b) => a - b)

/** The number of a further batch. That of one whose dishes were all voided isn't given again: notes and dockets name it. */
export const nextBatch = ({ items, void_items }: Pick<Order, 'items' | 'void_items'>): number =>
  Math.max(0, ...batchesOf([...items, ...void_items])) + 1

/** The next step of an order with added dishes is that of the dish that is furthest behind. */
const getLastOrderStatus = ({ items }: Order): StaffStep | null =>
  stepOfDishes.find(([status]) => items.some(({ item_status }) => item_status === status))?.[1] ?? null

const stepOfDishes = [
  [ItemStatus.New, 'accept'],
  [ItemStatus.Accepted, 'startPreparing'],
  [ItemStatus.Preparing, 'markPrepared'],
  [ItemStatus.Prepared, 'complete'],
] as const

const staffSteps: Record<StaffStep, (situation: Situation) => Outcome> = {
  accept,
  startPreparing: changeOrderStatusToPreparing,
  // Also marks dishes that have missed a step, such as one that was voided and put back: no other button would move
  // them on.
  markPrepared: ({ order, now }) => ({
    changes: {
      mark_prepared_at: now,
      items: withDishes(order, isUnprepared, { item_status: ItemStatus.Prepared, completed_at: now }),
    },
  }),
  complete: (situation) => (isPaid(situation.bill) ? changeOrderToPastOrder(situation) : 'payFirst'),
}

function accept(situation: Situation): Outcome {
  const { order, bill, restaurant } = situation
  if (order.order_status === OrderStatus.ScheduledNew) return confirmSchedule(situation)
  if (isPrepaidInCash(situation) && bill && !isPaid(bill)) return 'payFirst'
  const isPreparedAtOnce =
    order.order_status === OrderStatus.JustPlaced &&
    order.is_reverted !== 1 &&
    restaurant?.settings?.global?.mark_order_prepared_user
  if (!isPreparedAtOnce) return toKitchen(order, changeOrderToAccept(situation))
  if (isCompleteWhenPaid(situation)) return toKitchen(order, changeOrderToPastOrder(situation))
  return toKitchen(order, changeOrderToCompleteOrder(situation))
}

function acceptPaid(situation: Situation): Outcome {
  const { order, bill } = situation
  const isDue = awaitsAcceptance(order) && isPrepaidInCash(situation) && isPaid(bill)
  return isDue ? toKitchen(order, changeOrderToAccept(situation)) : null
}

const toKitchen = (order: Order, advance: Advance): Advance => ({
  ...advance,
  acceptedBatches: batchesOf(order.items.filter(isNewDish)),
  endsAlerts: true,
})

const changeOrderToAccept = ({ order, now }: Situation): Advance => ({
  changes: {
    order_status: OrderStatus.Confirmed,
    confirmed_at: now,
    items: withDishes(order, isNewDish, { item_status: ItemStatus.Accepted, confirmed_at: now }),
  },
})

const confirmSchedule = ({ order, now }: Situation): Advance => ({
  changes: {
    order_status: OrderStatus.ScheduledConfirmed,
    schedule_confirmed_at: now,
    confirmed_at: now,
    items: order.items.map((dish) => ({ ...dish, confirmed_at: now })),
  },
  acceptedBatches: batchesOf(order.items.filter(isNewDish)),
})

function changeOrderStatusToPreparing({ order }: Situation): Advance {
  const items = withDishes(order, isAccepted, { item_status: ItemStatus.Preparing })
  return { changes: { order_status: OrderStatus.Preparing, items } }
}

/** Prepared as soon as it is accepted. */
const changeOrderToCompleteOrder = ({ order, now }: Situation): Advance => ({
  changes: {
    order_status: OrderStatus.Preparing,
    mark_prepared_at: now,
    items: withDishes(order, isOrdered, { item_status: ItemStatus.Prepared, completed_at: now }),
  },
})

function changeOrderToPastOrder(situation: Situation): Advance {
  const { order, now } = situation
  return {
    changes: {
      order_status: OrderStatus.Served,
      completed_at: now,
      finished_at: now,
      items: withDishes(order, isOrdered, { item_status: ItemStatus.Served, prepared_at: now }),
    },
    couponUse: couponUseOf(situation),
  }
}

function couponUseOf({ order, bill, now }: Situation): Advance['couponUse'] {
  const discount = bill?.fees.find(({ id }) => id === 'coupon_discount')
  if (!discount?.fee) return undefined
  const { restaurant_id, user_id, order_no, order_id, coupon_id, coupon_name } = order
  return {
    restaurant_id,
    user_id,
    order_no,
    order_id,
    coupon_code: coupon_name || 'By Restaurant',
    coupon_id: coupon_id || 'mm_discount',
    coupon_amount: coupon_id === 'mm_topup' ? Math.abs(discount.fee) : discount.fee,
    platform: 'MM',
    reason: discount.reason,
    created_at: now,
    modified_at: now,
  }
}

/** Where guests pay before the kitchen starts, an order to be paid in cash waits for the counter. */
function isPrepaidInCash({ order, restaurant }: Situation): boolean {
  const { enable_prepaid_order, prepaid_order } = getPrepaidOrderSettingsFromRestaurant(restaurant)
  return Boolean(order.pay_with_cash && enable_prepaid_order) && prepaid_order !== bitMappings.pre_paid_order.delivery
}

/** To the cent: an order that was overpaid stays until somebody has seen the refund that is due. */
function isCompleteWhenPaid({ bill, restaurant }: Situation): boolean {
  const settings = restaurant?.settings?.global
  return Boolean(settings?.mark_order_prepared_user && settings.paid_order_complete) && isPaidExactly(bill)
}

function isZeroStep(situation: Situation): boolean {
  const { order } = situation
  return isRunningOrder(order) && !order.is_reverted && !order.items.some(isNewDish) && isCompleteWhenPaid(situation)
}

const isAccepted = ({ item_status }: OrderItem) => item_status === ItemStatus.Accepted
const isUnprepared = ({ item_status }: OrderItem) => (item_status ?? ItemStatus.New) < ItemStatus.Prepared
const isOrdered = (dish: OrderItem) => !isDeclined(dish)

const withDishes = (order: Order, isMeant: (dish: OrderItem) => boolean, changes: Partial<OrderItem>) =>
  order.items.map((dish) => (isMeant(dish) ? { ...dish, ...changes } : dish))
