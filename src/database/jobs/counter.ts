/*
 * Sets up one device in memory of the test: seeds a restaurant and its cash drawer, passes table
 * changes on to the store, and starts the jobs that answer what the store is asked. A press goes
 * through the store to a job, the job writes to the realm, and the listeners bring the new records
 * back into the state that a test reads. The seeding comes before the listeners and the jobs.
 */
import { ActionCreators as action, ActionTypes, configureStore, type AppAction, type RootState } from '../../store'
import { Realm } from '../realm'
import {
  cash_mgt, cash_mgt_entry, discount, menu_items, mog_flat, order_billing, order_detail, rd, SyncedSchemas,
  type InputOf,
} from '../schema'
import type { JobContext } from './context'
import { runCommands } from './index'

/** A counter of a small restaurant for tests and benchmarks: its database, its store and the jobs between them. */
export function openCounter({ restaurant = {}, netStatus = false }: CounterOptions = {}) {
  const store = configureStore()
  const realm = new Realm('counter', SyncedSchemas)
  realm.write((edit) => {
    // The id has to match the restaurant_id of the drawer and of the profile below. Fields from
    // the caller are spread last, so they replace the defaults.
    edit.create(rd, {
      id: '12', name: 'Warung', ruid: 'klx', country_code: 'MY', language: 'en-US', curr_sym: 'RM', curr_code: 'MYR',
      round_off_close: 7, open_items: { def_cat: 'open', def_subcat: 'open' }, ...restaurant,
    })
    edit.create(cash_mgt, { cash_in_drawer: 200, device_id: '', restaurant_id: '12' })
  })
  mirror(realm, store.dispatch)
  store.dispatch(action.checkInternet(netStatus))
  store.dispatch(action.setCurrentDeviceInfo('12', '', '', '', '', '', 'till', '3'))
  store.dispatch({ type: ActionTypes.SET_SELECT_ORDER_TYPE_OBJ, payload: { order_type: 0, platform: 'corvana' } })
  const drawerKicks: true[] = []
  const context: JobContext = {
    store, realm, profile: { restaurant_id: '12', user_id: '9' }, openDrawer: (kick) => void drawerKicks.push(kick),
  }
  const stop = runCommands(context)

  return {
    store,
    realm,
    context,
    stop,
    drawerKicks,
    get state(): RootState {
      return store.getState()
    },
    /** What one handler of a screen dispatches, and the time until its jobs are through. */
    async press(...actions: AppAction[]): Promise<void> {
      // The actions go out within one turn, with a single wait after the last.
      for (const each of actions) store.dispatch(each)
      await settled()
    },
    addDish: (input: InputOf<typeof menu_items>) =>
      realm.write((edit) => edit.create(menu_items, { status: 1, base_qty: 1, ...input })._id),
  }
}

interface CounterOptions {
  restaurant?: InputOf<typeof rd>
  netStatus?: boolean
}

/**
 * A timer fires after the promise callbacks that are already queued, so short job chains are
 * through by then. A job that waits longer than 5 ms is not.
 */
export const settled = () => new Promise((resolve) => setTimeout(resolve, 5))

function mirror(realm: Realm, dispatch: (each: AppAction) => void): void {
  realm.objects(rd).addListener(([restaurant]) => dispatch(action.setRestaurantDetail(restaurant)))
  // The spread hands the store a new array at each change instead of the realm's own list.
  realm.objects(menu_items).addListener((records) => dispatch(action.setMenuItemsList([...records])))
  realm.objects(mog_flat).addListener((records) => dispatch(action.setMenuOptionGroupsList([...records])))
  realm.objects(discount).addListener((records) => dispatch(action.setDiscountList([...records])))
  realm.objects(order_detail).addListener((records) => dispatch(action.setOrderList([...records])))
  realm.objects(order_billing).addListener((records) => dispatch(action.setOrderBillingList([...records])))
  realm.objects(cash_mgt).addListener((records) => dispatch(action.setCashMgtList([...records])))
  realm.objects(cash_mgt_entry).addListener((records) => dispatch(action.setCashMgtEntryList([...records])))
}
