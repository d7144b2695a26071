/*
 * Reads from the store what staff have typed in and, in one change of the cart, settles first the
 * dish and then the line. The dish is either fetched by its id or written as a new record of
 * menu_items, through the same editor that the cart change hands over. A line with the same dish
 * and price takes the quantity; otherwise a new line goes to the end and the cart's order type is
 * set anew.
 */
import { openItemStatus } from '../../billing/dishes'
import { nowInIso } from '../../common/clock'
import { roundUptoN } from '../../common/money'
import { newUuid } from '../../common/randomText'
import type { RootState } from '../../store'
import { selectOrderType } from '../../store/selectors/prices'
import type { Editor } from '../engine/editor'
import { menu_items, type MenuItem } from '../schema'
import { createCartItem, isSamePrice } from './cartLines'
import { changeCart } from './carts'
import type { Job, JobContext } from './context'

/** Puts a dish into the cart that is on no menu: typed in at the counter now, or on an earlier day. */
export const addOrCreateOpenItem: Job = (context, asked) => {
  // The flag tells what idOrName holds: the id of a stored dish when it is set, otherwise the name
  // for a new one.
  const {
    addOrCreateBool: isKnown,
    addOrCreateOpenItemIdOrName: idOrName,
    addOrCreateOpenItemPrice: price,
    addOrCreateOpenItemQuantity: quantity,
  } = asked.cartReducer
  changeCart(context, asked, (cart, edit) => {
    const dish = isKnown ? knownOpenItem(edit, idOrName, asked) : edit.create(menu_items, openItem(context, asked))
    // The price is part of the match, so the same dish at another price gets a line of its own.
    const line = cart.cart_items.find((each) => each.item_id === dish.id && isSamePrice(each.price, price))
    if (line) {
      // Number() keeps a quantity that arrives as text from being joined on: 1.5 and "2" make 3.5,
      // not "1.52".
      line.quantity = roundUptoN((line.quantity ?? 0) + Number(quantity))
      return
    }
    cart.cart_items.push(createCartItem(dish, asked.realmReducer.menuItemsList, price, quantity))
    cart.order_type = selectOrderType(asked)
  })
}

function knownOpenItem(edit: Editor, id: string, { cartReducer }: RootState): MenuItem {
  const dish = edit.objectForPrimaryKey(menu_items, id)
  if (!dish) throw new Error(`There is no open item ${id}`)
  // Its counters are remembered for the next time.
  const counters = cartReducer.addOrCreateOpenItemKitchenCounterIDs
  // Missing counters compare as an empty text, so the dish is written to only when its counters
  // really differ.
  if (counters !== (dish.kitchen_counter_id ?? '')) dish.kitchen_counter_id = counters
  return dish
}

const allOrderTypes = 7

function openItem({ profile }: JobContext, { cartReducer, realmReducer, user }: RootState) {
  const { open_items, curr_sym } = realmReducer.restaurantDetail ?? {}
  const price = Number(cartReducer.addOrCreateOpenItemPrice)
  // Read once, so that created_at and updated_at of a new dish are equal.
  const created = nowInIso()
  return {
    id: newUuid(),
    item_name: cartReducer.addOrCreateOpenItemIdOrName,
    price,
    original_price: price,
    kitchen_counter_id: cartReducer.addOrCreateOpenItemKitchenCounterIDs,
    category_id: open_items?.def_cat,
    subcategory_id: open_items?.def_subcat,
    restaurant_id: profile.restaurant_id,
    hq_id: String(user.loggedInHQ_ID),
    currency: curr_sym,
    status: openItemStatus,
    order_type: allOrderTypes,
    visible: allOrderTypes,
    availability: 1,
    availability_days: '[[],[],[],[],[],[],[]]',
    base_qty: 1,
    preparation_minutes: 10,
    priority: 999,
    unit: 'number',
    combo_discount_type: 'fixed',
    created_at: created,
    updated_at: created,
    ...unused,
  }
}

const unused = {
  di_dp: 0,
  dl_dp: 0,
  ta_dp: 0,
  combo_discount: 0,
  open_price: 0,
  no_of_reviews: 0,
  total_rating: 0,
  is_combo_item: 0,
  cmm_id: '',
  description: '',
  filters: '',
  image: '',
  item_code: '',
  parent_id: '',
}
