import { AppConstants } from '../../common/appConstants'
import { apisRequestGet } from '../../net'
import { every } from '../../platform/timers'
import { ActionTypes, type AppStore, type DelayPrintOrder } from '../../store'

const pollEvery = 30_000

/** Returns what ends it. */
export function startDelayedPrintPoll(store: AppStore): () => void {
  void fetchDelayPrintEventsAPI(store)
  return every(pollEvery, () => void fetchDelayPrintEventsAPI(store))
}

/** Asks for the slips that the server sent and nobody printed in time. Without an answer the last list stays. */
export async function fetchDelayPrintEventsAPI({ getState, dispatch }: AppStore): Promise<void> {
  const { user, realmReducer } = getState()
  const restaurantId = realmReducer.restaurantDetail?.id
  if (!user.netStatus || !restaurantId) return
  const address = AppConstants.getDelayPrintPendingEvents + encodeURIComponent(restaurantId)
  const reply = await apisRequestGet<{ data: DelayPrintOrder[] }>(address, false)
  const payload = reply.data.data ?? []
  const isNew = JSON.stringify(payload) !== JSON.stringify(getState().dashboard.delayPrintEventsArr)
  if (reply.status === 200 && isNew) dispatch({ type: ActionTypes.SET_DELAY_PRINT_EVENTS_RESPONSE, payload })
}
