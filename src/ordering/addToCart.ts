import { measureOf } from '../billing/measures'
import type { CartItem, MenuItem } from '../database/schema'
import { keyboard } from '../platform/keyboard'
import { openScreen, type AppStore } from '../store'
import { addDish, incrementLine } from '../store/commands'
import { selectCartLines, unweighed } from './cart/cartContents'
import type { OrderTaking } from './creation/OrderTaking'
import type { OptionSources } from './options/choices'
import { optionSources } from './options/optionSources'

/**
 * A tap on a dish: one more of it, or the option picker where there is something to choose or a price to type. Each
 * fish has a line of its own for its weight, which is typed next, and there is no second one before the first is
 * weighed.
 */
export function addToCart(store: AppStore, dish: MenuItem, taking?: Scales, repeated?: CartItem): void {
  const sources = optionSources(store.getState(), dish)
  if (sources || lacksPrice(dish)) {
    openScreen('VariantsScreen', { ...(sources ?? nothingToChoose), menuItem: dish, cartItem: repeated })
    return
  }
  const lines = selectCartLines(store.getState()).filter(({ item_id }) => item_id === dish.id)
  if (measureOf(dish)) {
    const waiting = lines.find(({ quantity }) => quantity === unweighed)
    if (waiting) taking?.weigh(waiting)
    else addDish(store.dispatch, { dish })
  } else if (lines.length) incrementLine(store.dispatch, { line: lines[0] })
  else addDish(store.dispatch, { dish })
}

/** Asks again for a weight that was passed over. */
type Scales = Pick<OrderTaking, 'weigh'>

/** A dish whose price is typed at the sale, and that has none to fall back on: a plain tap would give it away. */
export const lacksPrice = (dish: MenuItem): boolean => Boolean(dish.open_price) && !dish.original_price

/** The same again: one more on the line, another fish to weigh, or the option picker with what the line holds. */
export function repeatLine(store: AppStore, line: CartItem, taking: Scales): void {
  const dish = store.getState().realmReducer.menuItemsList.find(({ id }) => id === line.item_id)
  if (dish && (measureOf(dish) || optionSources(store.getState(), dish))) {
    // What is typed next is for the new one.
    keyboard.dismiss()
    addToCart(store, dish, taking, line)
  } else incrementLine(store.dispatch, { line })
}

const nothingToChoose: OptionSources = { variationsList: [], addonsList: [] }
