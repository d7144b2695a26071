/*
 * Refunds finished orders and sets them running again. Every route goes through withOrder, which
 * finds the order and its bill inside one server write and hands both to a deciding function.
 * Those functions refuse first and change the found objects in place afterwards, so a refusal
 * leaves nothing half done. The two actions share is_refunded: a refund sets it, and a revert is
 * refused from then on.
 */
import { sum } from '../../src/billing/amounts'
import { refundsOf } from '../../src/billing/refunds'
import { repriceOrder } from '../../src/billing/storedBill'
import { AppConstants } from '../../src/common/appConstants'
import { timeInShift } from '../../src/common/cashShift'
import { roundUptoN } from '../../src/common/money'
import { getCashMgtObject } from '../../src/common/orderLookups'
import { isDrawerOpen, isPastOrder, isReceived, ItemStatus, OrderStatus } from '../../src/common/orderStatus'
import { newUuid } from '../../src/common/randomText'
import { isMultipleCashierEnabled } from '../../src/common/restaurantSettings'
import { noteGivenBack, refundReason } from '../../src/database/giveBack'
import {
  cash_mgt,
  cash_mgt_entry,
  order_billing,
  order_detail,
  rd,
  type Bill,
  type Order,
  type Restaurant,
} from '../../src/database/schema'
import { newObjectId } from '../../src/database/schema/objectId'
import { presetOf } from '../../src/database/settleBills'
import { isPaidInApp } from '../../src/slips/bills/paymentMethods'
import { done, refused, type Reply, type Request, type Route } from '../router'
import { writeAsServer, type Editor } from '../sync'
import { todayAt } from './today'

/** What only the server may do to a finished order: give back what was paid too much, or make it run again. */
export const routes: Route[] = [
  {
    method: 'GET',
    path: 'api/orders/give_refund_visible/:order_id',
    handle: (request) => withOrder(request, ({ order, bill }) => done({ data: owed(order, bill) > 0 })),
  },
  {
    method: 'GET',
    path: 'api/refunds/refund_option/:order_id',
    handle: (request) => withOrder(request, ({ order, bill }) => done({ data: { data: refundOptions(order, bill) } })),
  },
  { method: 'POST', path: 'api/refunds/add', handle: (request) => withOrder(request, refund) },
  { method: 'PATCH', path: 'api/orders/revert', handle: (request) => withOrder(request, revert) },
]

/**
 * What a decision works with. The order and bill come from the editor, and changing their fields
 * is how a decision is written.
 */
interface Case {
  edit: Editor
  order: Order
  bill: Bill
  body: Request['body']
}

function withOrder({ account, body, params, pool }: Request, decide: (found: Case) => Reply): Promise<Reply> {
  // The GET routes name the order in the path, the others in the body; the path wins if both do.
  const order_id = String(params.order_id ?? body.order_id ?? '')
  return writeAsServer(pool, account.restaurant_id, (edit) => {
    const [order] = edit.objects(order_detail, { order_id })
    const [bill] = edit.objects(order_billing, { order_id })
    if (!order || !bill) return refused('This order is not known yet. Please try again.')
    return decide({ edit, order, bill, body })
  })
}

/** Staff may have given it back while the order ran. */
const owed = (order: Order, bill: Bill): number => refundsOf(order, bill).open

/** Cash can always be handed over; another way returns no more than came in by it. */
function refundOptions(order: Order, bill: Bill) {
  // Cash is left out because it is offered regardless of how the order was paid.
  const payments = bill.payments.filter((payment) => isReceived(payment) && payment.payment_channel !== 'cash')
  const option = (isInApp: boolean, error_message: string) => {
    const received = sum(
      payments.filter((payment) => isPaidInApp(payment) === isInApp),
      ({ amount }) => amount ?? 0,
    )
    // With 30 paid by card, 20 in the app and 25 owed, offline is enabled and online is not. The
    // test for more than 0 keeps a way without payments disabled even when nothing is owed.
    const covers = received > 0 && roundUptoN(received) >= owed(order, bill)
    return { is_visible: 1, disable: covers ? 0 : 1, error_message: covers ? '' : error_message }
  }
  return {
    cash: { is_visible: 1, disable: 0, error_message: '' },
    offline: option(false, 'This amount was not paid by card or wallet at the outlet'),
    online: option(true, 'This amount was not paid in the Corvana App'),
  }
}

