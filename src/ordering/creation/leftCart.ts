import { useEffect, useState } from 'react'
import { nowInSeconds } from '../../common/clock'
import { useRealm } from '../../database'
import { oc } from '../../database/schema'
import { reportFailure } from '../../platform/reportFailure'
import { useWhileShown } from '../../platform/shownScreen'
import { storage } from '../../platform/storage'
import { follow, openScreen, useAppStore, type AppStore, type OrderTypeEntry } from '../../store'
import { chooseOrderType } from '../../store/commands'
import type { OrderTaking, Taking } from './OrderTaking'

/** What leads back to a cart whose page has gone: a phone throws it away while staff look at something else. */
interface LeftCart extends Taking {
  id: string
  staff?: string | null
  type: OrderTypeEntry | null
  addTo?: string
}

/** After so many seconds nobody waits for these dishes any more. */
const longest = 3600

/** Until the returned function is called, as the cart goes with its screen. */
export function rememberCart(store: AppStore, taking: OrderTaking): () => void {
  const staff = store.getState().dashboard.staffDetails?.user_id
  const save = () => {
    const { cartReducer, dashboard } = store.getState()
    const [id, type] = [cartReducer.currentCartId, dashboard.selectOrderTypeObject]
    const left: LeftCart = { ...taking.state, id, staff, type, addTo: taking.addItemOrderInfo?._id }
    storage.set('openCart', JSON.stringify(left)).catch(failed)
  }
  const stops = [taking.subscribe(save), follow(store, ({ cartReducer }) => [cartReducer.currentCartId], save)]
  return () => {
    for (const stop of stops) stop()
    storage.remove('openCart').catch(failed)
  }
}

/** Whoever was filling a cart when the page went finds it again, if they are the first to sign in. */
export function useLeftCart(): void {
  const store = useAppStore()
  const realm = useRealm()
  const [left, setLeft] = useState<LeftCart | null>(null)
  useEffect(() => {
    storage.get('openCart').then((text) => setLeft(JSON.parse(text ?? 'null')), failed)
  }, [])

  useWhileShown(() => {
    const { dashboard, realmReducer } = store.getState()
    if (!left || !dashboard.staffDetails) return
    setLeft(null)
    const cart = realm.objectForPrimaryKey(oc, left.id)
    const order = realmReducer.orderList.find(({ _id }) => _id === left.addTo)
    if (left.staff !== dashboard.staffDetails.user_id || (left.addTo && !order)) return
    if (!cart?.cart_items.length || nowInSeconds() - Number(cart.cart_created_at) > longest) return
    chooseOrderType(store.dispatch, { entry: left.type })
    openScreen('MenuScreen', { addItemOrderInfo: order, left: { ...left, cart } })
  })
}

const failed = (error: unknown) => reportFailure('The open cart is not remembered', error)
