/*
 * Tests both hosts from the outside: real store, bridge and alerts, with the platform, the
 * network, the database and the printers replaced. A test starts a host, posts messages as the
 * page would, moves the fake clock and compares what was seen. The mocks write to one shared
 * record in the order of events, so a test can check the order as well as the content.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { AppConstants } from '../common/appConstants'
import type { PageEvents } from '../platform/pageFrame'
import { storage } from '../platform/storage'
import type { PrintOutcome } from '../print/printRecords'
import { changeSession } from '../shared/changeSession'
import { ActionCreators, configureStore, storedSession } from '../store'
import { createEmbeddedHost } from './embeddedHost'
import type { Host } from './hostedPage'
import { createHostedPage, startHosting } from './hosting'
import { createStandAloneHost } from './webMode/standAloneHost'

/**
 * Vitest moves the `vi.mock` calls above the imports, so what their factories use must be hoisted
 * with them.
 */
const outside = vi.hoisted(() => ({
  /** Everything that the page, the staff and the printers got, in its order. */
  seen: [] as string[],
  replies: {} as Record<string, object | (() => object)>,
  bodies: {} as Record<string, object>,
  outcome: {},
  events: {} as PageEvents,
  reports: [] as string[],
}))
const see = (what: string) => void outside.seen.push(what)
/**
 * Picks entries by their first word, such as "print" or "open", when the rest of the record
 * doesn't matter.
 */
const seen = (start: string) => outside.seen.filter((what) => what.startsWith(start))

vi.mock('../platform/timers')
vi.mock('../platform/storage')
vi.mock('../platform/protectedStore')
vi.mock('../platform/toast', () => ({ showToast: (text: string) => see(`toast ${text}`) }))
vi.mock('../platform/window', () => ({ restartApp: () => see('restart') }))
vi.mock('../platform/deviceIdentifier', () => ({ getOrCreateDeviceIdentifier: async () => 'tablet-1' }))
// The address decides the result: "lost" throws, one that ends in 9100 answers, and any other is
// reached without success.
vi.mock('../platform/printer', () => ({
  async connectToPrinter(ip: string) {
    if (ip === 'lost') throw new Error('No host')
    return ip.endsWith('9100')
  },
}))
// The rest of the module stays real; of the reports only the names are kept.
vi.mock('../analytics', async (load) => {
  const report = (name: string) => void outside.reports.push(name)
  return { ...(await load<object>()), jitsuEvent: report, jitsuFailure: report }
})
vi.mock('../platform/notifications', () => ({
  askForNotifications: () => () => {},
  showNotification: async (text: string) => see(`note ${text}`),
}))
// The function returned ends the sound, so the record shows when a sound stops as well as when it
// starts.
vi.mock('../platform/sound', () => ({
  playSound(name: string, repeats: boolean) {
    see(`sound ${name} ${repeats ? 'on and on' : 'once'}`)
    return () => see('sound off')
  },
  watchSoundBlock: () => () => {},
}))
vi.mock('../platform/pageFrame', () => ({
  clearPageCache: async () => {},
  createPageFrame: (events: PageEvents) => {
    // Kept so that `send` can play the page and call the handlers that the host has registered.
    outside.events = events
    return {
      // The address is cut at "rn=", so the expected texts needn't contain what comes after it.
      open: (url: string) => see(`open ${url.split('rn=')[0]}`),
      post: (record: object) => see(`post ${JSON.stringify(record)}`),
      reload: () => see('reload'),
      clearLocalStorage() {},
    }
  },
}))
// The log-out of the sync service never settles here, so only a time limit can get past it.
vi.mock('../database', () => ({ realmLogout: () => new Promise(() => {}), untilNothingIsLeft: async () => {} }))
vi.mock('../database/syncUser', () => ({ currentSyncUser: async () => ({}) }))
vi.mock('../net', () => {
  async function ask(address: string, body: object) {
    outside.bodies[address] = body
    // A reply may be a function, which runs at the moment of the request and can make something
    // happen while it is under way. An address without a reply answers with status 0.
    const reply = outside.replies[address]
    return { data: (typeof reply === 'function' ? reply() : reply) ?? { status: 0 } }
  }
  // All the ways to ask share one table, so `replies` and `bodies` are found by address, whatever
  // the method.
  return { apisRequest: ask, apisRequestGet: ask, apisRequestPut: ask, apiClient: { post: ask } }
})
vi.mock(import('../print/printRecords'), async (load) => ({ ...(await load()), printRecords: printing('new') }))
vi.mock('../print/printConfig', () => {
  const OpenCashDrawer = async ({ dkick_code }: { dkick_code: string }) => see(`kick ${dkick_code}`)
  return {
    PrintConfig: { NewReceiptPrintFormat: printing('new'), OldReceiptFormat: printing('old'), OpenCashDrawer },
  }
})
function printing(format: string) {
  return async (records: readonly unknown[], request: object) => {
    // Print requests go into `bodies` too, under "new" or "old" instead of an address.
    outside.bodies[format] = request
    // An array in a template is joined with commas, so ['e1'] is seen as "print new e1".
    see(`print ${format} ${records}`)
    return outside.outcome as PrintOutcome
  }
}

