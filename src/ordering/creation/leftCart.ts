import { useEffect } from 'react'
import { nowInSeconds } from '../../common/clock'
import { changeRefusal } from '../../common/orderEnding'
import { useRealm } from '../../database'
import { oc } from '../../database/schema'
import { afterPaint } from '../../platform/afterPaint'
import { reportFailure } from '../../platform/reportFailure'
import { useWhileShown } from '../../platform/shownScreen'
import { storage } from '../../platform/storage'
import {
  ActionTypes,
  follow,
  openScreen,
  useAppSelector,
  useAppStore,
  type AppStore,
  type OrderTypeEntry,
  type PropsOf,
} from '../../store'
import { chooseOrderType, closeCart, openCart, switchCart } from '../../store/commands'
import { isUnderWay, type OrderTaking, type Taking } from './OrderTaking'

/** What leads back to a cart that has lost its screen while somebody was filling it. */
interface LeftCart extends Taking {
  id: string
  /** When staff last changed it, in seconds. */
  at: number
  type: OrderTypeEntry | null
  addTo?: string
}

/** After so many seconds nobody waits for these dishes any more. */
const longest = 3600

const onDuty = (store: AppStore) => store.getState().dashboard.staffDetails?.user_id
const keyOf = (staff: string | null | undefined) => `openCart ${staff}` as const

/**
 * Gives the order-taking screen an empty cart, or the one that was left. Returns what closes it. Until then whoever fills
 * it finds it again: phones throw a page away while staff look at something else.
 */
export function beginCart(store: AppStore, taking: OrderTaking, left: PropsOf<'MenuScreen'>['left']): () => void {
  const staff = onDuty(store)
  if (left) {
    switchCart(store.dispatch, left)
    taking.goOn(left)
  } else openCart(store.dispatch)

  const save = () => {
    const { cartReducer, dashboard } = store.getState()
    const [id, type] = [cartReducer.currentCartId, dashboard.selectOrderTypeObject]
    const open: LeftCart = { ...taking.state, id, at: nowInSeconds(), type, addTo: taking.addItemOrderInfo?._id }
    storage.set(keyOf(staff), JSON.stringify(open)).catch(failed)
  }
  // A tap on a dish is painted first.
  const saveLater = () => {
    let isLatest = true
    void afterPaint().then(() => isLatest && save())
    return () => void (isLatest = false)
  }
  const stops = [taking.subscribe(save), follow(store, ({ cartReducer }) => [cartReducer.currentCart], saveLater)]
  return () => {
    for (const stop of stops) stop()
    // A colleague has signed in, and needs the device.
    if (onDuty(store) !== staff) return switchCart(store.dispatch, { cart: null })
    storage.remove(keyOf(staff)).catch(failed)
    closeCart(store.dispatch)
  }
}

/** Whoever signs in goes on with the cart that they were filling. */
export function useLeftCart(): void {
  const store = useAppStore()
  const realm = useRealm()
  const takeUp = ({ id, at, type, addTo, ...taking }: LeftCart) => {
    const cart = realm.objectForPrimaryKey(oc, id)
    const order = store.getState().realmReducer.orderList.find(({ _id }) => _id === addTo)
    if (!cart?.cart_items.length || nowInSeconds() - at > longest || (addTo && changeRefusal(order))) return
    store.dispatch({ type: ActionTypes.CLOSE_ALL_POPUPS })
    chooseOrderType(store.dispatch, { entry: type })
    openScreen('MenuScreen', { addItemOrderInfo: order, left: { ...taking, cart } })
  }
  useWhileShown(() => {
    let isShown = true
    const staff = onDuty(store)
    const look = async () => {
      const text = await storage.get(keyOf(staff))
      if (!text || !isShown) return
      // Once, or a cart that isn't taken up now would come up whenever staff are back at the desk.
      storage.remove(keyOf(staff)).catch(failed)
      takeUp(JSON.parse(text))
    }
    if (staff) look().catch(failed)
    return () => void (isShown = false)
  })
}

/** A device drops the carts of past days. No dish can be taken then, so the screen leads to the desk. */
export function useExitOnceCartIsGone(taking: OrderTaking): void {
  const realm = useRealm()
  const id = useAppSelector(({ cartReducer }) => cartReducer.currentCartId)
  useEffect(() => {
    if (!id) return
    return realm.addRecordListener(oc, id, (_, { deleted }) => {
      // An order takes its cart along.
      if (deleted && !isUnderWay(taking.state)) taking.leave()
    })
  }, [realm, id, taking])
}

const failed = (error: unknown) => reportFailure('The open cart is not remembered', error)
