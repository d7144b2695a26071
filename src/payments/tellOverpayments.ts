import { repriceOrder } from '../billing/storedBill'
import { AppConstants } from '../common/appConstants'
import { changeRefusal } from '../common/orderEnding'
import { fetchOrderDetailObj } from '../common/orderLookups'
import { isPaid, isReceived, ItemStatus, OrderType } from '../common/orderStatus'
import type { Bill, Order } from '../database/schema'
import { string } from '../i18n'
import { shortTitle } from '../orders/orderLabels'
import { refundDue } from '../orders/refund/refundRules'
import { unvoidDish } from '../orders/void/voidDish'
import { showAlert } from '../platform/alert'
import { storedList } from '../platform/storedList'
import { writeMoney } from '../shared/useMoney'
import { follow, type AppStore, type RootState } from '../store'
import { selectDiscount } from '../store/selectors/prices'

/** Nobody on duty could give anything back. */
const offDuty: readonly string[] = [
  AppConstants.SYNC_PROGRESS_SCREEN,
  AppConstants.LOCK_SCREEN,
  AppConstants.TIMEOUT_SCREEN,
]

/** The payments that staff have read about: a till that starts again doesn't tell of them anew. */
const read = storedList<string>('overpaymentsRead')
const remembered = 100
const lastPayment = ({ payments }: Bill) => payments.findLast(isReceived)

/**
 * Tells staff, whichever screen they are on, when money has come in that a guest didn't owe: by a card or a code that
 * was paid late, or because two tills took the same bill. It stays until somebody has read it, or given the money back.
 */
export function tellOverpayments(store: AppStore): () => void {
  let known: readonly Bill[] = []
  const untold = new Set<string | null>()
  const shown = new Map<string | null, { amount: number; close(): void }>()
  const dueBack = (bill: Bill) => {
    const order = findOrder(store.getState(), bill)
    return { order, amount: order?.is_refunded ? 0 : toGiveBack(order, bill) }
  }
  const tell = async (bill: Bill) => {
    const name = lastPayment(bill)?.payment_id ?? ''
    const isRead = (await read.read())?.includes(name)
    const { order, amount } = dueBack(bill)
    shown.get(bill.order_id)?.close()
    shown.delete(bill.order_id)
    if (isRead || !order || amount === 0) return
    const money = writeMoney(store.getState())(amount)
    const table = order.order_type === OrderType.DineIn && order.table_no
    const place = table ? `, ${string('tableNo', { tableNo: table })}` : ''
    const title = string('giveBack', { amount: money })
    const text = string('paidTooMuch', { order: `${shortTitle(order)}${place}` })
    const onPress = () => {
      shown.delete(bill.order_id)
      void read.change((names) => [...(names ?? []), name].slice(-remembered))
    }
    const close = showAlert(title, text, [{ text: string('AlertOKBtn'), onPress }])
    shown.set(bill.order_id, { amount, close })
  }

  const stop = follow(
    store,
    ({ realmReducer, sideMenu }) => [
      realmReducer.orderBillingList,
      offDuty.includes(sideMenu.currentScreen),
      // A refund stands on the order.
      realmReducer.orderList,
    ],
    ([bills, isNobodyThere]) => {
      const before = new Set(known)
      for (const bill of bills.filter((each) => !before.has(each))) {
        const earlier = known.find(({ order_id }) => order_id === bill.order_id)
        const isNews = earlier ? (bill.paid ?? 0) > (earlier.paid ?? 0) : endsInOverpayment(store, bill)
        if (isNews) untold.add(bill.order_id)
      }
      known = bills
      for (const bill of bills) {
        const told = shown.get(bill.order_id)
        const isOutdated = told && told.amount !== dueBack(bill).amount
        if (isOutdated || (!isNobodyThere && untold.delete(bill.order_id))) void tell(bill)
      }
    },
  )
  return () => {
    stop()
    for (const { close } of shown.values()) close()
  }
}

/**
 * For a bill that this till hasn't seen without its payments. A single payment is what a guest's app or a platform has
 * asked for, and of what was taken off after the last one staff know that they owe it to the guest.
 */
function endsInOverpayment({ getState }: AppStore, bill: Bill): boolean {
  const state = getState()
  const last = lastPayment(bill)
  const hasSeveral = last !== bill.payments.find(isReceived)
  const order = hasSeveral && isPaid(bill) && refundDue(bill) > 0 && findOrder(state, bill)
  const { restaurantDetail: restaurant } = state.realmReducer
  if (!order || !restaurant) return false
  const paidFor = orderAt(last!.epoch!, order)
  const { balance } = repriceOrder(paidFor, bill, restaurant, selectDiscount(state, order.coupon_id)).bill
  return balance! < 0
}

/** The order with the dishes that it had at that time. */
function orderAt(time: number, order: Order): Order {
  const earlier = structuredClone(order)
  for (const dish of earlier.items) if (dish.declined_at! > time) dish.item_status = ItemStatus.Accepted
  for (const { order_item_id: orderItemId, item_quantity, void_at } of order.void_items) {
    if (void_at! > time) unvoidDish(earlier, { orderItemId, quantity: item_quantity! })
  }
  return earlier
}

const findOrder = ({ realmReducer }: RootState, { order_id }: Bill) =>
  fetchOrderDetailObj(order_id, realmReducer.orderList)

/**
 * An order that has been deleted owes nothing, whatever still stands on its bill. What a guest gets back for a dish is
 * told when the last of the table has paid.
 */
export function toGiveBack(order: Order | undefined, bill: Bill): number {
  if (changeRefusal(order) === 'orderDeleted') return bill.paid ?? 0
  return isPaid(bill) ? refundDue(bill) : 0
}