let stop = () => {}
/**
 * Even with 0 ms this lets promises that are already settled run on, which is why `send` and
 * `start` end with it.
 */
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms)
const send = (message: unknown) => (outside.events.onMessage!(JSON.stringify(message)), pass())
const ok = (data: unknown) => ({ statusCode: 200, success: true, data })

async function start(host: Host, restaurant_settings = {}) {
  const store = configureStore()
  // The session is in the store before hosting begins, so the host starts at once. Restaurant 7 is
  // the one that the address of the active printers names further down.
  changeSession(store, { loggedInToken: 'first', loggedInUser_Details: { restaurant_id: 7, restaurant_settings } })
  stop = startHosting(createHostedPage(store, host, () => {}))
  await pass()
  return store
}

// Fake timers come first, so that the timers a host sets are under the test's control. The record
// is refilled, not replaced, because the mocks hold on to the same object.
beforeEach(() => {
  vi.useFakeTimers()
  const outcome = { printed: true, isTold: true, failedPrinters: [] }
  Object.assign(outside, { seen: [], replies: {}, bodies: {}, outcome, reports: [] })
})
// Ends the followers and alerts of the last host, so that they don't write into the next test's
// record.
afterEach(() => stop())

describe('requests', () => {
  test('go on with the refreshed settings', async () => {
    await start(createEmbeddedHost())
    outside.replies = {
      'api/restaurant/details': ok({ settings: { print: { response_format: 0, cash_drawer: '5' } } }),
      'api/orders/billing/get_receipt_data.php': { status: 1, data: ['bill'] },
      'api/receipt/cash-mgt': ok(['slip']),
    }
    await send({ order_id: 'o1' })
    await send({ action: 'cash-out', restaurant_id: 7, txn_id: 't1' })
    // A list of codes opens the drawer; the bare number 27 does not, so one kick is expected from
    // two messages.
    for (const dkick_code of [[27, 112], 27]) await send({ action: 'dkick', dkick_code, printerName: 'p' })
    // This refresh brings no settings. The bill after it must still print in the old format, as
    // the earlier ones stay in force.
    outside.replies['api/restaurant/details'] = ok({})
    await send({ order_id: 'o1' })
    // Prints are listed before kicks, whatever their order in time, because two filtered lists are
    // joined.
    const all = ['print old bill', 'print new slip', 'print old bill', 'kick 27,112']
    expect([...seen('print'), ...seen('kick')]).toEqual(all)
    expect(outside.bodies['api/receipt/cash-mgt']).toMatchObject({ printReceipt: 0, new_format: 1 })
  })

  // Format 0 leads to the old printing and 1 to the new one. The number 77 must arrive there as
  // the text "77".
  test.each([0, 1])('a page may number its print events (slips of format %i)', async (response_format) => {
    await start(createEmbeddedHost(), { print: { response_format } })
    await send({ action: 'new_print_format', print_data: ['slip'], printing_id: 77 })
    expect(outside.bodies[['old', 'new'][response_format]]).toMatchObject({ printing_id: '77' })
  })

  test('need the network, and odd messages do nothing', async () => {
    const store = await start(createEmbeddedHost())
    // The first three aren't objects with fields and end at the parser. "constructor" is no key of
    // a table, so it is treated as a request that nobody handles, and the last one has no slips to
    // print.
    for (const odd of [null, 7, [], { action: 'constructor' }, { action: 'new_print_format' }]) await send(odd)
    store.dispatch(ActionCreators.checkInternet(false))
    await send({ action: 'sectionsPrinters' })
    // The first entry is from the start. Offline, the request for the printers section gives a
    // toast and opens nothing.
    expect(outside.seen).toEqual(['open orders?', 'toast Please check your internet connection & try again'])
  })

  test('a log-out waits 3 s for a silent sync service, and a late refresh brings no session back', async () => {
    const store = await start(createEmbeddedHost())
    await storage.set('pineLabPaymentInfo', '[{"orderId":"a","transactionId":"t","mergedOrderArr":[]}]')
    // The log-out arrives while the refresh is still being answered, so the settings come back to
    // a session that is already ending.
    outside.replies['api/restaurant/details'] = () => (void send({ action: 'logout' }), ok({ settings: {} }))
    await send({ action: 'dkick', dkick_code: '27' })
    await pass(3000)
    // No kick is listed: the request that waited for the refresh isn't carried out after the
    // log-out.
    expect(outside.seen).toEqual(['open orders?', 'restart'])
    expect([await storedSession.read(), await storage.get('pineLabPaymentInfo')]).toEqual([null, null])
    // A guest's card would pay it, and nobody here would wait for the money.
    expect(outside.bodies[AppConstants.pineLabCancelPayment]).toMatchObject({ transaction_number: 't' })
    expect(store.getState().realmReducer.initiateRealmLogout).toBe(true)
  })
})

