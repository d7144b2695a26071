import { string } from '../../i18n'
import { after, wait } from '../../platform/timers'
import { showToast } from '../../platform/toast'
import { startPrinting } from '../../print'
import { fetchDelayPrintEventsAPI } from '../../print/watch/delayedPrints'
import { ActionTypes, type AppStore, type DelayPrintOrder, type PrintEvent, type RootState } from '../../store'

/** How long a counter shows its success before the list is fetched without it. */
const successStays = 5000
/** The next counter moves up under the finger, and a double tap must not strike that one off too. */
const doubleTap = 400
/** A slow server doesn't hold the paper up for longer. */
const freshListWait = 1500

/** Prints those of a counter's slips that are still due: another device may have dealt with them meanwhile. */
export async function onClickPrintManuallyAction(store: AppStore, events: readonly PrintEvent[]): Promise<void> {
  await Promise.race([fetchDelayPrintEventsAPI(store), wait(freshListWait)])
  const pressed = new Set(events.map(idOf))
  const listed = store.getState().dashboard.delayPrintEventsArr.flatMap(eventsOf)
  const due = outstanding(listed).filter((event) => pressed.has(idOf(event)))
  const result = await startPrinting(store, { kind: 'delayEventPrintManually', events: due })
  if (result === 'printed') after(successStays, () => onReloadDataAfterPrintSuccessAction(store))
}

export async function onClickPrintNotNeededAction(store: AppStore, events: readonly PrintEvent[]): Promise<void> {
  if (!store.getState().user.netStatus) return showToast(string('checkInternetMsg'))
  const struck = events.map((event) => ({ ...event, event_data: { ...event.event_data, print_not_needed: 1 } }))
  const result = await startPrinting(store, { kind: 'delayEventPrintManually', events: struck })
  if (result === 'failed') showToast(string('somethingWentWrong'))
  after(doubleTap, () => onReloadDataAfterPrintSuccessAction(store))
}

/** Some of these slips were due, and all of those have been printed by hand. */
export function arePrinted({ dashboard }: RootState, events: readonly PrintEvent[]): boolean {
  const due = outstanding(events)
  return due.length > 0 && due.every((event) => dashboard.successManualPrintingIds.includes(idOf(event)))
}

export const checkOrderPrintedCompletely = (state: RootState, order: DelayPrintOrder): boolean =>
  arePrinted(state, eventsOf(order))

const eventsOf = ({ itrData }: DelayPrintOrder): PrintEvent[] =>
  itrData.flatMap(({ itr_events }) => itr_events.flatMap(({ printer_events }) => printer_events))

const outstanding = (events: readonly PrintEvent[]) => events.filter(({ event_data }) => !event_data.is_printed)

const idOf = ({ event_data }: PrintEvent) => event_data.printing_id

const onReloadDataAfterPrintSuccessAction = ({ dispatch }: AppStore) =>
  dispatch({ type: ActionTypes.IS_REFRESH_PRINT_DELAY_DATA, payload: true })
