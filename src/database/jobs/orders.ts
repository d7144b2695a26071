/*
 * Turns the open cart into a stored order with its bill, or adds the cart's dishes to an order
 * that is already running, depending on whether the store names an existing order. Both ways
 * gather restaurant, platform, order type and time in one Round, make order items from the cart's
 * lines with it, owe the dockets and delete the cart, all in one realm write. A new order waits
 * for the server and its sequence number before that, since the write's callback is synchronous.
 * The store hears of the order only after the write has returned.
 */
import { isPreset } from '../../billing/discounts'
import { Platform } from '../../billing/platforms'
import { givenPreset, noDiscount } from '../../billing/presets'
import { repriceOrder, storedFees } from '../../billing/storedBill'
import { anonymousCustomer } from '../../common/anonymousCustomer'
import { AppConstants } from '../../common/appConstants'
import { nowInIso, nowInSeconds } from '../../common/clock'
import { refuseIfEnded, deletionRefusal } from '../../common/orderEnding'
import { awaitsAcceptance, ItemStatus, OrderStatus } from '../../common/orderStatus'
import { generateRandomString } from '../../common/randomText'
import { today } from '../../common/time'
import { device } from '../../platform/device'
import { wait } from '../../platform/timers'
import { ActionCreators, type RootState } from '../../store'
import { calculateCurrentCartBill, selectDiscount, selectOrderType, selectPlatform } from '../../store/selectors/prices'
import { mendStatus } from '../mendOrders'
import { moveOrder } from '../moveOrder'
import { oweDockets } from '../owedPrints'
import { oc, order_billing, order_detail, type Bill, type Cart, type Order, type OrderItem } from '../schema'
import { newRecord } from '../schema/records'
import { nextBatch } from '../steps/decideStep'
import { openCartId } from './carts'
import type { Job, JobContext, RunningContext } from './context'
import { existingOrderBillingUpdateFunc } from './existingOrders'
import { createOrderDetailCartItem, type Round } from './orderLines'
import { fetchAndIncrementOrderSeq, generateNewOrderNo, getUserType, keepGreater } from './orderNumbers'

/** Carts that have become an order in this run of the app: a second press must not make a second one. */
const placed = new Set<string>()

/** Makes an order and its bill from the cart, or puts the cart's dishes on a running order as a further batch. */
export const createOrderDetailAndBilling: Job = async (context, asked) => {
  const cartId = openCartId(context, asked)
  if (placed.has(cartId)) return
  const orderId = asked.cartReducer.orderExistingOrderId
    ? addBatch(context, asked, cartId)
    : await createOrder(context, asked, cartId)
  // A throw above skips this mark, so a cart whose order could not be written stays free for
  // another press.
  placed.add(cartId)
  // The order-taking screen waits for this, then goes on with the order.
  context.store.dispatch(ActionCreators.setSettleOrderID(orderId))
}

/** The server may still be counting a promotion that staff have just chosen. The kitchen waits no longer for it. */
const patienceWithPromotion = 3000

async function createOrder(context: RunningContext, asked: RootState, cartId: string): Promise<string> {
  const { realm, store } = context
  // Whichever ends first lets the order go on. The race doesn't stop the loser: a slow promotion
  // request keeps running after the wait is over.
  await Promise.race([context.requestsOf('updateDiscountCurrentCart'), wait(patienceWithPromotion)])
  const order_seq = await fetchAndIncrementOrderSeq(context)
  const order_no = generateNewOrderNo(context, order_seq)
  const order_id = newRecordId()
  realm.write((edit) => {
    const platform = selectPlatform(asked) ?? Platform.CORVANA
    const round = roundOf(context, asked, platform, selectOrderType(asked))
    // While the server was asked, the screen may have closed and taken the order type off the cart.
    const cart = { ...cartOf(context, cartId), order_type: round.order_type }
    // A preset that was switched off before the order is placed has left the cart's bill, and isn't given.
    const preset = selectDiscount(asked, cart.coupon_id)
    // This changes only the spread copy made above; the stored cart keeps its discount until it is
    // deleted. It has to come before the order and the bill are built, because both are made from
    // this copy.
    if (isPreset(cart.coupon_id) && !preset) Object.assign(cart, noDiscount)
    const items = cart.cart_items.map((line) => createOrderDetailCartItem(line, round))
    const taken = createOrderDetailObject(context, asked, cart, round, { order_id, order_seq, order_no, items })
    // givenPreset is spread last, so its values win over the discount fields that were copied from
    // the cart.
    const order = preset ? { ...taken, ...givenPreset(preset) } : taken
    const bill = createOrderBillingObject(order, cart, asked)
    const priced = repriceOrder(order, bill, round.restaurant, preset)
    oweDockets(edit, edit.create(order_detail, { ...order, ...priced.order }), {
      itr: 1,
      staffName: asked.dashboard.staffDetails?.user_name,
    })
    edit.create(order_billing, bill)
    edit.delete(oc, cartId)
  })
  // Dispatched outside the write, so a write that throws leaves the saved sequence as it was.
  store.dispatch(ActionCreators.setSavedOrderSeq(order_seq))
  keepGreater(store, order_no)
  return order_id
}

