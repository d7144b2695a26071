import { AppConstants } from '../../common/appConstants'
import { apisRequestGet } from '../../net'
import { every } from '../../platform/timers'
import { ActionTypes, type AppStore, type DelayPrintCounter, type DelayPrintOrder } from '../../store'
import { knownEvents, type SentEvents } from '../printEvents'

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
  const reply = await apisRequestGet<{ data: (SentOrder | null)[] | null }>(address, false)
  const payload = (reply.data.data ?? []).flatMap((order) => (order?.order_id ? withoutGaps(order) : []))
  const isNew = JSON.stringify(payload) !== JSON.stringify(getState().dashboard.delayPrintEventsArr)
  if (reply.status === 200 && isNew) dispatch({ type: ActionTypes.SET_DELAY_PRINT_EVENTS_RESPONSE, payload })
}

/** Orders, rounds and counters may come empty, as `{}` or null. */
interface SentOrder extends Omit<DelayPrintOrder, 'itrData'> {
  itrData?: readonly ({ itr: number; itr_events?: readonly (SentCounter | null)[] | null } | null)[] | null
}
interface SentCounter extends Omit<DelayPrintCounter, 'printer_events'> {
  printer_events?: SentEvents
}

/** Leaves out the rounds and counters that have nothing to print. */
function withoutGaps(order: SentOrder): DelayPrintOrder {
  const itrData = (order.itrData ?? []).flatMap((round) => {
    const itr_events = (round?.itr_events ?? []).flatMap((counter) => {
      const printer_events = knownEvents(counter?.printer_events)
      return counter && printer_events.length > 0 ? { ...counter, printer_events } : []
    })
    return round && itr_events.length > 0 ? { itr: round.itr, itr_events } : []
  })
  return { ...order, itrData }
}