// The request opens the section with its tab. "Dashboard" opens no address but clears the tab, so
// the return to the section opens it without one. Permissions follow the two section addresses,
// not the first one.
test('the embedded page follows the side menu, and a tab lasts while its section does', async () => {
  const store = await start(createEmbeddedHost())
  await send({ action: 'sectionsPrinters', tabUrl: 'tab=2' })
  for (const title of ['Dashboard', 'Sections & Printers']) store.dispatch(ActionCreators.setNavigation(title))
  expect(seen('open')).toEqual(['open orders?', 'open section-counters?tab=2&', 'open section-counters?'])
  expect(seen('post')).toEqual(['post {"user_permissions":[]}', 'post {"user_permissions":[]}'])
})

// The first look only stores the version, as there is nothing to compare it with. The last case
// needs the parts compared as numbers: as texts, "1.10.0" would come before "1.9.0".
test.each([
  [null, '1.9.0', 0],
  ['1.9.0', '1.9.0', 0],
  ['1.9.0', '1.10.0', 1],
])('a back office that was %s and is %s reloads %i times', async (known, version_no, reloads) => {
  // Set or removed explicitly, so that the result doesn't depend on what an earlier test stored.
  await (known ? storage.set('partnerFEVersion', known) : storage.remove('partnerFEVersion'))
  outside.replies['api/repo-version/partner'] = ok({ version_no })
  await start(createEmbeddedHost())
  expect([seen('reload').length, await storage.get('partnerFEVersion')]).toEqual([reloads, version_no])
})

// Order "a" sounds from the start and "b" waits. At 4000 ms "a" is accepted and "b" begins; 4999
// ms later it still sounds, because its 5000 ms count from its own start and not from its arrival.
// The second message for "a" adds no alert.
test('an alert lasts from when it first sounds, and an acceptance ends only its own', async () => {
  const store = await start(createEmbeddedHost(), { sounds: { repeat: 1, timeout: 5000, selected: 'sound2.wav' } })
  const accept = (order_id: string, itr: number) =>
    store.dispatch(ActionCreators.setOrderActionListenerInfo({ order_id, itr, status: 'order_accepted' }))
  for (const order_id of ['a', 'a', 'b']) await send({ action: 'order_created', order_id, data: { itr: 1 } })
  expect(seen('note')).toContain('note New Order Received')
  // Forgets the first sound, so the lists below begin with what the acceptance does.
  outside.seen = []

  await pass(4000)
  // The wrong `itr`: the alert of "a" has 1, so nothing may stop.
  accept('a', 2)
  expect(outside.seen).toEqual([])
  accept('a', 1)
  await pass(4999)
  expect(outside.seen).toEqual(['sound off', 'sound sound2 on and on'])
  await pass(20_000)
  expect(outside.seen).toEqual(['sound off', 'sound sound2 on and on', 'sound off'])
})

