import { AppConstants } from '../../common/appConstants'
import type { Restaurant } from '../../database/schema'
import type { OrderTypeEntry } from '../../store'
import type { PopupFlag } from '../../store/popup'

const imports = [
  { name: AppConstants.kfoodPanda, setting: 'fp_integration', flag: 'foodPandaSyncVisible' },
  { name: AppConstants.kgrabFood, setting: 'gf_integration', flag: 'grabSyncVisible' },
] as const

/** The popup that fetches this platform's orders, where both the restaurant and the platform have that switched on. */
export function importPopupOf({ name }: OrderTypeEntry, restaurant: Restaurant | null): PopupFlag | undefined {
  const known = imports.find((each) => each.name === name)
  const platform = restaurant?.offline_platforms.find((each) => each.name === name)
  return known && restaurant?.settings?.global?.[known.setting] === 1 && platform?.sync === 1 ? known.flag : undefined
}
