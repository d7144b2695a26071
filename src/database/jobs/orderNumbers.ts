import { AppConstants } from '../../common/appConstants'
import { findRestaurantDeviceObjUsingUniqueId } from '../../common/orderLookups'
import { isRunningOrder, isScheduledOrder } from '../../common/orderStatus'
import { isToday } from '../../common/time'
import { apisRequestGet } from '../../net'
import { reportFailure } from '../../platform/reportFailure'
import { storage } from '../../platform/storage'
import { after } from '../../platform/timers'
import { ActionCreators, type RootState } from '../../store'
import { order_detail, restaurant_device, type Order } from '../schema'
import type { JobContext } from './context'

/*
 * Every order has two numbers that the device gives it, with or without a network:
 * - the sequence that slips show, such as "3-12": the device's code and a number that begins anew each day;
 * - the order number, such as "KLX3000C": the restaurant's code, the device's, and a counter in base 36.
 */

/** The next sequence. Never fails: at worst it is the device's first free one of the day. */
export async function fetchAndIncrementOrderSeq(context: JobContext): Promise<string> {
  const code = deviceCode(context)
  let next = await nextSequence(context, code).catch((error: unknown) => {
    reportFailure('fetchAndIncrementOrderSeq', error)
    return `${code}-1`
  })
  while (isSequenceTaken(context, next)) next = generateNewOrderSeqNo(next, code)
  // The store's background flow keeps it on the device.
  context.store.dispatch(ActionCreators.setSavedOrderSeq(next))
  return next
}

async function nextSequence(context: JobContext, code: string): Promise<string> {
  const { user, realmReducer } = context.store.getState()
  const ofServer = user.netStatus ? await lastSequenceOfServer(context) : null
  if (ofServer) return generateNewOrderSeqNo(ofServer, code)
  if (getTodaysOrdersData(realmReducer.orderList).count === 0) return `${code}-1`
  const stored = await storage.get('lastSavedOrderSeq')
  return generateNewOrderSeqNo((stored && JSON.parse(stored)) || `${code}-0`, code)
}

/** Guests wait while an order is made, so a server that takes longer than this is not waited for. */
const patience = 1500

async function lastSequenceOfServer({ store, profile }: JobContext): Promise<string | null> {
  const { realmReducer } = store.getState()
  const address = `${AppConstants.orderSeqApi}${profile.restaurant_id}/${getUserType(realmReducer, profile.user_id)}`
  let stop = () => {}
  const tooLate = new Promise<null>((resolve) => {
    stop = after(patience, () => resolve(null))
  })
  const reply = await Promise.race([apisRequestGet<{ data: string }>(address, false), tooLate])
  stop()
  return isSuccess(reply?.data.statusCode) ? (reply?.data.data ?? null) : null
}

const isSuccess = (statusCode: unknown) => statusCode === 200 || statusCode === 201

/** Other devices have codes of their own, so only the number behind the last "-" counts. */
function generateNewOrderSeqNo(last: string, code: string): string {
  const [first, second = first] = last.split('-')
  return `${code}-${(parseInt(second, 10) || 0) + 1}`
}

/** Staff tell the orders on their desk by it, and one of them may be days old. */
const isSequenceTaken = ({ realm }: JobContext, order_seq: string) =>
  realm
    .objects(order_detail, { where: { order_seq } })
    .records.some((order) => isToday(order.created_at) || isRunningOrder(order) || isScheduledOrder(order))

function getTodaysOrdersData(orderList: readonly Order[]): { count: number; orders: Order[] } {
  const orders = orderList.filter(({ created_at }) => isToday(created_at))
  return { count: orders.length, orders }
}

/** The next order number; none while the restaurant's code is unknown. */
export function generateNewOrderNo(context: JobContext): string | null {
  const { store, realm } = context
  const prefix = orderNoPrefix(context)
  if (!prefix) {
    reportFailure('generateNewOrderNo', new Error('The restaurant has no code'))
    return null
  }
  let counter = counterOf(store.getState().realmReducer.savedOrderNo, prefix)
  let order_no: string
  do {
    counter += 1
    order_no = prefix + counter.toString(36).toUpperCase().padStart(4, '0')
  } while (realm.objects(order_detail, { where: { order_no } }).records.length)
  return order_no
}

/** Learns the last order number, from what the device has kept and from the server. */
export async function getOnlineOrderNo(context: JobContext): Promise<void> {
  // A server that hangs answers after minutes; orders that are taken meanwhile go on from the kept number.
  await getAsyncOrderNo(context)
  if (!context.store.getState().user.netStatus) return
  const address = `${AppConstants.orderNoApi}${context.profile.restaurant_id}/${orderNoPrefix(context)}`
  const { data } = await apisRequestGet<{ data: string }>(address, false)
  if (isSuccess(data.statusCode) && data.data) keepGreater(context, data.data)
}

async function getAsyncOrderNo(context: JobContext): Promise<void> {
  try {
    const stored = await storage.get('lastSavedOrderNo')
    if (stored) keepGreater(context, JSON.parse(stored))
  } catch (error) {
    reportFailure('getAsyncOrderNo', error)
  }
}

/** The server may not know this device's latest orders yet, so the greater of both numbers counts. */
function keepGreater(context: JobContext, orderNo: string): void {
  const { store } = context
  const prefix = orderNoPrefix(context)
  if (counterOf(orderNo, prefix) > counterOf(store.getState().realmReducer.savedOrderNo, prefix)) {
    store.dispatch(ActionCreators.setSavedOrderNo(orderNo))
  }
}

/** A number that another device or restaurant gave counts as none; so does a provisional one, which is longer. */
function counterOf(orderNo: string, prefix: string): number {
  const counter = orderNo.toUpperCase().startsWith(prefix) ? orderNo.slice(prefix.length) : ''
  return /^[\dA-Z]{1,6}$/i.test(counter) ? parseInt(counter, 36) : 0
}

function orderNoPrefix(context: JobContext): string {
  const { ruid } = context.store.getState().realmReducer.restaurantDetail ?? {}
  return ruid ? (ruid + deviceCode(context)).toUpperCase() : ''
}

/**
 * From the device's own record as soon as that is there. Until the server has taken the record in, another new device
 * may hold the same code, so a piece of this device's id keeps their numbers apart.
 */
function deviceCode({ store, realm }: JobContext): string {
  const { user, realmReducer } = store.getState()
  const own = findRestaurantDeviceObjUsingUniqueId(realmReducer.restaurantDevicesList, user.keyChainUniqueId)
  if (!own?.udc) return user.currentDeviceUdc
  if (!realm.isUnconfirmed(restaurant_device, own._id)) return own.udc
  return `${own.udc}X${own
    .uid!.replace(/[^\da-z]/gi, '')
    .slice(-4)
    .toUpperCase()}`
}

/** The kind of account that the restaurant is logged in with. */
export function getUserType({ restaurantUserList }: RootState['realmReducer'], userId: string): string {
  return restaurantUserList.find(({ user_id }) => user_id === userId)?.user_type || AppConstants.kOrderByMM
}