/**
 * Changes the stored order in place. Old dishes are brought up to date first, then the new ones
 * are pushed, and status, bill and dockets follow, so that they see the full list.
 */
function addBatch(context: JobContext, asked: RootState, cartId: string): string {
  return context.realm.write((edit) => {
    const order = edit.objectForPrimaryKey(order_detail, asked.cartReducer.orderExistingOrderId)
    if (!order) throw new Error(`There is no order ${asked.cartReducer.orderExistingOrderId}`)
    refuseIfEnded(order, deletionRefusal)
    // The platform stays that of the running order. For the order type the cart's choice wins, and
    // the order's own is kept when nothing is chosen; a type of 0 counts as chosen, because ??
    // passes over only null and undefined.
    const round = roundOf(context, asked, order.platform ?? '', selectOrderType(asked) ?? order.order_type)
    const { items } = order
    // With the mark_order_prepared setting on, a further batch means that the earlier dishes count
    // as prepared, unless the order still awaits acceptance. The loop runs before the push below,
    // so the new dishes keep the status they are made with.
    if (round.isPrepared && !awaitsAcceptance(order)) {
      for (const dish of items) {
        // A status is only ever raised here: a missing one counts as 0 and is lifted, while a dish
        // at Prepared or beyond is left alone.
        if ((dish.item_status ?? 0) < ItemStatus.Prepared) dish.item_status = ItemStatus.Prepared
      }
    }
    // Taken while the order holds only its earlier dishes. The new lines and their docket get the
    // same number.
    const itr = nextBatch(order)
    const added = cartOf(context, cartId).cart_items.map((line) => createOrderDetailCartItem(line, round, itr))
    items.push(...added)
    const { orderTableDetail: table } = asked.cartReducer
    const staffName = asked.dashboard.staffDetails?.user_name
    if (table) moveOrder(edit, order, table, staffName)
    // A further batch sets the order to Preparing or Confirmed, however far it had come.
    // mendStatus comes after this, so it works on the new dishes and the reset status together.
    Object.assign(order, progress(round), guests(asked), { order_type: round.order_type })
    mendStatus(order, round.now)
    existingOrderBillingUpdateFunc(edit, order, asked)
    const dishes = added.map(({ order_item_id }) => order_item_id)
    oweDockets(edit, order, { itr, dishes, staffName })
    edit.delete(oc, cartId)
    return order.order_id!
  })
}

function cartOf({ realm }: JobContext, id: string): Cart {
  const cart = realm.objectForPrimaryKey(oc, id)
  if (!cart) throw new Error(`There is no cart "${id}"`)
  return cart
}

/**
 * Collects what the lines of one round share. The clock is read once, so created_at, confirmed_at
 * and a set mark_prepared_at of a new order carry the same second.
 */
function roundOf(
  { profile }: JobContext,
  { realmReducer }: RootState,
  platform: string,
  order_type: number | null,
): Round {
  const restaurant = realmReducer.restaurantDetail
  if (!restaurant) throw new Error('The restaurant is not known yet')
  // The desk, the slips and the server know staff's orders by these two marks, whatever kind of account is logged in.
  const isMobile = getUserType(realmReducer, profile.user_id) === AppConstants.kOrderBymPOS
  return {
    platform,
    order_type,
    order_by: isMobile ? AppConstants.kOrderBymPOS : AppConstants.kOrderByMM,
    isPrepared: Boolean(restaurant.settings?.global?.mark_order_prepared),
    now: nowInSeconds(),
    restaurant,
    menu: realmReducer.menuItemsList,
    optionGroups: realmReducer.menuOptionGroupsList,
  }
}

/** Staff's orders are accepted at once. */
const progress = ({ isPrepared, now }: Round) => ({
  order_status: isPrepared ? OrderStatus.Preparing : OrderStatus.Confirmed,
  mark_prepared_at: isPrepared ? now : 0,
})

/**
 * An empty name or phone falls back to the anonymous customer too, because || also passes over an
 * empty string. Number turns an empty orderPax into 0.
 */
