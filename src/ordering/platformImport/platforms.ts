import { AppConstants } from '../../common/appConstants'
import type { Restaurant } from '../../database/schema'
import type { OrderTypeEntry, RootState } from '../../store'
import type { PopupFlag } from '../../store/popup'

/** The delivery platforms whose orders the server can fetch. */
export const foodpanda = {
  name: AppConstants.kfoodPanda,
  wordmark: 'Foodpanda',
  color: '#D80E62',
  setting: 'fp_integration',
  flag: 'foodPandaSyncVisible',
  address: 'foodPandaUrl',
  idsField: 'fp_order_ids',
  defaultPrefix: 'FP',
  heading: 'newFoodPandaOrder',
  caption: 'fpOrderId',
  isWholeCode: (code: string) => code.length === 4 || code.length === 9,
} as const

export const grab = {
  name: AppConstants.kgrabFood,
  wordmark: 'GrabFood',
  color: '#00AE41',
  setting: 'gf_integration',
  flag: 'grabSyncVisible',
  address: 'grabUrl',
  idsField: 'op_order_ids',
  defaultPrefix: 'GF',
  heading: 'newGrabOrder',
  caption: 'gfOrderId',
  isWholeCode: (code: string) => code.length >= 3,
} as const

export type Platform = typeof foodpanda | typeof grab

const platforms = [foodpanda, grab]

/** The platform whose import is open. */
export const selectImportPlatform = ({ popup }: RootState): Platform | undefined =>
  platforms.find(({ flag }) => popup[flag])

export const isImporting = (state: RootState): boolean => selectImportPlatform(state) !== undefined

/** The popup that fetches this platform's orders, where both the restaurant and the platform have that switched on. */
export function importPopupOf({ name }: OrderTypeEntry, restaurant: Restaurant | null): PopupFlag | undefined {
  const platform = platforms.find((each) => each.name === name)
  const isOn = platform && restaurant?.settings?.global?.[platform.setting] === 1
  return isOn && recordOf(platform, restaurant)?.sync === 1 ? platform.flag : undefined
}

/** What the restaurant's order ids on the platform begin with. */
export const prefixOf = (platform: Platform, restaurant: Restaurant | null): string =>
  recordOf(platform, restaurant)?.rest_id || platform.defaultPrefix

export const longestCode = (prefix: string): number => (prefix === grab.defaultPrefix ? 4 : 9)

const recordOf = ({ name }: Platform, restaurant: Restaurant | null) =>
  restaurant?.offline_platforms.find((each) => each.name === name)
