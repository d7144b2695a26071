/*
 * Starts all the watching of printers and prints for one store and gives back a single function
 * that ends it. Most parts follow a few selected values of the store and act when these change:
 * counters and settings make the printer list, the addresses in that list set off the checks, and
 * flags raised elsewhere ask for a retry or a refresh. What runs on timers hands its own stop
 * back, so a change can replace it.
 */
import { useEffect } from 'react'
import { isBluetoothPrinter } from '../../common/printerAddress'
import { isMultipleCashierEnabled, isPrintV2Enabled } from '../../common/restaurantSettings'
import { RTNEventManager1 } from '../../platform/nativePrinting'
import { dockets, openBluetoothSettings } from '../../platform/printer'
import { after } from '../../platform/timers'
import { ActionTypes, follow, useAppStore, type AppStore, type RootState } from '../../store'
import { watchLostDockets } from '../lostDockets'
import { createActivePrinterList } from '../printerList'
import { startPrintEventPoll } from '../printEvents'
import { fetchDelayPrintEventsAPI, startDelayedPrintPoll } from './delayedPrints'
import { onPrinterConnected } from './printerEvents'
import { checkForPrinterStatus, checkForPrinterStatusRetry } from './reachability'

const askForBluetoothAfter = 5000

/** Watches printers, server prints and late slips while its component is mounted, without ever drawing it again. */
export function usePrinterWatch(): void {
  const store = useAppStore()
  useEffect(() => watchPrinters(store), [store])
}

export function watchPrinters(store: AppStore): () => void {
  const events = RTNEventManager1.addListener('onPrinterConnected', (event) => onPrinterConnected(store, event))
  // Whatever is started here must put its stop into this list, or it would outlive the component.
  const stops = [
    () => events.remove(),
    startPrintEventPoll(store),
    watchLostDockets(store),
    tellOfMoves(store),
    follow(store, printerSources, ([isOn]) => {
      if (isOn) createActivePrinterList(store)
    }),
    follow(store, addressesOf, (addresses) => checkForPrinterStatus(store, addresses)),
    follow(
      store,
      (state) => addressesOf(state).filter(isBluetoothPrinter),
      (addresses) => {
        // The delay is handed back too, so a change of the Bluetooth addresses within the 5 s can
        // call it off.
        if (addresses.length > 0) return after(askForBluetoothAfter, () => void openBluetoothSettings())
      },
    ),
    follow(
      store,
      ({ user }) => [user.printerConnecting && user.printerIPForRetry],
      ([address]) => {
        // The address is false or null unless a retry is going on. Ending a retry clears it, which
        // lets the same printer be asked about again.
        if (address) void checkForPrinterStatusRetry(store, address)
      },
    ),
    follow(
      store,
      (state) => [isOn(state) && state.realmReducer.restaurantDetail?.id],
      ([restaurantId]) => {
        // Tied to the id and not to the record, so a heartbeat doesn't start the poll anew.
        if (restaurantId) return startDelayedPrintPoll(store)
      },
    ),
    follow(
      store,
      ({ dashboard }) => [dashboard.refreshPrintDelayData],
      ([isAsked]) => {
        if (!isAsked) return
        // Lowered before the fetch, so that a request raised while it runs is seen as a new
        // change.
        store.dispatch({ type: ActionTypes.IS_REFRESH_PRINT_DELAY_DATA, payload: false })
        void fetchDelayPrintEventsAPI(store)
      },
    ),
  ]
  return () => stops.forEach((stop) => stop())
}

/** Dockets that wait for a counter follow it to the printer that staff give it, and end where it was moved last. */
function tellOfMoves(store: AppStore): () => void {
  // The last address seen for each counter. A counter met for the first time is only noted,
  // otherwise loading the list would report every counter as moved.
  const known = new Map<string | null, string | null>()
  let told = Promise.resolve()
  return follow(
    store,
    ({ realmReducer }) => [realmReducer.kitchenCounterList],
    ([counters]) => {
      for (const { kitchen_counter_id: id, printer_name: address } of counters) {
        if (id && address && known.has(id) && known.get(id) !== address) {
          // Each call waits for the one before it, so a slow first move can't arrive after a later
          // one.
          told = told.then(() => dockets.moveCounter(id, address))
        }
        // An empty address is noted as well but not told: from A to none to B, the host hears just
        // of B.
        known.set(id, address)
      }
    },
  )
}

const isOn = ({ realmReducer }: RootState) => isPrintV2Enabled(realmReducer.restaurantDetail)

const addressesOf = ({ user }: RootState) => Object.keys(user.printerList)

/** Only these fields: the restaurant's record is a new object at every heartbeat. */
function printerSources(state: RootState): unknown[] {
  // The first value has to stay isOn, because the follower reads it by its position.
  const { restaurantDetail: restaurant, kitchenCounterList, addOnsFlattenedList } = state.realmReducer
  return [
    isOn(state),
    restaurant?.printer,
    restaurant?.settings?.reports?.eod_printer,
    isMultipleCashierEnabled(restaurant),
    kitchenCounterList,
    addOnsFlattenedList,
    state.dashboard.currentBillingCounter,
    state.user.language,
  ]
}
