/*
 * Runs the print event code against a real store, with the network and the hand-over to the
 * printer replaced. A test queues server answers in `replies`, moves the fake clock on to a poll,
 * then reads what was asked from `requests` and what would have been printed from `handedOver`.
 * The module is imported once, so its map of seen events outlives a test: an id that was printed
 * in one test would not be printed again in another, which is why each test uses ids of its own.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { docketPatience } from '../common/hostCalls'
import { configureStore, ActionTypes, type PrintEvent } from '../store'
import type { PrintRequest } from './printRequest'

/**
 * `vi.mock` factories are moved above the rest of the module, so the lists that they fill have to
 * be hoisted as well.
 */
const { handedOver, replies, requests } = vi.hoisted(() => ({
  handedOver: [] as { records: unknown; request: object }[],
  replies: [] as object[],
  requests: [] as object[],
}))
const outcome = { printed: true, failedPrinters: [] as string[], isTold: true }

vi.mock('../platform/device')
vi.mock('../platform/timers')
vi.mock('../platform/storage')
vi.mock('../platform/protectedStore')
vi.mock('../platform/toast')
vi.mock('../net', () => ({
  // With no reply queued the answer has neither `success` nor `status`, which `fetchEvents` takes
  // as no answer at all.
  apisRequest: async (_: string, body: object) => (requests.push(body), { data: replies.shift() ?? {} }),
  apisRequestPut: async (_: string, body: object) => (requests.push(body), { data: { success: true } }),
}))
vi.mock('./handOver', () => ({
  handOver: async (_: unknown, records: unknown, request: object) => (handedOver.push({ records, request }), outcome),
}))

const { handOverEventsOf, printDelayedEvents, startPrintEventPoll } = await import('./printEvents')

/**
 * Only 'master' is connected, so a poll asks for its id alone.
 */
const printers = [
  { id: 'master', ip: '10.0.0.1:9100', status: null, isConnected: true },
  { id: 'hot', ip: '10.0.0.2:9100', status: 1, isConnected: false },
]
const event = (printing_id: string, more: Partial<PrintEvent['event_data']> = {}): PrintEvent => ({
  event_data: { printing_id, order_id: 'o1', ...more },
  print_data: [{ data: [{ value: 'first' }] }],
  reprint_data: [{ data: [{ value: 'again' }] }],
})

function storeWith(global: object) {
  const store = configureStore()
  const restaurantDetail = { id: 'r1', settings: { global, print: {} } } as never
  store.dispatch({ type: ActionTypes.SET_RESTAURANT_DETAIL, restaurantDetail })
  store.dispatch({ type: ActionTypes.SET_PRINTER_ID_LIST_FOR_V2, payload: printers })
  // Without this id, or the restaurant's, `fetchEvents` returns an empty list and sends no
  // request.
  store.dispatch({ type: ActionTypes.SET_KEYCHAIN_UNIQUE_ID, keyChainUniqueId: 'tablet-1' })
  return store
}

beforeEach(() => {
  vi.useFakeTimers()
  // Emptied in place, because the mocks hold on to these same arrays.
  for (const list of [handedOver, replies, requests]) list.length = 0
  Object.assign(outcome, { printed: true, failedPrinters: [] })
})

test('due prints are fetched for the printers that answer and handed over once, all together: the phone may be locked next', async () => {
  const store = storeWith({ print_v2_enabled: 1, reprint_enabled: 1 })
  startPrintEventPoll(store)
  // The second start finds the flag in the store set and does nothing, so one request goes out per
  // interval.
  startPrintEventPoll(store)
  // The null and the empty object have no printing id and are dropped; the number 77 becomes '77'.
  // Event 'b' has been attempted once, so with `reprint_enabled` its reprint data is used.
  const due = { success: true, data: [null, {}, event('a'), event('b', { attempt_count: 1 }), event(77 as never)] }
  replies.push(due, due)
  await vi.advanceTimersByTimeAsync(5000)
  expect(requests).toMatchObject([{ printer_ids: ['master'], device_uid: 'tablet-1', is_print_v2_from_rn: true }])
  expect(handedOver.map(({ request }) => (request as { printing_id: string }).printing_id)).toEqual(['a', 'b', '77'])
  expect(handedOver[1].records).toEqual([{ data: [{ value: 'again' }] }])
  await vi.advanceTimersByTimeAsync(5000)
  // The second poll brings the same three events, but they are already over: they are acknowledged
  // again, not printed.
  expect(handedOver).toHaveLength(3)
})

