import type { ChosenOption } from '../../billing/dishes'
import { AppConstants } from '../../common/appConstants'
import type { Cart, CartItem, ChosenAddOn, MenuItem, Order } from '../../database/schema'
import { ActionCreators as action } from '../actions'
import type { ChosenTable, OrderTypeEntry } from '../records'
import type { AppDispatch } from '../rootReducer'
import { answerOf } from './answers'
import { removal, type BillDiscount, type DishDiscount, type Topup } from './terms'

type OfDish = { dish: Pick<MenuItem, '_id'> }
type Line = Pick<CartItem, 'cart_item_id'>
type OfLine = { line: Line }

const idOf = ({ cart_item_id }: Line) => cart_item_id ?? ''

/** An empty cart becomes `currentCart`. */
export function openCart(dispatch: AppDispatch): void {
  dispatch(action.initiateNewCartCreateFunc())
}

/** A cart that was left becomes `currentCart`, or none does; the one before keeps its record. */
export function switchCart(dispatch: AppDispatch, { cart }: { cart: Cart | null }): void {
  dispatch(action.setCurrentCartId(cart?._id ?? ''))
  dispatch(action.setCurrentCart(cart))
}

/** The store forgets the cart at once; its record goes when an order that was asked for is made. */
export function closeCart(dispatch: AppDispatch): void {
  dispatch(action.initiateDeleteCurrentCartFunc())
}

/** An open cart follows. */
export function chooseOrderType(dispatch: AppDispatch, { entry }: { entry: OrderTypeEntry | null }): void {
  dispatch(action.setSelectOrderTypeObject(entry))
}

/** A new line with one of the dish, without options. */
export const addDish = (dispatch: AppDispatch, { dish }: OfDish): void =>
  updateCart(dispatch, AppConstants.kAddItem, dish._id)

export const removeLine = (dispatch: AppDispatch, { line }: OfLine): void =>
  updateCart(dispatch, AppConstants.kRemoveItem, idOf(line))

export const incrementLine = (dispatch: AppDispatch, { line }: OfLine): void =>
  updateCart(dispatch, AppConstants.kUpdateItemIncrementQuantity, idOf(line))

/** The last one takes the line with it. */
export const decrementLine = (dispatch: AppDispatch, { line }: OfLine): void =>
  updateCart(dispatch, AppConstants.kUpdateItemDecrementQuantity, idOf(line))

export const setLineQuantity = (dispatch: AppDispatch, { line, quantity }: OfLine & { quantity: number }): void =>
  updateCart(dispatch, AppConstants.kUpdateItemQuantity, idOf(line), quantity)

function updateCart(dispatch: AppDispatch, operation: string, id: string, quantity?: number): void {
  dispatch(action.updateCartItemFunc(operation, id, quantity))
  dispatch(action.initiateUpdateCurrentCartFunc())
}

interface Choices extends OfDish {
  /** Portions as the menu prices them. */
  quantity: number
  options: readonly ChosenOption[]
  addOns: readonly ChosenAddOn[]
  /** Of a portion, as staff have typed or seen it; else the menu's. */
  price?: number | null
}

/** A line with the same choices and price grows, unless it is of a dish that is weighed; else there is a new one. */
export function addDishWithOptions(dispatch: AppDispatch, { dish, quantity, options, addOns, price }: Choices): void {
  dispatch(action.addVariantAddonItemToCartFunc(dish._id, quantity, options, addOns, price))
  dispatch(action.initiateAddVariantAddonItemToCartFunc())
}

interface OpenItem {
  /** One that was sold before, or the name of a new one. */
  item: Pick<MenuItem, '_id'> | string
  price: number
  quantity: number
  kitchenCounterIds: readonly string[]
}

export function addOpenItem(dispatch: AppDispatch, { item, price, quantity, kitchenCounterIds }: OpenItem): void {
  const isKnown = typeof item !== 'string'
  dispatch(
    action.addOrCreateOpenItemIntoCartFunc(
      isKnown,
      isKnown ? item._id : item,
      String(price),
      String(quantity),
      kitchenCounterIds.join(','),
    ),
  )
  dispatch(action.initiateAddOrCreateOpenItemIntoCartFunc())
}

export function addNote(dispatch: AppDispatch, { lines, note }: { lines: readonly Line[]; note: string }): void {
  dispatch(action.addInstructionIntoCurrentCart(lines.map(idOf), note))
  dispatch(action.initiateAddInstructionIntoCurrentCartFunc())
}

export function removeNote(dispatch: AppDispatch, { line }: OfLine): void {
  dispatch(action.removeInstructionIntoCurrentCartItem(idOf(line)))
  dispatch(action.initiateRemoveInstructionIntoCurrentCartItemFunc())
}

/** Null takes it off. */
export function setCartDiscount(dispatch: AppDispatch, { discount }: { discount: BillDiscount | null }): void {
  const { id, name, type, value, reason, isPreset = false } = discount ?? removal
  dispatch(action.updateDiscountIntoCurrentCart(id, name, type, value, reason, isPreset))
  dispatch(action.initiateUpdateDiscountIntoCurrentCartFunc())
}

/** Null takes it off. */
export function setCartTopup(dispatch: AppDispatch, { topup }: { topup: Topup | null }): void {
  const { id, name, type, value, reason } = topup ?? removal
  dispatch(action.updateTopupIntoCurrentCart(id, name, type, value, reason, false))
  dispatch(action.initiateUpdateTopupIntoCurrentCartFunc())
}

/** Null takes it off. */
export function setLineDiscount(
  dispatch: AppDispatch,
  { line, discount }: OfLine & { discount: DishDiscount | null },
): void {
  const { type, value, qty, reason } = discount ?? removal
  dispatch(action.addRemoveDiscountOnCartItem(idOf(line), discount !== null, value, qty, reason, type))
  dispatch(action.initiateAddRemoveDiscountOnCartItemFunc())
}

export interface Customer {
  dialCode: string
  phone: string
  name: string
}

/** What an order says besides its dishes. */
export interface Particulars {
  table: ChosenTable | null
  pax: number
  customer: Customer
  /** 1 leaves the charge out. */
  skipServiceCharge: number
  skipPackagingCharge: number
}

interface Placing extends Partial<Particulars> {
  /** The running order that takes the cart as a further round; none for a new order. */
  addTo?: Pick<Order, '_id'>
}

const unsaid: Particulars = {
  table: null,
  pax: 0,
  customer: { dialCode: '', phone: '', name: '' },
  skipServiceCharge: 0,
  skipPackagingCharge: 0,
}

/** Makes an order of the cart. `settleOrderID` tells its `order_id` when it is stored. */
export function placeOrder(dispatch: AppDispatch, placing: Placing = {}): Promise<boolean> {
  const { addTo, table, pax, customer, skipServiceCharge, skipPackagingCharge, ...rest } = { ...unsaid, ...placing }
  // Doesn't compile while a particular isn't handed on below.
  rest satisfies Record<string, never>
  const { dialCode, phone, name } = customer
  dispatch(
    action.createOrderDetailObjectFunc(
      pax,
      dialCode,
      phone,
      name,
      table,
      addTo?._id ?? '',
      skipServiceCharge,
      skipPackagingCharge,
    ),
  )
  dispatch(action.initiateCreateOrderDetailFunc())
  return answerOf(dispatch, 'createOrderDetailAndBilling')
}
