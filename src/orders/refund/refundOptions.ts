import { AppConstants } from '../../common/appConstants'
import { apisRequestGet } from '../../net'
import { ActionTypes, type AppStore, type RefundOptions } from '../../store'

const lastAsked = new WeakMap<AppStore, symbol>()

/** Asks the server in which ways an order may be refunded. A reply that a later question has overtaken is dropped. */
export async function getRefundOptions(store: AppStore, orderId: string): Promise<void> {
  const question = Symbol(orderId)
  lastAsked.set(store, question)
  const address = AppConstants.getRefundOptions + encodeURIComponent(orderId)
  const reply = await apisRequestGet<{ data: { data?: RefundOptions } }>(address)
  if (lastAsked.get(store) !== question) return
  const options = reply.data?.data?.data
  store.dispatch({ type: ActionTypes.SET_REFUND_OPTIONS, payload: options ? { ...options, order_id: orderId } : null })
}