test('the host sees a docket through that the server has composed, as one of a till', async () => {
  const store = storeWith({ print_v2_enabled: 1 })
  // Ordered and voided dishes are counted together: 2 + 1 gives the 3 units expected below.
  const satay = (item_quantity: number) => [{ order_item_id: 'satay', item_quantity }]
  const orders = [{ order_id: 'o1', order_seq: '3-1', items: satay(2), void_items: satay(1) }] as never
  store.dispatch({ type: ActionTypes.SET_ORDER_LIST, orderList: orders })
  startPrintEventPoll(store)
  const print_data = [{ type: 'counter', ptr_id: 'hot', dishes: ['satay'] }, { type: 'bill' }]
  replies.push({ success: true, data: [{ ...event('g', { may_be_printed: true }), print_data }] })
  await vi.advanceTimersByTimeAsync(5000)
  const [{ records, request }] = handedOver
  const docket = { orderId: 'o1', order: '#3-1', printsAt: 'hot', dishes: ['satay'], units: [3], tells: [] }
  // Staff may have printed the round by hand while this waited.
  expect(records).toMatchObject([{ docket: { ...docket, printId: 'o1/1', isAskedFor: true } }, {}])
  // The request is built at the 5000 ms tick, where the fake clock still stands, so the times
  // match exactly.
  expect(request).toMatchObject({ until: Date.now() + docketPatience })
  expect((request as PrintRequest).isTold!()).toBe(true)
})

test('what the server has to print of an order is asked for again when no answer came', async () => {
  const store = storeWith({ print_v2_enabled: 1 })
  replies.push({}, { success: true, data: [event('h')] })
  // Not awaited yet: the second attempt waits for the clock, which moves only in the next line.
  const isHandedOver = handOverEventsOf(store, { order_id: 'o1', items: [], void_items: [] } as never)
  await vi.advanceTimersByTimeAsync(1000)
  await isHandedOver
  expect(handedOver).toMatchObject([{ request: { printing_id: 'h' } }])
})

test('a print that failed comes back with a later poll, and its printer waits until it answers again', async () => {
  const store = storeWith({ print_v2_enabled: 1 })
  startPrintEventPoll(store)
  Object.assign(outcome, { printed: false, failedPrinters: ['10.0.0.1:9100'] })
  replies.push({ success: true, data: [event('d')] }, { success: true, data: [event('d')] })
  await vi.advanceTimersByTimeAsync(10_000)
  // The poll at 5000 ms failed and marked 'master' as not connected, so the one at 10000 ms has no
  // printer to ask for.
  expect(requests).toHaveLength(1)

  // Stands for the printer answering again. The failed event was forgotten, so the same id is
  // printed a second time.
  store.dispatch({ type: ActionTypes.SET_PRINTER_ID_LIST_FOR_V2, payload: printers })
  await vi.advanceTimersByTimeAsync(5000)
  expect(handedOver).toHaveLength(2)
})

test('late prints sent by hand: each is printed or struck off by its own mark', async () => {
  expect(await printDelayedEvents(storeWith({}), [event('e', { print_not_needed: 1 }), event('f')])).toBe(true)
  // Only 'e' is acknowledged directly; for 'f' that is left to `handOver`, which is mocked here.
  expect(requests).toEqual([{ printing_id: 'e', printed: true, print_not_needed: 1, manually_printed: null }])
  expect(handedOver).toMatchObject([{ request: { printing_id: 'f', is_printed_manually: true } }])
})
