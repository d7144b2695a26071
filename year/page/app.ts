import { registerDevice } from '../../src/access/registerDevice'
/** The app as it runs on a device, without its screens. */
import { withPermissions } from '../../src/access/staffPin'
import { applySettings } from '../../src/common/config'
import { selectOrderLists } from '../../src/dashboard/selectors'
import { getOnlineOrderNo, runCommands } from '../../src/database/jobs'
import { askAt } from '../../src/database/jobs/counter.fixture'
import { mirrorRealm } from '../../src/database/mirror'
import { openRestaurantRealm } from '../../src/database/restaurantRealm'
import { restaurantSubscriptions } from '../../src/database/restaurantSubscriptions'
import { restaurant_device, SyncedSchemas, type Order } from '../../src/database/schema'
import { keepInLine } from '../../src/home/upkeep'
import { completeIfPaid } from '../../src/orders/actions/useZeroStepOrdering'
import { tellOfUnheardChanges } from '../../src/orders/void/unheardChanges'
import { followDue } from '../../src/payments/terminal/followDue'
import { navigation } from '../../src/platform/navigation'
import { tellFailure } from '../../src/platform/tellFailure'
import { printOwed, startPrinting } from '../../src/print'
import { lookForLost } from '../../src/print/lostDockets'
import { keepCallingOff } from '../../src/shared/terminalCallOffs'
import {
  ActionCreators as action,
  ActionTypes,
  backToHome,
  configureStore,
  follow,
  registeredName,
  storedSession,
  type RootState,
} from '../../src/store'
import { steps } from '../steps'
import { machine } from './machine'

export { steps }

export type Till = Awaited<ReturnType<typeof startApp>>

export async function startApp() {
  applySettings(machine.settings)
  const session = JSON.parse((await storedSession.read())!)
  const store = configureStore()
  store.dispatch({ type: ActionTypes.LOGIN, ...session, isSetStackRoot: false })
  const opened = await openRestaurantRealm(store)
  if (!opened) throw new Error('This device is not logged in')
  const { realm, profile } = opened
  const context = { store, realm, profile, openDrawer: () => void startPrinting(store, { kind: 'openDrawerOnly' }) }
  const subscribe = () => void realm.subscribe(restaurantSubscriptions(profile.restaurant_id, profile.hq_id))
  subscribe()
  mirrorRealm(realm, store, profile.restaurant_id)
  runCommands(context)
  const printing = new Set<Promise<void>>()
  /** They wait for a printer, perhaps for hours: nobody waits for them a second time. */
  const late = new WeakSet<Promise<void>>()
  let questions = 0
  realm.payDebts((debt) => {
    const print = printOwed(store, debt).finally(() => printing.delete(print))
    printing.add(print)
    return print
  })
  follow(store, shownOrder, ([order, bill]) => {
    if (order && bill) completeIfPaid(store, realm, order, bill)
  })
  keepInLine(store, profile.user_id)
  followDue(store)
  keepCallingOff(store)
  tellOfUnheardChanges(realm)
  await settled()
  await registerDevice(realm, store)
  await getOnlineOrderNo(context)

  /** Once the server has this too, all that it had before has come here. */
  const leaveMark = () =>
    realm.write((edit) => {
      const own = edit.objects(restaurant_device, { uid: machine.id })[0]
      if (own) own.last_active_time = (own.last_active_time ?? 0) + 1
    })

  for (const screen of ['HomeScreen', 'PaymentScreen'] as const) navigation.register(registeredName(screen), () => null)
  navigation.setRoot({ name: registeredName('HomeScreen'), id: 'HomeScreen' })

  return {
    store,
    realm,
    get state() {
      return store.getState()
    },
    /** What this device has of a collection. */
    recordsOf: (collection: string) => realm.objects(SyncedSchemas.find(({ name }) => name === collection)!).records,
    /** What the desk shows, by its tabs. */
    tabs: () => selectOrderLists(store.getState()),
    billOf: ({ order_id }: Pick<Order, 'order_id'>) =>
      store.getState().realmReducer.orderBillingList.find((bill) => bill.order_id === order_id),
    backToDesk: () => backToHome(),

    ask: askAt(store, settled),
    /** A write of an area's own, whose refusal staff read. */
    attempt(write: () => void): void {
      try {
        write()
      } catch (error) {
        tellFailure('A step failed', error)
      }
    },
    /** Somebody types their PIN. */
    takeOver(userId: string): void {
      const { restaurantUserList, rolePermissionList } = store.getState().realmReducer
      const member = restaurantUserList.find(({ user_id }) => user_id === userId)!
      const staff = withPermissions(member, store.getState().user.loggedInUser_Details, rolePermissionList)
      store.dispatch({ type: ActionTypes.SET_ROLE_PERMISSION, payload: [...staff.permissions] })
      store.dispatch({ type: ActionTypes.SET_STAFF_DETAILS, payload: staff })
    },
    /** Nobody has touched it for an hour. */
    standQuiet: subscribe,
    /** Has an order's panel open from now on. */
    show: ({ order_id }: Order): void =>
      void store.dispatch({ type: ActionTypes.SET_SELECTED_ORDER_ID, payload: order_id }),
    /** Resolves when the dockets of what was written are with their printers, or wait for one. */
    async rest(): Promise<void> {
      await settled()
      await realm.announced()
      const fresh = [...printing].filter((print) => !late.has(print))
      // A line hangs for seconds, and the next event may be hours away.
      const patience = store.getState().user.netStatus ? 30_000 : 0
      await Promise.race([Promise.all(fresh), new Promise((resolve) => setTimeout(resolve, patience))])
      for (const print of fresh) late.add(print)
      await lookForLost(store)
    },
    /** Whether the host doesn't have some docket yet. */
    isPrinting: (): boolean => printing.size > 0,
    /** Asks the payment service while staff do something else. */
    async askBank(ask: () => Promise<unknown>): Promise<void> {
      questions++
      await ask().finally(() => questions--)
    },
    /** Whether the payment service may still hold something that staff have given up, or hasn't answered them yet. */
    isAtBank: (): boolean =>
      questions > 0 ||
      store.getState().payments.isTerminalStarting ||
      (machine.disk.plain.get('terminalCallOffs') ?? '[]') !== '[]',
    hearOfNetwork: (isThere: boolean): void => void store.dispatch(action.checkInternet(isThere)),

    /** Whether the server has all that was written here. */
    isSent: () => realm.isSent,
    leaveMark,
    /** Resolves when all that the server has by now has come here. A line that is cut may take longer. */
    async hearServer(): Promise<void> {
      leaveMark()
      for (let looks = 0; looks < 300 && !realm.isSent; looks++) await new Promise((look) => setTimeout(look, 100))
    },
  }
}

const shownOrder = ({ dashboard: { selectedOrderId: id }, realmReducer }: RootState) =>
  [
    realmReducer.orderList.find(({ order_id }) => order_id === id),
    realmReducer.orderBillingList.find(({ order_id }) => order_id === id),
  ] as const

/** Jobs begin in a microtask after the handler, and the store hears of a write once it is on the disk. */
const settled = () => new Promise((resolve) => setTimeout(resolve))
