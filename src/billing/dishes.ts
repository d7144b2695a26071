/** What a dish costs and consists of: by order type, by weight, with options, as a combo. */
import { parseValueUptoNDigit } from '../common/money'
import { OrderType } from '../common/orderStatus'
import type { ChosenAddOn, MenuItem } from '../database/schema'
import type { CartLine, Maybe } from './inputs'
import { getPriceKeyByOrderType } from './items'
import { measureOf } from './measures'
import { Platform } from './platforms'

/** An option as the picker hands it over and as a cart line keeps it. */
export interface ChosenOption {
  readonly group_id: string
  readonly group_name: string
  readonly option_id: string
  readonly option_name: string
  readonly price: number
}

/** How an order reaches its guests; no platform is the restaurant's own channel. */
export interface Channel {
  readonly platform?: Maybe<string>
  readonly order_type: Maybe<number>
}

/** The `status` of a dish that is on no menu, but was typed in at the counter. */
export const openItemStatus = 7

/** What the menu asks for one portion of a dish, before options. Delivery platforms have one price. */
export function menuPrice(dish: MenuItem, { platform, order_type }: Channel): number {
  const price = dish.original_price ?? 0
  if (platform && platform !== Platform.CORVANA) return price
  if (order_type === OrderType.DineIn) return lessPercent(price, dish.di_dp)
  return order_type === OrderType.Takeaway ? lessPercent(price, dish.ta_dp) : price
}

/** What the bill asks for one unit of a cart's line: a piece, a gram or a millilitre. */
export const linePrice = (line: CartLine, { platform, order_type }: Channel): number =>
  line[getPriceKeyByOrderType(order_type, platform || Platform.CORVANA)] ?? 0

/** What options and add-ons put on one portion. */
export function extrasPrice(options: readonly ChosenOption[], addOns: readonly ChosenAddOn[]): number {
  const ofOptions = options.reduce((sum, { price }) => sum + price, 0)
  return addOns.reduce((sum, { price, qty }) => sum + (price ?? 0) * (qty || 1), ofOptions)
}

export const lessPercent = (price: number, percent: Maybe<number>): number => price * (1 - (percent ?? 0) / 100)

/**
 * What one unit costs, as carts and orders store it. A gram of what is priced by weight costs fractions of a cent:
 * rounded, 250 g at 0.125 would cost 32.50.
 */
export const unitPrice = (amount: number, baseQuantity: number | null): number =>
  (baseQuantity ?? 0) > 1 ? amount : parseValueUptoNDigit(amount)

/** How many units of a cart or an order make one portion as the menu prices it: 100 grams of fish, or a piece. */
export const portionOf = (dish: Pick<MenuItem, 'unit' | 'base_qty'>): number => (measureOf(dish) && dish.base_qty) || 1

export const optionsOf = ({ new_variation }: { readonly new_variation: string | null }): ChosenOption[] =>
  JSON.parse(new_variation || '[]')

/** The parts of a combo with the dishes that they stand for; a part whose dish has left the menu is left out. */
export function dishesOfCombo(combo: MenuItem, menu: readonly MenuItem[]) {
  if (!combo.is_combo_item) return []
  return combo.combo_items.flatMap((part) => {
    const dish = menu.find(({ id }) => id === part.mapped_item_id)
    return dish ? [{ part, dish }] : []
  })
}
