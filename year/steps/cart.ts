/*
 * Fills the cart of a till with dishes drawn from what is on offer at this minute. Each dish goes
 * in by way of `putIn`, which first makes the choices it needs. The cart stays open, since placing
 * the order is left to the caller.
 */
import type { Chance } from '../../backend/sample/random'
import { nowInSeconds } from '../../src/common/clock'
import type { MenuItem } from '../../src/database/schema'
import { addToCart } from '../../src/ordering/addToCart'
import { selectOffer } from '../../src/ordering/menu/offer'
import { chosenOf, firstChoices, isShort, stepAddOn, toggleOption } from '../../src/ordering/options/choices'
import { optionSources } from '../../src/ordering/options/optionSources'
import * as command from '../../src/store/commands'
import type { Till } from '../page/app'

/** Some dishes of the menu, with what is to be chosen for them, and now and then several of one. */
export async function fillCart(till: Till, lines: number, chance: Chance): Promise<void> {
  await till.ask(command.openCart)
  const dishes = selectOffer(till.state, Math.floor(nowInSeconds() / 60)).dishes.map(({ item }) => item)
  // Nothing here enters a price, so dishes with an open one are left out.
  const sold = dishes.filter(({ open_price }) => !open_price)
  for (let line = 0; line < lines; line++) {
    await till.ask(() => putIn(till, chance.pick(sold), chance))
    // Read from the state after the dish went in, so that the unit is added to the line as it
    // stands now.
    const last = till.state.cartReducer.currentCart?.cart_items.at(-1)
    if (last && chance.happens(0.2)) await till.ask(command.incrementLine, { line: last })
  }
}

function putIn({ store }: Till, dish: MenuItem, chance: Chance): void {
  const sources = optionSources(store.getState(), dish)
  if (!sources) return addToCart(store, dish)
  let choices = firstChoices(sources)
  for (const group of sources.variationsList) {
    while (isShort(choices, group)) {
      // Only options not yet chosen are drawn. Toggling a chosen one could take it off again, and
      // the group might stay short for ever.
      const left = group.options.filter((option) => !chosenOf(choices, group).includes(option))
      choices = toggleOption(choices, group, chance.pick(left))
    }
  }
  if (sources.addonsList.length && chance.happens(0.3)) choices = stepAddOn(choices, chance.pick(sources.addonsList), 1)
  const { selectedQuantity: quantity, selectedVariations: options, selectedAddons: addOns } = choices
  command.addDishWithOptions(store.dispatch, { dish, quantity, options, addOns })
}
