/*
 * Runs the whole printer watch against a real store, with fake timers and with mocks for the host,
 * the network and the toasts. The tests change the store or the mocked answers, let time pass, and
 * read the outcome from the store or from the arrays in which the mocks record their calls. The
 * watch is started before each test and stopped after it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { PrinterTrouble } from '../../common/hostCalls'
import { kitchen_counter, rd } from '../../database/schema'
import { newRecord } from '../../database/schema/records'
import { ActionTypes, configureStore, type AppStore } from '../../store'

/**
 * Vitest lifts vi.mock above the rest of the module, so the state that the mocks share with the
 * tests has to be hoisted too.
 */
const { away, delays, fetches, late, moves, toasts } = vi.hoisted(() => ({
  moves: [] as string[],
  /** How long the host takes to hear of each move. */
  delays: [2000, 0],
  away: new Map<string, PrinterTrouble>(),
  fetches: [] as string[],
  late: { data: undefined as unknown },
  toasts: [] as string[],
}))

vi.mock('../../platform/timers')
vi.mock('../../platform/storage')
vi.mock('../../platform/protectedStore')
vi.mock('../../platform/toast', () => ({ showToast: (text: string) => toasts.push(text) }))
// An address that is not in the away map has no trouble, so printers count as connected until a
// test says otherwise.
vi.mock('../../platform/printer', () => ({
  troubleOfPrinter: async (address: string) => away.get(address) ?? null,
  openBluetoothSettings() {},
  dockets: {
    lost: async () => [],
    async moveCounter(id: string, address: string) {
      // The first move takes 2 s to be heard and the second none: sent side by side, they would
      // arrive in the wrong order.
      await new Promise((heard) => setTimeout(heard, delays.shift()))
      moves.push(`${id} to ${address}`)
    },
  },
}))
vi.mock('../../net', () => ({
  apisRequestGet: async (address: string) => (fetches.push(address), { status: 200, data: late }),
}))
const { watchPrinters } = await import('./usePrinterWatch')

const [till, bar] = ['10.0.0.1:9100', '66-32-8d-f1-0a-22']
let store: AppStore
let stop: () => void

/**
 * Stores a new but equal restaurant, so that only a comparison of its fields can tell that nothing
 * has changed.
 */
function heartbeat() {
  const settings = { global: { print_v2_enabled: 1 } }
  store.dispatch({
    type: ActionTypes.SET_RESTAURANT_DETAIL,
    restaurantDetail: newRecord(rd, { id: 'r1', printer: till, settings }),
  })
}

beforeEach(async () => {
  vi.useFakeTimers()
  away.clear()
  // Emptied in place, because the mocks push to these very arrays.
  fetches.length = toasts.length = 0
  store = configureStore()
  // The watch starts before counters and restaurant are stored, so it has to pick both up from the
  // changes.
  stop = watchPrinters(store)
  // One counter for each case: status 6 is listed as disabled, status 1 as in use, and neither
  // status 0 nor an address without a port gets into the list.
  const counters = [
    ['Grill', till, 6],
    ['Bar', bar, 1],
    ['Gone', '10.0.0.3:9100', 0],
    ['No port', '10.0.0.4', 1],
  ] as const
  const kitchenCounterList = counters.map(([counter_name, printer_name, status]) =>
    newRecord(kitchen_counter, { kitchen_counter_id: counter_name, counter_name, printer_name, status }),
  )
  store.dispatch({ type: ActionTypes.SET_KITCHEN_COUNTER_LIST, kitchenCounterList })
  heartbeat()
  // Moves no time on, but lets the answers to the first checks arrive.
  await vi.advanceTimersByTimeAsync(0)
})
afterEach(() => stop())

test('printers are listed by address; heartbeats and unchanged answers restart and redraw nothing', async () => {
  const { user, dashboard } = store.getState()
  expect(user.printerList).toEqual({
    [till]: { counter_name: ['Bill Receipt', 'Grill'], disabled_counter_name: ['Grill'], isConnected: true },
    [bar]: { counter_name: ['Bar'], disabled_counter_name: [], isConnected: true },
  })
  // Four beats 20 s apart make 80 s, enough for two full rounds of looks at the printers.
  for (let beats = 0; beats < 4; beats++) {
    heartbeat()
    await vi.advanceTimersByTimeAsync(20_000)
  }
  expect(fetches).toHaveLength(3)
  // Compares identity, not content: an unchanged answer must not even replace the object, or
  // components that read it would draw again.
  expect(store.getState().user).toBe(user)
  expect(store.getState().dashboard).toBe(dashboard)
})

