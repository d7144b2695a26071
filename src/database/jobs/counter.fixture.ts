import {
  ActionCreators as action,
  configureStore,
  type AppAction,
  type AppDispatch,
  type AppStore,
  type RootState,
} from '../../store'
import { chooseOrderType } from '../../store/commands'
import { Realm } from '../engine/realm'
import { mirrorRealm } from '../mirror'
import type { OwedPrint } from '../owedPrints'
import { cash_mgt, menu_items, rd, SyncedSchemas, type InputOf, type Order } from '../schema'
import type { JobContext } from './context'
import { runCommands } from './index'

/** A device as its screens see it: what they press, and what the store then shows. For tests and benchmarks. */
export function workAt(realm: Realm, profile: JobContext['profile'], deviceCode: string) {
  const store = configureStore()
  const drawerKicks: true[] = []
  const openDrawer = (kick: true) => void drawerKicks.push(kick)
  const owedPrints: (OwedPrint & { order: Order })[] = []
  const stops = [
    mirrorRealm(realm, store, profile.restaurant_id),
    runCommands({ store, realm, profile, openDrawer }),
    realm.payDebts(
      async ({ what, record }) => void owedPrints.push({ ...(what as OwedPrint), order: record as Order }),
    ),
  ]
  store.dispatch(action.setCurrentDeviceInfo(profile.restaurant_id, '', '', '', '', '', '', deviceCode))
  chooseOrderType(store.dispatch, { entry: { order_type: 0, platform: 'corvana' } })

  return {
    store,
    realm,
    drawerKicks,
    owedPrints,
    get state(): RootState {
      return store.getState()
    },
    /** Sets what a screen sets before it gives a command, and waits for whatever follows from it. */
    async press(...actions: AppAction[]): Promise<void> {
      for (const each of actions) store.dispatch(each)
      await settled()
    },
    ask: askAt(store, settled),
    /** Several commands within one turn, as from a thumb that bounces. */
    async askAtOnce(...commands: ((dispatch: AppDispatch) => unknown)[]): Promise<void> {
      for (const command of commands) command(store.dispatch)
      await settled()
    },
    close() {
      for (const stop of stops) stop()
      realm.close()
    },
  }
}

/** Gives a command as screens do, and waits until its job is through. */
export const askAt =
  ({ dispatch }: AppStore, settled: () => Promise<unknown>) =>
  async <Values extends unknown[], Answer>(
    command: (dispatch: AppDispatch, ...values: Values) => Answer,
    ...values: Values
  ): Promise<Awaited<Answer>> => {
    const answer = await command(dispatch, ...values)
    await settled()
    return answer
  }

export const settled = () => new Promise((resolve) => setTimeout(resolve, 5))

/** The only, offline device of a small restaurant. */
export function openCounter(restaurant: InputOf<typeof rd> = {}) {
  const realm = new Realm('counter', SyncedSchemas)
  realm.write((edit) => {
    edit.create(rd, {
      id: '12',
      name: 'Warung',
      ruid: 'klx',
      country_code: 'MY',
      language: 'en-US',
      curr_sym: 'RM',
      curr_code: 'MYR',
      round_off_close: 7,
      open_items: { def_cat: 'open', def_subcat: 'open' },
      ...restaurant,
    })
    edit.create(cash_mgt, { active_epoch: 1, cash_in_drawer: 200, device_id: '', restaurant_id: '12' })
  })
  const counter = workAt(realm, { restaurant_id: '12', user_id: '9' }, '3')
  counter.store.dispatch(action.checkInternet(false))
  const addDish = (input: InputOf<typeof menu_items>) =>
    realm.write((edit) => edit.create(menu_items, { status: 1, base_qty: 1, ...input })._id)
  return Object.assign(counter, { addDish })
}
