import { AppConstants } from '../../common/appConstants'
import { now } from '../../common/clock'
import { findRestaurantDeviceObjUsingUniqueId } from '../../common/orderLookups'
import { isRunningOrder, isScheduledOrder } from '../../common/orderStatus'
import { isToday } from '../../common/time'
import { apisRequestGet } from '../../net'
import { reportFailure } from '../../platform/reportFailure'
import { storage } from '../../platform/storage'
import { after } from '../../platform/timers'
import { ActionCreators, type AppStore, type RootState } from '../../store'
import { orderNoKey } from '../../store/orderNumberFlows'
import { selectDeviceCode, selectOrderNoPrefix } from '../../store/selectors/orderNoPrefix'
import { order_detail, restaurant_device } from '../schema'
import type { JobContext } from './context'

/*
 * Every order has two numbers that the device gives it, with or without a network:
 * - the sequence that slips show, such as "3-12": the device's code and a number that begins anew each day;
 * - the order number, such as "KLX3000C": the restaurant's code, the device's, and a counter in base 36.
 */

/**
 * The next sequence, after the last one of the day, whichever device gave that. Only for the first order of a day, or of
 * a device, is the server asked.
 */
export async function fetchAndIncrementOrderSeq(context: JobContext): Promise<string> {
  const [last] = await Promise.all([
    lastSequence(context.store.getState()) || lastSequenceOfServer(context),
    knowsLastOrderNo(context) || inTime(getOnlineOrderNo(context)),
  ])
  const code = numberingCode(context)
  let counter = last
  let next: string
  do {
    counter += 1
    next = `${code}-${counter}`
  } while (isSequenceTaken(context, next))
  // The store's background flow keeps it on the device.
  context.store.dispatch(ActionCreators.setSavedOrderSeq(next))
  return next
}

function lastSequence({ realmReducer }: RootState): number {
  const orders = realmReducer.orderList.filter(({ created_at }) => isToday(created_at))
  return Math.max(0, ...orders.map(({ order_seq }) => counterOfSequence(order_seq)))
}

async function lastSequenceOfServer({ store, profile }: JobContext): Promise<number> {
  const { realmReducer, user } = store.getState()
  if (!user.netStatus) return 0
  const address = `${AppConstants.orderSeqApi}${profile.restaurant_id}/${getUserType(realmReducer, profile.user_id)}`
  const reply = await inTime(apisRequestGet<{ data: string }>(address, false))
  return isSuccess(reply?.data.statusCode) ? counterOfSequence(reply?.data.data) : 0
}

/** Devices have codes of their own, so only what stands behind the "-" counts. */
const counterOfSequence = (sequence: string | null | undefined) => parseInt(sequence?.split('-').at(-1) ?? '', 10) || 0

/** Whoever has sent an order may lock their phone at once, and then nothing runs on it: no answer is waited for longer. */
const patience = 100

/** Null for an answer that comes too late. */
async function inTime<Answer>(answer: Promise<Answer>): Promise<Answer | null> {
  let stop = () => {}
  const tooLate = new Promise<null>((resolve) => {
    stop = after(patience, () => resolve(null))
  })
  return Promise.race([answer, tooLate]).finally(stop)
}

const isSuccess = (statusCode: unknown) => statusCode === 200 || statusCode === 201

/** Staff tell the orders on their desk by it, and one of them may be days old. */
const isSequenceTaken = ({ realm }: JobContext, order_seq: string) =>
  realm
    .objects(order_detail, { where: { order_seq } })
    .records.some((order) => isToday(order.created_at) || isRunningOrder(order) || isScheduledOrder(order))

