import type { Order, OrderItem } from '../../database/schema'
import { ActionCreators as action } from '../actions'
import type { AppDispatch } from '../rootReducer'
import { removal, type BillDiscount, type DishDiscount, type Topup } from './terms'

type OfOrder = { order: Pick<Order, '_id'> }

/** 1 leaves a charge out, 0 puts it back. */
interface Charges extends OfOrder {
  skipServiceCharge: number
  skipPackagingCharge: number
}

export function setOrderCharges(dispatch: AppDispatch, charges: Charges): void {
  const { order, skipServiceCharge, skipPackagingCharge } = charges
  dispatch(action.removeAddServiceCharge(order._id, skipServiceCharge, skipPackagingCharge))
  dispatch(action.initiateRemoveAddServiceChargeFunc())
}

/** Null takes it off. */
export function setOrderDiscount(
  dispatch: AppDispatch,
  { order, discount }: OfOrder & { discount: BillDiscount | null },
): void {
  const { id, name, type, value, reason, isPreset = false } = discount ?? removal
  dispatch(action.updateDiscountIntoExistingOrder(order._id, id, name, type, value, reason, isPreset))
  dispatch(action.initiateUpdateDiscountExistingOrderFunc())
}

/** Null takes it off. */
export function setOrderTopup(dispatch: AppDispatch, { order, topup }: OfOrder & { topup: Topup | null }): void {
  const { id, name, type, value, reason } = topup ?? removal
  dispatch(action.updateTopupIntoExistingOrder(order._id, id, name, type, value, reason))
  dispatch(action.initiateUpdateTopupExistingOrderFunc())
}

/** Null takes it off. */
export function setDishDiscount(
  dispatch: AppDispatch,
  { order, dish, discount }: OfOrder & { dish: Pick<OrderItem, 'order_item_id'>; discount: DishDiscount | null },
): void {
  const { type, value, qty, reason } = discount ?? removal
  const dishId = dish.order_item_id ?? ''
  dispatch(action.addRemoveDiscountOnOrderItem(order._id, dishId, discount !== null, value, qty, reason, type))
  dispatch(action.initiateAddRemoveDiscountOnOrderItemFunc())
}

/** The app itself doesn't call this: its void popups store the order together with its bill. */
export function repriceAfterVoid(dispatch: AppDispatch, { order }: OfOrder): void {
  dispatch(action.voidDIshOrderBillingUpdate(order._id))
  dispatch(action.initiateVoidDishOrderBillingFunc())
}

/** The app itself doesn't call this: declining stores the order together with its bill. */
export function repriceAfterDecline(dispatch: AppDispatch, { order }: OfOrder): void {
  dispatch(action.declineOrderBillingUpdate(order._id))
  dispatch(action.initiateDeclineOrderBillingFunc())
}
