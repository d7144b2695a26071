import { AppConstants } from './appConstants'
import { isPaid, OrderStatus, OrderType, PaymentStatus } from './orderStatus'
import { getBitWiseBoolean, type getPrepaidOrderSettingsFromRestaurant } from './restaurantSettings'
import { bitMappings } from './restaurantTables'

export type Prepayment = ReturnType<typeof getPrepaidOrderSettingsFromRestaurant>

type Maybe<T> = T | null | undefined

interface AnyOrder {
  readonly order_status: Maybe<number>
  readonly order_by: Maybe<string>
  readonly order_type: Maybe<number>
  readonly table_no: Maybe<string>
  readonly pay_with_cash: Maybe<number>
}

interface AnyBill {
  readonly balance: Maybe<number>
  readonly paid: Maybe<number>
  readonly payments: readonly { readonly status: Maybe<number> }[]
}

/**
 * Whether staff have to do with an order until it ends. Guests' orders come to them only when they are sure to be paid,
 * or the kitchen would cook for nobody. Once something has been paid or staff have answered, whatever is due stays
 * theirs.
 */
export function isForStaff(order: AnyOrder, bill: AnyBill, prepayment: Prepayment): boolean {
  const isScheduled = order.order_status === OrderStatus.ScheduledNew
  const isAnswered = !isScheduled && order.order_status !== OrderStatus.JustPlaced
  const isPlatforms = order.order_by === 'auto'
  const isOfStaff = order.order_by !== AppConstants.kOrderByUser && !isPlatforms
  if (isAnswered || isOfStaff || hasBeenPaid(bill)) return true
  if (isScheduled || isPlatforms || order.order_type === OrderType.Delivery) return false
  if (order.pay_with_cash) return true

  const place = order.table_no?.toLowerCase()
  if (place === AppConstants.kTakeaway || place === AppConstants.kPickup) return false
  const { enable_prepaid_order, prepaid_order } = prepayment
  return !enable_prepaid_order || !getBitWiseBoolean(prepaid_order, bitMappings.o_type.dine_in)
}

/** Also if the payment has been deleted since. */
function hasBeenPaid({ balance, paid, payments }: AnyBill): boolean {
  const hadMoney = payments.some(
    ({ status }) => status === PaymentStatus.Successful || status === PaymentStatus.Deleted,
  )
  return isPaid({ balance: balance ?? 0 }) || (paid ?? 0) > 0 || hadMoney
}
