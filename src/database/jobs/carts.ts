/*
 * Makes, changes and deletes the cart of the order-taking screen. A job gets the state at the
 * moment of the request as asked, and reads its parameters there, because the live store may have
 * moved on to another cart. Changes to a cart run through changeCart, which finds the cart, edits
 * it in one write and then passes the stored record to the store. A missing cart or dish ends a
 * job with an error.
 */
import { noDiscount } from '../../billing/presets'
import { AppConstants } from '../../common/appConstants'
import { nowInSeconds } from '../../common/clock'
import { log } from '../../common/log'
import { roundUptoN } from '../../common/money'
import { OrderType } from '../../common/orderStatus'
import { generateRandomString } from '../../common/randomText'
import { reportFailure } from '../../platform/reportFailure'
import { ActionCreators, type AppStore, type RootState } from '../../store'
import { selectOrderType } from '../../store/selectors/prices'
import type { Editor } from '../engine/editor'
import { menu_items, oc, type Cart, type MenuItem } from '../schema'
import { checkUpdateQuantityOrAddItem, createAddonVariantCartItem, createCartItem } from './cartLines'
import type { Job, JobContext } from './context'
import { discountAfter } from './itemDiscount'

export const generateNewCart: Job = (context, asked) => {
  const { realm, store, profile } = context
  const order_type = selectOrderType(asked)
  // The write returns the new record's id, the only thing the store needs to find the cart.
  const id = realm.write(
    (edit) =>
      edit.create(oc, {
        token: generateRandomString(20),
        cart_created_at: String(nowInSeconds()),
        order_type,
        table_id: getTableId(order_type),
        currency: asked.realmReducer.restaurantDetail?.curr_sym,
        current_restaurant_id: profile.restaurant_id,
        user_id: profile.user_id,
        ...noDiscount,
        ...unused,
      })._id,
    { canWait: true },
  )
  // The id must be set first, because showCart does nothing for a cart that isn't the current one.
  store.dispatch(ActionCreators.setCurrentCartId(id))
  showCart(context, id)
}

const unused = { special_note: '', foodcourt: '', is_preapplied: 0, item_total: 0, bill_total: 0 }

/**
 * Deletes the cart that was open when its screen closed; an order that staff have asked for comes first. The command
 * ends without waiting for that: its end empties the store's current cart, which may be the next guest's by then.
 */
export const deleteCurrentCart: Job = (context, asked) => {
  // Settled before the wait below, since the store may name another cart once the order is done.
  const id = openCartId(context, asked)
  if (!id) return
  // The promise isn't returned, so a failure has to be caught and reported here.
  context
    .requestsOf('createOrderDetailAndBilling')
    .then(() => context.realm.write((edit) => edit.delete(oc, id)))
    .catch((error: unknown) => reportFailure('deleteCurrentCart', error))
}

/**
 * The order-taking screen may have opened and closed several times before the database was there. Of each flag that
 * leaves only whether it was an odd number of times; together they tell whether the screen is open and needs a cart.
 */
export function catchUpOnCarts({ getState, dispatch }: AppStore): void {
  // Opened twice and closed once leaves create off and delete on; turning both asks for one cart.
  // Opened once and closed once leaves both on, and turning both asks for nothing. With delete
  // off, the create flag is right as it stands.
  if (!getState().cartReducer.initiateDeleteCart) return
  dispatch(ActionCreators.initiateDeleteCurrentCartFunc())
  dispatch(ActionCreators.initiateNewCartCreateFunc())
}

export const updateCurrentCartOrderType: Job = (context, asked) => {
  // An order type can be chosen with no cart open, and changeCart would throw then.
  if (!asked.cartReducer.currentCartId) return
  changeCart(context, asked, (cart) => {
    cart.order_type = selectOrderType(asked)
  })
}

/**
 * The id has two meanings: for kAddItem it is a dish of the menu, for the other actions a line of
 * the cart.
 */
export const updateItemCurrentCart: Job = (context, asked) => {
  const { updateCartItemAction: action, updateCartItemId: id, updateCartItemQuantity } = asked.cartReducer
  changeCart(context, asked, (cart, edit) => {
    if (action === AppConstants.kAddItem) {
      // Adds a new line without looking for an equal one to merge with.
      cart.cart_items.push(createCartItem(dishOf(edit, id), asked.realmReducer.menuItemsList))
      cart.order_type = selectOrderType(asked)
      return
    }
    const place = cart.cart_items.findIndex(({ cart_item_id }) => cart_item_id === id)
    const line = cart.cart_items[place]
    if (!line) return log(`updateItemCurrentCart: ${action} finds no line ${id} in cart ${cart._id}`)
    // Rounded before the test against zero, so a line whose quantity comes to 0 or less is taken
    // out.
    const quantity = roundUptoN(quantityAfter(action, line.quantity ?? 0, updateCartItemQuantity))
    // discountAfter still sees the old quantity on the line, because its result is worked out
    // before Object.assign changes anything.
    if (quantity > 0) Object.assign(line, { quantity, item_discount: discountAfter(line, quantity) })
    else cart.cart_items.splice(place, 1)
  })
}