function refund(found: Case): Reply {
  const { edit, order, bill, body } = found
  // Taken before anything is noted, so that the checks, the drawer and the note all use the same
  // amount.
  const amount = owed(order, bill)
  if (!isPastOrder(order)) return refused('Only a finished order can be refunded')
  if (bill.settlements.length) return refused('This order is marked for settlement')
  if (amount <= 0) return refused('There is nothing to refund')
  // The options are computed again here, as the amount owed may have changed since the device
  // asked for them. A request_type other than cash, offline or online finds no option and is
  // refused.
  const [, option] = Object.entries(refundOptions(order, bill)).find(([kind]) => kind === body.request_type) ?? []
  if (!option || option.disable) return refused(option?.error_message ?? 'There is no such way to refund')

  const given = { amount, kind: String(body.request_type), staff_name: String(body.staff_name ?? '').trim() }
  // Both ways note the refund, but cash does so inside payOut, once the drawer has passed its
  // checks. The void drops what noteGivenBack returns, which would otherwise be taken for a
  // refusal.
  const refusal = given.kind === AppConstants.cash ? payOut(found, given) : void noteGivenBack(edit, order, bill, given)
  if (refusal) return refusal
  order.is_refunded = 1
  return done({ statusCode: 201 }, 'Refund added')
}

/** Enters the refund as cash out, so that the drawer tallies at closing. Returns why it can't, if it can't. */
function payOut({ edit, order, bill, body }: Case, given: Parameters<typeof noteGivenBack>[3]): Reply | null {
  const [restaurant] = edit.objects(rd)
  // With a single cashier the id stays empty, so no counter matches below and the drawer is looked
  // up without a counter name.
  const device_id = isMultipleCashierEnabled(restaurant) ? String(body.device_id ?? '') : ''
  const counter = restaurant?.receipt_printers.find(
    ({ status, device_ids }) => device_id && status === 1 && device_ids.includes(device_id),
  )
  const drawer = getCashMgtObject(restaurant, edit.objects(cash_mgt), counter?.counter_name)
  const { amount, staff_name } = given
  if (!drawer || !isDrawerOpen(drawer)) return refused('The cashier is closed')
  if (roundUptoN(drawer.cash_in_drawer ?? 0) < amount) return refused('There is not enough cash in the drawer')

  // Lowered together with the cash-out entry below: 100 in the drawer and a refund of 25.50 leave
  // 74.50. Doing one without the other would break the tally.
  drawer.cash_in_drawer = roundUptoN(drawer.cash_in_drawer! - amount)
  // One time in milliseconds serves both the id of the entry and, cut to whole seconds, its
  // created_at.
  const time = timeInShift(Date.now(), drawer.active_epoch)
  edit.create(cash_mgt_entry, {
    _id: newObjectId(time),
    type: AppConstants.kCashOut,
    amount,
    txn_id: noteGivenBack(edit, order, bill, given, drawer.counter_name),
    reason: refundReason(order),
    staff_name,
    created_at: Math.floor(time / 1000),
    open_cashier_epoch: drawer.active_epoch,
    restaurant_id: order.restaurant_id,
    counter_name: drawer.counter_name ?? '',
    device_id,
  })
  return null
}

/**
 * Puts a finished order of today back to Preparing, or to JustPlaced if it was cancelled and still
 * has dishes.
 */
function revert(found: Case): Reply {
  const { edit, order, bill } = found
  const [restaurant] = edit.objects(rd)
  if (!isPastOrder(order)) return refused('Only a finished order can be reverted')
  if (order.is_refunded) return refused('An order can’t be reverted once a refund is given')
  if (bill.settlements.length) return refused('This order is marked for settlement')
  // Without a restaurant record the day can't be told, and the order is refused like one of an
  // earlier day.
  const isOfToday = restaurant && todayAt(restaurant)(order.created_at ?? 0)
  if (!isOfToday) return refused('Only today’s orders can be reverted')

  order.order_status = OrderStatus.Preparing
  // This must run after the status is set, because undoDecline replaces it, and before canceled_at
  // is cleared below, because that tells whether there is a decline to undo.
  if (order.canceled_at && order.items.length > 0) undoDecline(found, restaurant)
  Object.assign(order, {
    is_reverted: 1,
    revert_id: newUuid(),
    finished_at: 0,
    completed_at: 0,
    canceled_at: 0,
    cancel_code: 0,
  })
  // Served dishes go back one step; others keep their status, including those that undoDecline has
  // just made New.
  for (const dish of order.items) if (dish.item_status === ItemStatus.Served) dish.item_status = ItemStatus.Prepared
  return done({}, 'Order reverted')
}

/** The kitchen was told to drop a declined order: it waits to be accepted again, which prints its dockets. */
function undoDecline({ edit, order, bill }: Case, restaurant: Restaurant): void {
  Object.assign(order, { order_status: OrderStatus.JustPlaced, acceptances: [] })
  for (const dish of order.items) {
    Object.assign(dish, { item_status: ItemStatus.New, declined_at: 0, decline_reason: null })
  }
  // Priced after the dishes are reset, so that the bill is worked out from the dishes as they now
  // stand, with the order's preset.
  const priced = repriceOrder(order, bill, restaurant, presetOf(edit, order))
  Object.assign(bill, priced.bill)
  Object.assign(order, priced.order)
}