test('the host hears which counter has been given another printer, the last one last', async () => {
  const giveBar = (printer_name: string) => {
    const kitchenCounterList = store
      .getState()
      .realmReducer.kitchenCounterList.map((counter) =>
        counter.counter_name === 'Bar' ? newRecord(kitchen_counter, { ...counter, printer_name }) : counter,
      )
    store.dispatch({ type: ActionTypes.SET_KITCHEN_COUNTER_LIST, kitchenCounterList })
  }
  // The repeated address is no move, so three changes of the list lead to two calls.
  for (const address of ['10.0.0.8:9100', '10.0.0.8:9100', '10.0.0.9:9100']) giveBar(address)
  await vi.advanceTimersByTimeAsync(3000)
  expect(moves).toEqual(['Bar to 10.0.0.8:9100', 'Bar to 10.0.0.9:9100'])
})

test('each of many printers is looked at within 30 s', async () => {
  const addresses = Array.from({ length: 25 }, (_, index) => `10.0.1.${index}:9100`)
  const kitchenCounterList = addresses.map((printer_name) =>
    newRecord(kitchen_counter, { kitchen_counter_id: printer_name, printer_name, status: 1 }),
  )
  store.dispatch({ type: ActionTypes.SET_KITCHEN_COUNTER_LIST, kitchenCounterList })
  // Lets the first checks and the first tick at 3 s pass while the printers still answer, so that
  // the failures can be found by the later ticks alone.
  await vi.advanceTimersByTimeAsync(4000)
  for (const address of addresses) away.set(address, 'away')
  // The ticks from 6 s to 33 s fall into this time, ten in all, which makes one full round.
  await vi.advanceTimersByTimeAsync(30_000)
  expect(addresses.filter((address) => store.getState().user.printerList[address].isConnected)).toEqual([])
})

test('a printer that fails is noticed in silence within a round, and "Connect" tells how it is', async () => {
  await vi.advanceTimersByTimeAsync(6000)
  away.set(bar, 'paper')
  await vi.advanceTimersByTimeAsync(30_000)
  expect(store.getState().user.printerList[bar]).toMatchObject({ isConnected: false, trouble: 'paper' })
  expect(toasts).toEqual([])

  // Sets the same two fields that the watch follows; the answer switches printerConnecting off
  // again, so the next press for the same printer counts as a change.
  const connect = async () => {
    store.dispatch({ type: ActionTypes.SET_PRINTER_IP_FOR_RETRY, payload: bar })
    store.dispatch({ type: ActionTypes.SET_PRINTER_CONNECTING, payload: true })
    await vi.advanceTimersByTimeAsync(0)
  }
  await connect()
  away.set(bar, 'away')
  await connect()
  away.clear()
  await connect()
  // Lack of paper is a trouble that staff are told by the printer's name, while a printer that is
  // away gets the general message with its address.
  expect(toasts).toEqual([
    'Bar: the printer is out of paper',
    `Please check your printer configuration for this IP : ${bar}`,
    'Printer Connected Successfully',
  ])
  expect(store.getState().user).toMatchObject({
    printerConnecting: false,
    printerList: { [bar]: { isConnected: true } },
  })
})

test('what is empty in the list of late slips is left out, and a reply without a list empties it', async () => {
  const event = { event_data: { printing_id: 'e1' } }
  const counter = { printer_id: 'hot', counter_name: 'Hot Kitchen' }
  const itr_events = [null, { ...counter, printer_events: [event, null, {}] }, { ...counter, printer_id: 'bar' }]
  // Orders without an id, rounds without a number and counters without events are dropped, but an
  // order that lacks just its rounds stays with an empty list.
  late.data = [{}, { order_id: 'o1', itrData: [{}, null, { itr: 2, itr_events }] }, { order_id: 'o2' }, null]
  await vi.advanceTimersByTimeAsync(30_000)
  expect(store.getState().dashboard.delayPrintEventsArr).toEqual([
    { order_id: 'o1', itrData: [{ itr: 2, itr_events: [{ ...counter, printer_events: [event] }] }] },
    { order_id: 'o2', itrData: [] },
  ])
  late.data = null
  await vi.advanceTimersByTimeAsync(30_000)
  expect(store.getState().dashboard.delayPrintEventsArr).toEqual([])
})

test('of two printers that are asked about, both answers are told, and the first one ends the asking', async () => {
  for (const payload of [till, bar]) {
    store.dispatch({ type: ActionTypes.SET_PRINTER_IP_FOR_RETRY, payload })
    store.dispatch({ type: ActionTypes.SET_PRINTER_CONNECTING, payload: true })
  }
  const asking: boolean[] = []
  // Notes at each toast whether the asking still goes on. The toast comes before the flag is
  // cleared, so the first answer sees true and the second one false.
  const told = vi.spyOn(toasts, 'push').mockImplementation(() => asking.push(store.getState().user.printerConnecting))
  await vi.advanceTimersByTimeAsync(0)
  told.mockRestore()
  expect(asking).toEqual([true, false])
})