function guests({ cartReducer }: RootState) {
  return {
    name: cartReducer.orderCustomerName || anonymousCustomer.name,
    phone: cartReducer.orderCustomerPhoneNumber || anonymousCustomer.phone,
    dial_code: cartReducer.orderCustomerDialCode,
    pax: Number(cartReducer.orderPax),
  }
}

function place({ cartReducer }: RootState) {
  const { floor_id, floor_name, table_id, table_no } = cartReducer.orderTableDetail ?? {}
  return { floor_id, floor_name, table_id, table_no }
}

type Identity = Pick<Order, 'order_id' | 'order_seq' | 'order_no'> & { items: OrderItem[] }

/**
 * Stores nothing itself; createOrder writes the result after preset and repricing have been laid
 * over it. A later key in the literal replaces an earlier one, so a field that is also in carried
 * would take its value from there.
 */
function createOrderDetailObject(
  { profile }: JobContext,
  asked: RootState,
  cart: Cart,
  round: Round,
  identity: Identity,
): Order {
  const { restaurant, now: seconds } = round
  return newRecord(order_detail, {
    ...identity,
    ...progress(round),
    ...guests(asked),
    ...place(asked),
    bill_id: '',
    restaurant_id: profile.restaurant_id,
    restaurant_name: restaurant.name,
    user_id: profile.user_id,
    device_uid: asked.dashboard.deviceIdentifier,
    user_platform: device.platform === 'ios' ? AppConstants.kRNR : AppConstants.kRNRA,
    order_by: round.order_by,
    platform: round.platform,
    order_type: round.order_type,
    created_at: seconds,
    confirmed_at: seconds,
    created_mongodate: nowInIso(),
    date: today(),
    currency: { curr_sym: restaurant.curr_sym, curr_code: restaurant.curr_code },
    base_roundoff: restaurant.base_roundoff,
    country_code: restaurant.country_code,
    coupon_id: cart.coupon_id,
    coupon_name: cart.coupon_name,
    dtype: cart.dtype,
    dvalue: cart.dvalue,
    reason: cart.reason,
    topup_id: cart.topup_id,
    topup_name: cart.topup_name,
    treason: cart.treason,
    ttype: cart.ttype,
    tvalue: cart.tvalue,
    skip_service_charge_operation: asked.cartReducer.orderSkipServiceCharge,
    skip_packaging_charge_operation: asked.cartReducer.orderSkipPackagingCharge,
    ...carried,
  })
}

/** What the restaurant's servers expect in every order and the app never looks at. */
// oxfmt-ignore
const carried = {
  discovery_page: 2, rest_reach_min_time: 2, referral_order: false,
  cancel_code: 0, canceled_at: 0, completed_at: 0, finished_at: 0, deleted_at: 0, delete_code: 0, deliver_now: 0,
  delivery_assign_at: 0, delivery_assign_type: 0, delivery_fee: 0, distance: 0, estimated_time: 0, is_settled: 0,
  no_enter: 0, pay_with_cash: 0, primary_fc_order: 0, schedule_confirmed_at: 0, scheduled: 0, time_epoch: 0,
  address: '', deleted_reason: '', delivery_partner: '', fc_name: '', fc_order_id: '', foodcourt: '', op_no: '',
  op_order_creation_time: '', sch_time: '', time_zone: '', user_dob: '', user_gender: '', vehicle_type: '',
  address_obj: {}, allergic_items: {}, analytics: {}, deleted: {}, delivery_notes: {}, tasks: {},
}

/** The bill is the cart's, as staff and guest have just seen it. */
function createOrderBillingObject(order: Order, cart: Cart, asked: RootState): Bill {
  const { fees, bill_total } = calculateCurrentCartBill(cart, asked)
  // Nothing is paid yet, so the balance starts as the whole total: a bill_total of 25.5 gives paid
  // 0 and balance 25.5. The ids, date and time come from the order, which keeps the two records in
  // step.
  return newRecord(order_billing, {
    bill_id: newRecordId(),
    order_id: order.order_id,
    restaurant_id: order.restaurant_id,
    user_id: order.user_id,
    curr_code: order.currency?.curr_code,
    date: order.date,
    timestamp: order.created_at,
    fees: storedFees(fees),
    item_total: fees.find(({ id }) => id === 'item_total')?.value ?? 0,
    bill_total,
    balance: bill_total,
    paid: 0,
    tax: 0,
    savings: 0,
    earning: 0,
    earnings: 0,
    is_pc_applied: 0,
    lock_epoch: 0,
    lock_id: '',
    loyalty_cashback_used: false,
  })
}

/**
 * Random text with the current seconds behind it, as in k3Xw9TqLb2 and 1700000000 joined to one
 * string. Ids made in the same second differ only in the random part.
 */
const newRecordId = () => generateRandomString(10) + nowInSeconds()
