import { updateIdleTimeLocalStorage } from '../access/storedLockSettings'
import { AppConstants } from '../common/appConstants'
import { isMultipleCashierEnabled } from '../common/restaurantSettings'
import type { BillingCounter } from '../database/schema'
import { customerDisplay } from '../platform/customerDisplay'
import { getOrCreateDeviceIdentifier } from '../platform/deviceIdentifier'
import { reportFailure } from '../platform/reportFailure'
import { ActionTypes, follow, type AppStore, type RootState } from '../store'
import { selectGlobalSettings } from '../store/selectors/restaurant'
import { lockEnabled } from '../store/sessionSettings'

const { RUNNING_TAB, UNPAID_RUNNING_TAB, PAID_RUNNING_TAB } = AppConstants

/**
 * Keeps what this device works with in line with the restaurant's settings. Each rule follows single values, because
 * the restaurant's record is a new one at every heartbeat of every device.
 */
export function keepInLine(store: AppStore, deviceUserId: string): () => void {
  const { dispatch } = store
  const stops = [
    follow(
      store,
      (state) => [selectGlobalSettings(state)?.separate_unpaid_paid_tab],
      ([isSeparate]) => {
        const payload = tabAfterLayout(store.getState().dashboard.orderTab, isSeparate)
        if (payload) dispatch({ type: ActionTypes.SET_ORDER_TAB, payload })
      },
    ),
    follow(
      store,
      (state) => [billingCounterOf(state)],
      ([payload]) => {
        dispatch({ type: ActionTypes.SET_CURRENT_BILLING_COUNTER, payload })
      },
    ),
    follow(
      store,
      (state) => [selectGlobalSettings(state)?.lock_screen, ownAccount(state, deviceUserId)],
      () => {
        setStaffDetails(store, deviceUserId).catch(failed('lock'))
      },
    ),
    follow(
      store,
      (state) => [selectGlobalSettings(state)?.lock_screen_idle],
      () => {
        customerDisplay.clear()
        updateIdleTimeLocalStorage(store.getState().realmReducer.restaurantDetail).catch(failed('idle time'))
      },
    ),
  ]
  // A new device has no identifier yet, and would find its billing counter only at its second start.
  void getOrCreateDeviceIdentifier().then((payload) => dispatch({ type: ActionTypes.SET_DEVICE_IDENTIFIER, payload }))
  return () => stops.forEach((stop) => stop())
}

/** The tab to go to when the open one is gone with the restaurant's layout of tabs. */
function tabAfterLayout(orderTab: string, isSeparate: number | null | undefined): string | null {
  if (isSeparate === 1) return orderTab === RUNNING_TAB ? UNPAID_RUNNING_TAB : null
  return orderTab === UNPAID_RUNNING_TAB || orderTab === PAID_RUNNING_TAB ? RUNNING_TAB : null
}

/** Where there are several cashiers: the first counter in use that names this device. */
function billingCounterOf({ realmReducer, dashboard: { deviceIdentifier } }: RootState): BillingCounter | null {
  const restaurant = realmReducer.restaurantDetail
  if (!deviceIdentifier || !isMultipleCashierEnabled(restaurant)) return null
  const isOurs = ({ status, device_ids }: BillingCounter) => status === 1 && device_ids.includes(deviceIdentifier)
  return restaurant?.receipt_printers.find(isOurs) ?? null
}

/** Where staff have PINs, the lock screen says who is on duty; elsewhere it is whoever logged the device in. */
async function setStaffDetails({ getState, dispatch }: AppStore, deviceUserId: string): Promise<void> {
  const asked = selectGlobalSettings(getState())?.lock_screen
  const isEnabled = await lockEnabled(getState().realmReducer.restaurantDetail)
  // The stored setting comes late, perhaps after the record's.
  if (asked !== selectGlobalSettings(getState())?.lock_screen) return
  dispatch({ type: ActionTypes.LOCK_SCREEN_ENABLED, payload: isEnabled })
  const own = ownAccount(getState(), deviceUserId)
  if (!isEnabled && own) dispatch({ type: ActionTypes.SET_STAFF_DETAILS, payload: own })
}

const ownAccount = ({ realmReducer }: RootState, userId: string) =>
  realmReducer.restaurantUserList.find(({ user_id }) => user_id === userId)

const failed = (what: string) => (error: unknown) => reportFailure(`HomeScreen: ${what}`, error)