// The table's call sounds once and leaves the ringing alone. Declining "b" takes it out while it
// waits, so accepting "a" gives silence and not the next alert.
test('an order rings through the call of a table, until another device has answered it', async () => {
  await start(createStandAloneHost('root'), { sounds: { repeat: 1 } })
  const tell = (action: string, order_id: string) => send({ action, order_id, data: { itr: 1 } })
  for (const order_id of ['a', 'b']) await tell('order_created', order_id)
  await send({ action: 'table_notification', data: { table_no: 3 } })
  await tell('order_declined', 'b')
  expect(seen('sound')).toEqual(['sound sound3 on and on', 'sound sound3 once'])
  await tell('order_accepted', 'a')
  expect(seen('sound').slice(2)).toEqual(['sound off'])
})

describe('web mode', () => {
  const global = { print_v2_enabled: 1, print_v2_from_web_online: 0 }

  test('fetches events for the printers that answer, and prints again only what did not come out', async () => {
    const event = (printing_id: string) => ({ event_data: { printing_id }, print_data: [printing_id] })
    // Only the master's address answers. The bar's doesn't, and the last one has no address at
    // all.
    outside.replies['api/restaurant/active-printers/7'] = ok({ master: '10.0.0.1:9100', bar: '10.0.0.2:1', eod: '' })
    // Entries that are null or empty must not keep the event after them from being printed.
    outside.replies['api/print/fetch'] = ok([null, {}, event('e1')])
    await start(createStandAloneHost('root'), { global })
    await pass(7000)
    // "e1" is offered a second time, but it has already come out and must not be printed again.
    outside.replies['api/print/fetch'] = ok([event('e1'), event('e2')])
    // Now a print fails: "e2" is tried and stays due until the outcome changes two lines below.
    outside.outcome = { printed: false, isTold: true, failedPrinters: [] }
    await pass(4000)
    outside.outcome = { printed: true, isTold: true, failedPrinters: [] }
    await pass(15_000)
    // "e2" appears twice, for the failed try and the good one, and no third time in the rest of
    // the 15 s.
    expect(seen('print')).toEqual(['print new e1', 'print new e2', 'print new e2'])
    // Events are asked for only on behalf of the printer that answered.
    expect(outside.bodies['api/print/fetch']).toMatchObject({ printer_ids: ['master'], device_uid: 'tablet-1' })
    expect(seen('post')).toContain('post {"ip":"10.0.0.2:1","action":"printer_status","printer_status":0}')
  })

  test('reports a printer that could not be asked, and print settings that are not there', async () => {
    await start(createStandAloneHost('root'))
    await send({ action: 'printer_status', ip: 'lost' })
    await pass(3000)
    // An attempt that throws is told to the page with status 0, the same as a printer that doesn't
    // answer.
    expect(seen('post')).toEqual(['post {"ip":"lost","action":"printer_status","printer_status":0}'])
    await send({ action: 'new_print_format', print_data: ['a'] })
    // Without print settings the slip still comes out, in the new format, and the lack of them is
    // reported.
    expect(seen('print')).toEqual(['print new a'])
    expect(outside.reports).toEqual(expect.arrayContaining(['PRINT_V2_ERROR', 'PRINT_FORMAT']))
  })

  test('takes a new token without a reload, and prints slips that come together at once', async () => {
    const store = await start(createStandAloneHost('root'))
    // The prefix "Bearer " must be gone from the token that the store keeps.
    await send({ action: 'staffAuthTokenUpdate', authorizationToken: 'Bearer second' })
    await send({ action: 'init_print_queue' })
    // The second slip is sent without waiting for the first; both must come out, in the order they
    // were sent.
    await Promise.all(['a', 'b'].map((slip) => send({ action: 'new_print_format', print_data: [slip] })))
    expect([store.getState().user.loggedInToken, ...seen('open'), ...seen('print')]).toEqual([
      'second',
      'open orders?',
      'print new a',
      'print new b',
    ])
  })
})
