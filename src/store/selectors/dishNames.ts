import { getBitWiseBoolean } from '../../common/restaurantSettings'
import { bitMappings } from '../../common/restaurantTables'
import type { RootState } from '../rootReducer'

interface Named {
  readonly item_name: string | null
  readonly item_code: string | null
}

/** What screens call a dish of the menu, a cart or an order: "(N01) Nasi Lemak" where staff work with codes. */
export const shownName = ({ item_name, item_code }: Named, showsCode: boolean): string =>
  showsCode && item_code ? `(${item_code}) ${item_name}` : (item_name ?? '')

export const selectShowsItemCode = ({ realmReducer }: RootState): boolean =>
  getBitWiseBoolean(realmReducer.restaurantDetail?.settings?.menu?.item_code, bitMappings.item_code.pos)

export const selectDishName = (state: RootState, dish: Named): string => shownName(dish, selectShowsItemCode(state))
