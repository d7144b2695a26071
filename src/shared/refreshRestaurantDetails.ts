import { AppConstants } from '../common/appConstants'
import { apisRequest } from '../net'
import type { AppStore, UserDetails } from '../store'
import { changeSession } from './changeSession'

type Details = { settings: UserDetails['restaurant_settings']; logo: string }

/** Brings the session's settings and logo up to date, and tells whether it did. A failure has had its toast. */
export async function refreshRestaurantDetails(store: AppStore): Promise<boolean> {
  const { data: reply } = await apisRequest<{ data: Details }>(AppConstants.restaurentDetails, {
    rest_id: store.getState().user.loggedInUser_Details.restaurant_id ?? '',
    fields: { name: 1, settings: 1, logo: 1 },
  })
  // Read only now: the token may have been renewed meanwhile, or the session ended.
  const { isLoggedIn, loggedInUser_Details } = store.getState().user
  // A session without settings would start the device in the other mode.
  if (Number(reply.statusCode) !== 200 || !reply.data?.settings || !isLoggedIn) return false
  const { settings: restaurant_settings, logo } = reply.data
  changeSession(store, { loggedInUser_Details: { ...loggedInUser_Details, restaurant_settings, logo } })
  return true
}