function dishOf(edit: Editor, id: string): MenuItem {
  const dish = edit.objectForPrimaryKey(menu_items, id)
  if (!dish) throw new Error(`There is no dish ${id}`)
  return dish
}

function quantityAfter(action: string, quantity: number, typed: number | null): number {
  switch (action) {
    case AppConstants.kRemoveItem:
      return 0
    case AppConstants.kUpdateItemIncrementQuantity:
      return quantity + 1
    case AppConstants.kUpdateItemDecrementQuantity:
      return quantity - 1
    case AppConstants.kUpdateItemQuantity:
      // A typed 0, a negative number or null goes on to the error below and doesn't remove the
      // line.
      if (typed && typed > 0) return typed
  }
  throw new Error(`The cart can't do "${action}" with ${typed}`)
}

export const addVariantAddonItemCurrentCart: Job = (context, asked) => {
  const { addAddonVariantMenuItemId, addAddonVariantItemQuantity, addAddonVariantItemPrice } = asked.cartReducer
  const { menuItemsList } = asked.realmReducer
  // Without a cart the request is dropped quietly, where changeCart would throw.
  if (!openCartId(context, asked)) return
  const options = asked.cartReducer.addAddonVariantItemVariations ?? []
  const addOns = asked.cartReducer.addAddonVariantItemAddons ?? []
  changeCart(context, asked, (cart, edit) => {
    const dish = dishOf(edit, addAddonVariantMenuItemId)
    // A given price wins even if it is 0; only null or undefined falls back to the menu.
    const price = addAddonVariantItemPrice ?? dish.original_price ?? 0
    const added = createAddonVariantCartItem(dish, menuItemsList, price, addAddonVariantItemQuantity, options, addOns)
    const line = checkUpdateQuantityOrAddItem(cart.cart_items, added)
    if (line) {
      // Only the quantity of the equal line grows, as from 1 to 3 when two more are added; its
      // texts and prices stay.
      line.quantity = (line.quantity ?? 0) + (added.quantity ?? 0)
      return
    }
    cart.cart_items.push(added)
    cart.order_type = selectOrderType(asked)
  })
}

export const addInstructionsCurrentCart: Job = (context, asked) => {
  const { addInstructionCartItemId: ids, addInstructionNote: note } = asked.cartReducer
  changeCart(context, asked, (cart) => {
    for (const id of ids) {
      const line = cart.cart_items.find(({ cart_item_id }) => cart_item_id === id)
      // One unknown line fails the request, whereas removing a note passes over a line that is
      // gone.
      if (!line) throw new Error(`The cart has no line ${id}`)
      line.special_note = note
    }
  })
}

export const removeInstructionCartItem: Job = (context, asked) => {
  const { removeInstructionCartItemId: id } = asked.cartReducer
  changeCart(context, asked, (cart) => {
    const line = cart.cart_items.find(({ cart_item_id }) => cart_item_id === id)
    if (line) line.special_note = ''
  })
}

const getTableId = (orderType: number | null) => (orderType === OrderType.Takeaway ? AppConstants.kTakeaway : 'dl')

/**
 * Changes the cart that was open when staff asked for it, in one write, and shows it in the store. A dish that was
 * tapped while its cart was still being made goes into that cart.
 */
export function changeCart(context: JobContext, asked: RootState, change: (cart: Cart, edit: Editor) => void): void {
  // Found once and used for both steps, so the cart that is shown is the one that was written.
  const id = openCartId(context, asked)
  context.realm.write(
    (edit) => {
      const cart = edit.objectForPrimaryKey(oc, id)
      if (!cart) throw new Error(`There is no cart "${id}"`)
      change(cart, edit)
    },
    { canWait: true },
  )
  showCart(context, id)
}

/**
 * The cart of the request comes first, so a late job doesn't touch the next guest's. An empty id
 * falls through to the store.
 */
export const openCartId = ({ store }: JobContext, asked: RootState): string =>
  asked.cartReducer.currentCartId || store.getState().cartReducer.currentCartId

function showCart({ realm, store }: JobContext, id: string): void {
  // A change to a cart that is no longer current is stored but mustn't replace the one on the
  // screen.
  if (store.getState().cartReducer.currentCartId === id) {
    store.dispatch(ActionCreators.setCurrentCart(realm.objectForPrimaryKey(oc, id)))
  }
}
