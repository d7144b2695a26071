import { AppConstants } from '../common/appConstants'
import { apisRequest } from '../net'
import { ActionCreators, type AppStore, type UserDetails } from '../store'

interface Details {
  data: { settings: UserDetails['restaurant_settings']; logo?: string }
}

/** Fetches the restaurant's settings and logo into the session, and tells whether it did. */
export async function refreshRestaurantDetails({ getState, dispatch }: AppStore): Promise<boolean> {
  const rest_id = getState().user.loggedInUser_Details.restaurant_id
  const fields = { name: 1, settings: 1, logo: 1 }
  const { data: reply } = await apisRequest<Details>(AppConstants.restaurentDetails, { rest_id, fields })
  // The session as it is now: its token may have been renewed meanwhile, or it may have ended.
  const { user } = getState()
  if (Number(reply.statusCode) !== 200 || !reply.data || !user.isLoggedIn) return false
  dispatch(
    ActionCreators.login(
      user.loggedInToken,
      user.loggedInRealmToken,
      user.loggedInHQ_ID,
      user.loggedInUser_ID,
      user.loggedInRole,
      user.loggedInPermissions,
      { ...user.loggedInUser_Details, restaurant_settings: reply.data.settings, logo: reply.data.logo },
      false,
    ),
  )
  return true
}