/** The next order number, with the code that the order's sequence has; none while the restaurant's code is unknown. */
export function generateNewOrderNo({ store, realm }: JobContext, order_seq: string): string | null {
  const { restaurantDetail, savedOrderNo } = store.getState().realmReducer
  if (!restaurantDetail?.ruid) {
    reportFailure('generateNewOrderNo', new Error('The restaurant has no code'))
    return null
  }
  const prefix = (restaurantDetail.ruid + order_seq.split('-')[0]).toUpperCase()
  const isProvisional = prefix !== selectOrderNoPrefix(store.getState())
  let counter = isProvisional ? minutesSinceEpoch() : (counterOf(savedOrderNo, prefix) ?? 0)
  let order_no: string
  do {
    counter += 1
    order_no = prefix + counter.toString(36).toUpperCase().padStart(4, '0')
  } while (realm.objects(order_detail, { where: { order_no } }).records.length)
  return order_no
}

/** Nobody remembers how far a provisional code was counted. Fewer orders are made than minutes go by. */
const minutesSinceEpoch = () => Math.floor(now() / 60_000)

/** Learns the last order number, from what the device has kept and from the server. */
export async function getOnlineOrderNo(context: JobContext): Promise<void> {
  // A server that hangs answers after minutes; orders that are taken meanwhile go on from the kept number.
  await getAsyncOrderNo(context)
  const { store, profile } = context
  const prefix = selectOrderNoPrefix(store.getState())
  if (!store.getState().user.netStatus || !prefix) return
  const address = `${AppConstants.orderNoApi}${profile.restaurant_id}/${prefix}`
  const { data } = await apisRequestGet<{ data: string }>(address, false)
  if (isSuccess(data.statusCode)) keepGreater(store, `${prefix}0000`, data.data)
}

async function getAsyncOrderNo({ store }: JobContext): Promise<void> {
  try {
    // Earlier versions kept one number for all restaurants.
    const stored = await Promise.all([storage.get(orderNoKey(store.getState())), storage.get('lastSavedOrderNo')])
    keepGreater(store, ...stored.map((text) => text && JSON.parse(text)))
  } catch (error) {
    reportFailure('getAsyncOrderNo', error)
  }
}

/** The server may not know this device's latest orders yet, so the greatest of all numbers counts. */
export function keepGreater(store: AppStore, ...numbers: (string | null | undefined)[]): void {
  for (const orderNo of numbers) {
    const prefix = selectOrderNoPrefix(store.getState())
    const known = counterOf(store.getState().realmReducer.savedOrderNo, prefix) ?? -1
    if (orderNo && (counterOf(orderNo, prefix) ?? -1) > known) store.dispatch(ActionCreators.setSavedOrderNo(orderNo))
  }
}

/** A number that another device or restaurant gave counts as none; so does a provisional one, which is longer. */
function counterOf(orderNo: string, prefix: string): number | null {
  const counter = orderNo.toUpperCase().startsWith(prefix) ? orderNo.slice(prefix.length) : ''
  return /^[\dA-Z]{1,6}$/i.test(counter) ? parseInt(counter, 36) : null
}

const knowsLastOrderNo = ({ store }: JobContext) =>
  counterOf(store.getState().realmReducer.savedOrderNo, selectOrderNoPrefix(store.getState())) !== null

/**
 * The code of this device's next order. Until the server has taken its record in, another new device may hold the same
 * code; and where nobody has told the last order number, orders of earlier days have the next ones. Then a piece of the
 * device's id keeps them apart.
 */
function numberingCode(context: JobContext): string {
  const { user, realmReducer } = context.store.getState()
  const code = selectDeviceCode(context.store.getState())
  const own = findRestaurantDeviceObjUsingUniqueId(realmReducer.restaurantDevicesList, user.keyChainUniqueId)
  if (!own || (knowsLastOrderNo(context) && !context.realm.isUnconfirmed(restaurant_device, own._id))) return code
  return `${code}X${own
    .uid!.replace(/[^\da-z]/gi, '')
    .slice(-4)
    .toUpperCase()}`
}

/** The kind of account that the restaurant is logged in with. */
export function getUserType({ restaurantUserList }: RootState['realmReducer'], userId: string): string {
  return restaurantUserList.find(({ user_id }) => user_id === userId)?.user_type || AppConstants.kOrderByMM
}
