import { AppConstants } from '../../common/appConstants'
import { campaignAt, type Campaign } from '../../common/campaign'
import { apisRequestGet } from '../../net'
import { reportFailure } from '../../platform/reportFailure'
import { selectActiveIndex } from '../../shared/sideMenuEntries'
import { ActionCreators, ActionTypes, follow, type AppStore, type RootState } from '../../store'
import { checkShowCampaignAdvertismentBanner } from './bannerRule'

/** Fetches the campaigns at the start, when staff come back from a section, at the lock, and when asked to. */
export function watchCampaigns(store: AppStore): () => void {
  let underWay = Promise.resolve()
  let isWaiting = false
  return follow(store, occasions, ([restaurantId, activeIndex]) => {
    // Staff who work on without a network don't need to be told so for an advertisement's sake.
    if (!restaurantId || activeIndex !== 0 || !store.getState().user.netStatus || isWaiting) return
    // One request at a time: a slow server holds no more of the window's few connections, and replies keep their order.
    isWaiting = true
    underWay = underWay.then(() => {
      isWaiting = false
      return fetchCampaign(store, restaurantId).catch((error: unknown) => reportFailure('fetchCampaign', error))
    })
  })
}

const occasions = (state: RootState) =>
  [
    state.user.loggedInUser_Details.restaurant_id,
    selectActiveIndex(state),
    state.sideMenu.currentScreen === AppConstants.LOCK_SCREEN,
    state.user.refetchActiveCampaignList,
  ] as const

async function fetchCampaign({ dispatch }: AppStore, restaurantId: string | number): Promise<void> {
  const address = AppConstants.getAllCampaigns + restaurantId
  const { data: reply } = await apisRequestGet<{ data: { result: Campaign[] } }>(address, false)
  if (reply.statusCode !== 200) return
  const campaigns = reply.data!.result
  const banner = campaignAt(AppConstants.kHomeBanner, campaigns)
  dispatch(ActionCreators.setActiveCampaignsList(campaigns))
  if (!banner) return
  const isDue = await checkShowCampaignAdvertismentBanner(banner)
  dispatch({ type: ActionTypes.SET_ACTIVE_CAMPAIGN, payload: banner })
  dispatch({ type: ActionTypes.SET_SHOW_CAMPAIGN_ADVERTISEMENT_BANNER, payload: isDue })
}
