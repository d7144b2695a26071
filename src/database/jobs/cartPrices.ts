/*
 * Puts discounts and top-ups on the open cart, or a discount on one of its lines. Each job reads
 * its input from the `cartReducer` of the state it was asked with and hands `changeCart` a
 * function that alters the draft. Only a preset discount may have to wait for an answer before the
 * cart is changed.
 */
import { presetFields } from '../../billing/presets'
import { log } from '../../common/log'
import { string } from '../../i18n'
import { showToast } from '../../platform/toast'
import { oc } from '../schema'
import { changeCart, openCartId } from './carts'
import type { Job } from './context'
import { itemDiscount } from './itemDiscount'
import { applyToCart, findPreset, isCounted } from './presets'

export const updateDiscountCurrentCart: Job = async (context, asked) => {
  const {
    updateDiscountIntoCurrentCartCouponID: coupon_id,
    updateDiscountIntoCurrentCartCouponName: coupon_name,
    updateDiscountIntoCurrentCartCouponDType: dtype,
    updateDiscountIntoCurrentCartCouponDValue: value,
    updateDiscountIntoCurrentCartCouponReason: reason,
    updateDiscountIntoCurrentCartIsSelectFromPreset: isPreset,
  } = asked.cartReducer
  if (!isPreset) {
    return changeCart(context, asked, (cart) => {
      // For something that is no amount, `&&` yields false, which `Object.assign` skips, so
      // `dvalue` keeps its value while the other fields are replaced. A typed 0 is an amount and
      // is written.
      Object.assign(cart, { coupon_id, coupon_name, dtype, reason }, isAmount(value) && { dvalue: value })
    })
  }

  const preset = findPreset(asked, coupon_id)
  if (!preset) return showToast(string('invalidCouponCode'))
  // A function, because the cart is looked up twice: other work can run during the wait below, and
  // the cart found before it may be closed afterwards.
  const openCart = () => context.realm.objectForPrimaryKey(oc, openCartId(context, asked))
  const cart = openCart()
  if (!cart) throw new Error('No cart is open')
  // Presets that aren't counted go on without waiting. For the others, a falsy answer ends the job
  // with the cart unchanged.
  if (isCounted(preset) && !(await applyToCart(cart, preset, asked))) return
  if (!openCart()) return log('The cart was closed before the server answered')
  changeCart(context, asked, (draft) => {
    Object.assign(draft, presetFields(preset))
  })
}

/** Nothing typed, or something that is no number, leaves the amount as it was. */
export const isAmount = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value)

export const updateTopupCurrentCart: Job = (context, asked) => {
  const {
    updateTopupIntoCurrentCartCouponID: topup_id,
    updateTopupIntoCurrentCartCouponName: topup_name,
    updateTopupIntoCurrentCartCouponDType: ttype,
    updateTopupIntoCurrentCartCouponDValue: value,
    updateTopupIntoCurrentCartCouponReason: treason,
  } = asked.cartReducer
  changeCart(context, asked, (cart) => {
    // As with the discount, the other fields are replaced even when the value is no amount and
    // `tvalue` stays.
    Object.assign(cart, { topup_id, topup_name, ttype, treason }, isAmount(value) && { tvalue: value })
  })
}

export const addRemoveDiscountOnCartItem: Job = (context, asked) => {
  const {
    addRemoveItemDiscountOnCartItemId: id,
    addRemoveItemDiscountCartOption: isAdded,
    addRemoveItemDiscountCartAmount: value,
    addRemoveItemDiscountCartQty: qty,
    addRemoveItemDiscountCartReason: reason,
    addRemoveItemDiscountCartType: type,
  } = asked.cartReducer
  changeCart(context, asked, (cart) => {
    const line = cart.cart_items.find(({ cart_item_id }) => cart_item_id === id)
    if (!line) throw new Error(`The cart has no line ${id}`)
    const terms = { type, value, qty, reason }
    // The discount is reckoned from the line's `price`, with a missing one taken as 0. Removing
    // stores null, whatever terms are still in the state.
    line.item_discount = isAdded ? itemDiscount(terms, line.price ?? 0, asked.dashboard.staffDetails) : null
  })
}
