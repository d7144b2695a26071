import { measureOf } from '../billing/measures'
import type { CartItem, MenuItem } from '../database/schema'
import { openScreen, type AppStore } from '../store'
import { addDish, incrementLine } from '../store/commands'
import { selectCartLines } from './cart/cartContents'
import { optionSources } from './options/optionSources'

/**
 * A tap on a dish: one more of it, or the option picker where there is something to choose. Each fish has a line of its
 * own for its weight, and there is no second one before the first is weighed.
 */
export function addToCart(store: AppStore, dish: MenuItem): void {
  if (offerChoices(store, dish)) return
  const lines = selectCartLines(store.getState()).filter(({ item_id }) => item_id === dish.id)
  const line = measureOf(dish) ? lines.find(({ quantity }) => quantity === unweighed) : lines[0]
  if (!line) addDish(store.dispatch, { dish })
  else if (!measureOf(dish)) incrementLine(store.dispatch, { line })
}

/** The quantity of a new line. */
const unweighed = 1

/** A dish whose price is typed at the sale, and that has none to fall back on: a plain tap would give it away. */
export const lacksPrice = (store: AppStore, dish: MenuItem): boolean =>
  Boolean(dish.open_price) && !dish.original_price && !optionSources(store.getState(), dish)

/** The same again: one more on the line, or the option picker with the line's choices. */
export function repeatLine(store: AppStore, line: CartItem): void {
  const dish = store.getState().realmReducer.menuItemsList.find(({ id }) => id === line.item_id)
  if (!dish || !offerChoices(store, dish, line)) incrementLine(store.dispatch, { line })
}

/** False when the dish has none. However often this is asked for, one picker opens. */
function offerChoices(store: AppStore, menuItem: MenuItem, cartItem?: CartItem): boolean {
  const sources = optionSources(store.getState(), menuItem)
  if (sources) openScreen('VariantsScreen', { ...sources, menuItem, cartItem })
  return sources !== null
}
