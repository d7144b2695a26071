import { givenPreset } from '../../billing/presets'
import { repriceOrder } from '../../billing/storedBill'
import { changeRefusal, Refusal, refuseIfEnded } from '../../common/orderEnding'
import { string } from '../../i18n'
import { showToast } from '../../platform/toast'
import type { RootState } from '../../store'
import type { Editor } from '../engine/editor'
import { mendSplit, reopenIfUnpaid } from '../mendOrders'
import { discount, order_billing, order_detail, type BillFeeLine, type Order } from '../schema'
import { presetOf } from '../settleBills'
import { isAmount } from './cartPrices'
import type { Job, JobContext } from './context'
import { itemDiscount } from './itemDiscount'
import { applyToOrder, findPreset, isCounted, removeFromOrder, type Preset } from './presets'

export const updateServiceAndPackageChargeExistingOrder: Job = (context, asked) => {
  const {
    removeAddServiceChargeOrderDetailId: id,
    removeOrAddServiceCharge: service,
    removeOrAddPackagingCharge: packaging,
  } = asked.dashboard
  changeOrder(context, asked, id, (order) => {
    order.skip_service_charge_operation = service
    order.skip_packaging_charge_operation = packaging
  })
}

export const updateTopupExistingOrder: Job = (context, asked) => {
  const {
    updateTopupExistingOrderDetailId: id,
    updateTopupExistingOrderCouponID: topup_id,
    updateTopupExistingOrderCouponName: topup_name,
    updateTopupExistingOrderCouponDType: ttype,
    updateTopupExistingOrderCouponDValue: value,
    updateTopupExistingOrderCouponReason: treason,
  } = asked.dashboard
  changeOrder(context, asked, id, (order) => {
    Object.assign(order, { topup_id, topup_name, ttype, treason }, isAmount(value) && { tvalue: value })
  })
}

export const updateDiscountExistingOrder: Job = async (context, asked) => {
  const {
    updateDiscountExistingOrderDetailId: id,
    updateDiscountExistingOrderCouponID: coupon_id,
    updateDiscountExistingOrderCouponName: coupon_name,
    updateDiscountExistingOrderCouponDType: dtype,
    updateDiscountExistingOrderCouponDValue: value,
    updateDiscountExistingOrderCouponReason: reason,
    updateDiscountExistingOrderIsSelectFromPreset: isPreset,
  } = asked.dashboard
  const order = context.realm.objectForPrimaryKey(order_detail, id)
  if (!order) throw new Error(`There is no order ${id}`)
  // The server is asked for a counted preset, and would count it.
  refuseIfEnded(order, changeRefusal)
  if (isPreset) return givePreset(context, asked, order, findPreset(asked, coupon_id))

  const setDiscount = (draft: Order) => {
    const terms = { coupon_id, coupon_name, coupon_terms: null, dtype, reason }
    Object.assign(draft, terms, isAmount(value) && { dvalue: value })
  }
  const isPresetRemoved = !coupon_id && hasPreset(context, order)
  if (isPresetRemoved && (await removeFromOrder(order, asked))) {
    // The server has taken it off the bill, which comes with the next sync.
    context.realm.write((edit) => setDiscount(orderOf(edit, id)))
  } else changeOrder(context, asked, id, setDiscount)
}

/** Whether the order has a preset discount, even one that was switched off after it was given. */
const hasPreset = ({ realm }: JobContext, { coupon_id }: Order) =>
  Boolean(coupon_id && realm.objects(discount, { where: { coupon_id } }).records[0]?.code)

async function givePreset(context: JobContext, asked: RootState, order: Order, preset: Preset | null): Promise<void> {
  const isGiven =
    preset !== null &&
    (isCounted(preset) ? await applyToOrder(order, preset, asked) : putOnBill(context, asked, order, preset))
  showToast(string(isGiven ? 'discountApplied' : 'invalidCouponCode'))
}

/** A preset that doesn't fit the order yet stays on it and counts as soon as it does. */
function putOnBill(context: JobContext, asked: RootState, { _id }: Order, preset: Preset): boolean {
  const lines = changeOrder(context, asked, _id, (order) => void Object.assign(order, givenPreset(preset)))
  return lines.some(({ id, fee_name }) => id === 'coupon_discount' && fee_name?.includes(preset.code))
}

export const addRemoveDiscountOnOrderItem: Job = (context, asked) => {
  const {
    addRemoveItemDiscountOrderId: orderId,
    addRemoveItemDiscountOnOrderItemId: lineId,
    addRemoveItemDiscountOrderOption: isAdded,
    addRemoveItemDiscountOrderAmount: value,
    addRemoveItemDiscountOrderQty: qty,
    addRemoveItemDiscountOrderReason: reason,
    addRemoveItemDiscountOrderType: type,
  } = asked.dashboard
  changeOrder(context, asked, orderId, (order) => {
    const dish = order.items.find(({ order_item_id }) => order_item_id === lineId)
    if (!dish) throw new Refusal(string('dishVoided'))
    const terms = { type, value, qty, reason }
    dish.item_discount = isAdded ? itemDiscount(terms, dish.item_price ?? 0, asked.dashboard.staffDetails) : null
  })
}

export const updateVoidExistingOrder: Job = (context, asked) =>
  followDishes(context, asked, asked.realmReducer.voidDishOrderDetailID)

export const updateDeclineOrderExistingOrder: Job = (context, asked) =>
  followDishes(context, asked, asked.realmReducer.declineOrderDetailID)

/** Also of an order that has just ended with its last dish. */
function followDishes({ realm }: JobContext, asked: RootState, id: string): void {
  realm.write((edit) => void existingOrderBillingUpdateFunc(edit, orderOf(edit, id), asked))
}

/** Changes a running order and its bill together, or neither. Returns the lines of the new bill. */
function changeOrder(
  { realm }: JobContext,
  asked: RootState,
  id: string,
  change: (order: Order) => void,
): readonly BillFeeLine[] {
  return realm.write((edit) => {
    const order = orderOf(edit, id)
    refuseIfEnded(order, changeRefusal)
    change(order)
    return existingOrderBillingUpdateFunc(edit, order, asked)
  })
}

function orderOf(edit: Editor, id: string): Order {
  const order = edit.objectForPrimaryKey(order_detail, id)
  if (!order) throw new Error(`There is no order ${id}`)
  return order
}

/** For a write that takes dishes off an order or puts them back: the bill that a guest gets must never be behind. */
export function repriceIfBilled(edit: Editor, order: Order, asked: RootState): void {
  if (edit.objects(order_billing, { order_id: order.order_id }).length) {
    existingOrderBillingUpdateFunc(edit, order, asked)
  }
}

/** Prices an order as it stands in an open write: bill, what each dish costs, and the shares of its guests. */
export function existingOrderBillingUpdateFunc(edit: Editor, order: Order, asked: RootState): readonly BillFeeLine[] {
  const [bill] = edit.objects(order_billing, { order_id: order.order_id })
  if (!bill) throw new Error(`Order ${order.order_id} has no bill`)
  // A dish that was voided by mistake goes back to the guest who has paid for it.
  mendSplit(edit, order, bill)
  const priced = repriceOrder(order, bill, asked.realmReducer.restaurantDetail!, presetOf(edit, order))
  Object.assign(bill, priced.bill)
  Object.assign(order, priced.order)
  reopenIfUnpaid(order, bill)
  return priced.bill.fees
}
