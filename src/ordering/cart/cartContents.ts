import { createSelector, lruMemoize } from '@reduxjs/toolkit'
import { billAmounts, sum } from '../../billing/amounts'
import { linePrice, portionOf } from '../../billing/dishes'
import { measureOf, piecesOf } from '../../billing/measures'
import { roundUptoN } from '../../common/money'
import type { CartItem } from '../../database/schema'
import type { RootState } from '../../store'
import { selectOrderType, selectPlatform } from '../../store/selectors/prices'
import type { Taking } from '../creation/OrderTaking'

const noLines: readonly CartItem[] = []

export const selectCartLines = ({ cartReducer }: RootState): readonly CartItem[] =>
  cartReducer.currentCart?.cart_items ?? noLines

/** The quantity of a new line by weight. */
export const unweighed = 1

/** The lines whose weight staff have still to type; `weighed` are those that are done. */
export const linesToWeigh = (lines: readonly CartItem[], weighed: Taking['weighed']): CartItem[] =>
  lines.filter((line) => measureOf(line) && !weighed.includes(line.cart_item_id))

/** Several portions, as chosen with a dish's options, are a weight that nobody has to type. */
export const holdsPortions = (line: CartItem): boolean =>
  Number(line.quantity) > portionOf({ ...line, base_qty: Number(line.base_qty) })

/** What each line costs, in cents that come to the sub-total. */
export const selectCartAmounts = createSelector(
  [selectCartLines, selectOrderType, selectPlatform],
  (lines, order_type, platform) => {
    const costs = lines.map((line) => linePrice(line, { order_type, platform }) * (line.quantity ?? 0))
    return billAmounts(costs, sum(costs, Number))
  },
  { argsMemoize: lruMemoize, memoize: lruMemoize },
)

/** How much the cart holds of each dish, whatever its options and notes. */
export const selectCartQuantities = createSelector(
  [selectCartLines],
  (lines) => {
    const quantities = new Map<string | null, number>()
    for (const { item_id, quantity } of lines) {
      quantities.set(item_id, roundUptoN((quantities.get(item_id) ?? 0) + (quantity ?? 0)))
    }
    return quantities
  },
  { argsMemoize: lruMemoize, memoize: lruMemoize },
)

export const selectCartCount = (state: RootState): number =>
  roundUptoN(selectCartLines(state).reduce((sum, line) => sum + piecesOf(line, line.quantity ?? 0), 0))
