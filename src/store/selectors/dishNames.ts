import { getBitWiseBoolean } from '../../common/restaurantSettings'
import { bitMappings } from '../../common/restaurantTables'
import type { RootState } from '../rootReducer'

interface Named {
  readonly item_name: string | null
  readonly item_code: string | null
}

/** A dish as the screens name it: "(N12) Nasi Lemak" where the restaurant works with codes. */
export function selectDishName({ realmReducer }: RootState, { item_name, item_code }: Named): string {
  const places = realmReducer.restaurantDetail?.settings?.menu?.item_code
  const showsCodes = getBitWiseBoolean(places, bitMappings.item_code.pos)
  return `${showsCodes && item_code ? `(${item_code}) ` : ''}${item_name ?? ''}`
}
