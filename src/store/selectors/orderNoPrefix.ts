import { findRestaurantDeviceObjUsingUniqueId } from '../../common/orderLookups'
import type { RootState } from '../rootReducer'

/** From the device's own record as soon as that is there. */
export const selectDeviceCode = ({ user, realmReducer }: RootState): string =>
  findRestaurantDeviceObjUsingUniqueId(realmReducer.restaurantDevicesList, user.keyChainUniqueId)?.udc ||
  user.currentDeviceUdc

/** With what this device's order numbers begin; empty while the restaurant's code is unknown. */
export function selectOrderNoPrefix(state: RootState): string {
  const { ruid } = state.realmReducer.restaurantDetail ?? {}
  return ruid ? (ruid + selectDeviceCode(state)).toUpperCase() : ''
}
