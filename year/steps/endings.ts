import { AppConstants } from '../../src/common/appConstants'
import type { OrderListEntry } from '../../src/dashboard/orderLists'
import { giveBack as enter } from '../../src/database'
import type { Order } from '../../src/database/schema'
import { declinableDishes } from '../../src/orders/decline/declineDishes'
import { writeDecline } from '../../src/orders/decline/writeDecline'
import { deleteRefusal, offersRevert, refundRefusal, revertRefusal } from '../../src/orders/orderRules'
import { giveRefund } from '../../src/orders/refund/giveRefund'
import { revertOrder as askToRevert } from '../../src/orders/revert/revertOrder'
import { deleteOrder as askToDelete } from '../../src/payments/deletion/deleteOrder'
import { selectRefundsToTell } from '../../src/shared/refundsToTell'
import { pickOrder } from './pick'
import type { Step } from './step'

const orderOf = ({ orderDetailObj }: OrderListEntry): Order => orderDetailObj

export const decline: Step = async function* (till, chance) {
  const { running, scheduled } = till.tabs()
  const order = pickOrder(
    [...running, ...scheduled].map(orderOf).filter((each) => declinableDishes(each).length),
    chance,
  )
  if (!order) return
  yield
  writeDecline(till.store, till.realm, order, { option: 'fakeOrder', text: '' })
}

/** Mostly it was entered twice, or its guests have left, and the kitchen is at it. */
export const deleteOrder: Step = async function* (till, chance) {
  const { running, past } = till.tabs()
  const entries = (chance.happens(0.8) ? running : past).filter(
    ({ orderDetailObj, orderBillObj }) => !deleteRefusal(orderDetailObj, orderBillObj, till.state.user.netStatus),
  )
  const order = pickOrder(entries.map(orderOf), chance)
  if (!order) return
  yield
  await askToDelete(till.store, order)
  // The till tells the kitchen when it has the news, and the next event may be hours away.
  await till.hearServer()
}

export const revert: Step = async function* (till, chance) {
  const entries = till
    .tabs()
    .past.filter(({ orderDetailObj: order, orderBillObj: bill }) => offersRevert(order) && !revertRefusal(order, bill))
  const order = pickOrder(entries.map(orderOf), chance)
  if (!order) return
  yield
  await askToRevert(till.store, order.order_id)
}

/** What has come in too much goes back as soon as somebody has read of it. */
export const giveBack: Step = async function* (till, chance) {
  const told = selectRefundsToTell(till.state)
  const order = pickOrder(
    told.map((refund) => refund.order),
    chance,
  )
  if (!order) return
  const { amount } = told.find((refund) => refund.order === order)!
  yield
  const kind = chance.happens(0.7) ? 'cash' : 'offline'
  till.attempt(() => till.realm.write((edit) => enter(edit, till.state, order.order_id!, { amount, kind })))
}

/** A guest who was charged too much gets the money back. */
export const refund: Step = async function* (till, chance) {
  const entries = till
    .tabs()
    .past.filter(({ orderBillObj: bill }) => bill.balance! < 0 && !refundRefusal(bill, AppConstants.PAST_TAB))
  const order = pickOrder(entries.map(orderOf), chance)
  if (!order || order.is_refunded) return
  yield
  const bill = till.billOf(order)
  if (bill) await giveRefund(till.store, { order, amount: -bill.balance!, kind: 'cash' })
}
