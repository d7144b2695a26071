/**
 * Tills that work against the sample back end, which runs while the tests of the importing file do.
 * Import it before anything else of the app: what has been loaded already keeps the browser's platform.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, vi } from 'vitest'
import { WebSocket } from 'ws'
import { startBackend } from '../../../backend/main'
import { freePorts } from '../../../e2e/system'
import { Config } from '../../common/config'
import { openRecordFile } from '../../platform/recordFiles'
import type { SocketListener } from '../../platform/syncSocket'
import { ActionCreators as action, storedSession } from '../../store'
import * as command from '../../store/commands'
import { openRealm } from '../engine/openRealm'
import { restaurantSubscriptions } from '../restaurantSubscriptions'
import { menu_items, oc, order_billing, order_detail, SyncedSchemas, type Order } from '../schema'
import { settleBills } from '../settleBills'
import { paidCopy, splitCopies, type PaymentTerms } from './bills.fixture'
import { settled, workAt } from './counter.fixture'

// Vitest lifts these calls above the imports, so the app's modules meet the mocks when they first
// load.
vi.mock('../../platform/device')
vi.mock('../../platform/recordFiles')
vi.mock('../../platform/storage')
vi.mock('../../platform/protectedStore')
vi.mock('../../platform/timers')
vi.mock('../../platform/toast')
// Addresses pass through unchanged and the line always counts as open, so requests go straight to
// the sample back end.
vi.mock('../../platform/host', () => ({ throughHost: (url: string) => url, lineIsOpen: async () => true }))
vi.spyOn(console, 'warn').mockImplementation(() => {})

const dataDir = mkdtempSync(join(tmpdir(), 'evening-'))
export let backend: Awaited<ReturnType<typeof startBackend>>
let session: { token: string; realm_token: string; user_id: string; hq_id: string }
/**
 * Filled by openDevice and shared by all helpers below: inStep and apart go through it unless told
 * otherwise, and the clean-up closes what it holds.
 */
const devices: Device[] = []

beforeAll(async () => {
  const port = await freePorts(8)
  backend = await startBackend({ port, dataDir, printerPort: port + 2 })
  const reply = await fetch(`${Config.baseUrlNest}api/auth/login`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ login_email: 'aisyah@dapurpandan.example', password: 'nasi-lemak' }),
  })
  // openDevice reads this session, so it can only be called once this hook is done. The login
  // token goes into storage for the app's own requests, while the realm gets its separate
  // realm_token.
  session = await reply.json()
  await storedSession.write(JSON.stringify({ loggedInToken: session.token }))
})

afterAll(async () => {
  // Devices close before the back end they talk to, and the directory goes last, when the server
  // no longer needs it. The back end may be undefined if its start has failed.
  for (const device of devices.splice(0)) device.close()
  await backend?.close()
  rmSync(dataDir, { recursive: true, force: true })
})

/** A device in sync with the server, which can lose its network and find it again. */
export async function openDevice(code: string) {
  let isOnline = true
  let line: WebSocket | null = null
  const openSocket = (listener: SocketListener) => {
    if (!isOnline) {
      // The refusal is reported in a later task, so that the caller already holds the returned
      // socket when it hears of the close.
      setTimeout(listener.onClose)
      return { send() {}, close() {} }
    }
    const socket = new WebSocket(Config.syncUrl)
    // Keeps the newest socket within reach of goOnline, which has to cut it.
    line = socket
    socket.on('open', listener.onOpen)
    socket.on('message', (data) => listener.onMessage(String(data)))
    socket.on('close', listener.onClose)
    // Without a listener Node would throw on an error event and end the test run. The close event
    // that follows is enough for the realm.
    socket.on('error', () => {})
    return socket
  }
  const profile = { restaurant_id: '1201', user_id: String(session.user_id) }
  const realm = await openRealm({
    path: code,
    schema: SyncedSchemas,
    token: session.realm_token,
    settle: settleBills,
    openFile: openRecordFile,
    openSocket,
    events: () => ({
      onError() {},
      onLoggedOut() {},
      onDiskFailure() {},
      onBeforeReset() {},
      onAfterReset() {},
      onResetFailed() {},
      onProgress() {},
    }),
  })
  await realm.subscribe(restaurantSubscriptions(profile.restaurant_id, String(session.hq_id)))
  const device: Device = Object.assign(workAt(realm, profile, code), {
    goOnline(value: boolean) {
      // The flag turns before the socket is cut, so an attempt to connect again straight after
      // finds the network gone. Terminating skips the closing handshake, as a lost network would.
      isOnline = value
      device.store.dispatch(action.checkInternet(value))
      if (!value) line?.terminate()
    },
  })
  devices.push(device)
  await settled()
  return device
}
export type Device = ReturnType<typeof workAt> & { goOnline(value: boolean): void }

/**
 * Tries again every 10 ms for up to 10 seconds. The thrown error makes waitFor go on, and its text
 * shows the condition that was never met.
 */
export const until = (condition: () => unknown) =>
  vi.waitFor(
    () => {
      if (!condition()) throw new Error(`Not yet: ${condition}`)
    },
    { timeout: 10_000, interval: 10 },
  )

/** Once the server has all that a till has written, and the till the server's answer. */
export async function caughtUp(till: Pick<Device, 'realm'>): Promise<void> {
  // A record made just for this serves as a mark: when the server has confirmed it, what the till
  // wrote earlier is taken to have arrived too.
  const mark = till.realm.write((edit) => edit.create(oc, { current_restaurant_id: '1201' })._id)
  await until(() => !till.realm.isUnconfirmed(oc, mark))
}

/** Once every till has what the others have written. */
export async function inStep(): Promise<void> {
  // Two rounds are needed. In the first, till A catches up before till C has sent its own changes;
  // in the second, A gets those as well.
  for (const till of [...devices, ...devices]) await caughtUp(till)
  await settled()
}

/** The tills work without a network; the first of them finds it again first. */
export async function apart(work: () => unknown, tills = devices): Promise<void> {
  // All tills lose the network before the work begins, so none of them can learn of another's
  // changes during it.
  for (const till of tills) till.goOnline(false)
  try {
    await work()
  } finally {
    // Also runs when the work throws, so that later tests don't start with tills cut off. Each
    // till catches up before the next one returns, which makes the order of the list the order in
    // which the server gets their changes.
    for (const till of tills) {
      till.goOnline(true)
      await caughtUp(till)
    }
  }
  await inStep()
}

/** A new guest, or one who is eating already, orders some dishes, the first twice; one tapped by mistake goes again. */
export async function takeOrder({ ask, store, realm }: Device, dishes: string[], addTo?: Order): Promise<string> {
  await ask(command.openCart)
  // N01 is the dish tapped by mistake. It is added last so that it can be found as the last line
  // and removed: two dishes give three lines, of which two stay, the first with its count raised.
  for (const item_code of [...dishes, 'N01']) {
    await ask(command.addDish, { dish: realm.objects(menu_items, { where: { item_code } }).records[0] })
  }
  const lines = store.getState().cartReducer.currentCart!.cart_items
  await ask(command.removeLine, { line: lines.at(-1)! })
  await ask(command.incrementLine, { line: lines[0] })
  await ask(command.placeOrder, { pax: 2, addTo })
  await ask(command.closeCart)
  // The id is read from the store after the order is placed, so callers get it for a new order and
  // for an addition alike.
  return store.getState().realmReducer.settleOrderID
}

export const orderOf = ({ realm }: Device, order_id: string) =>
  realm.objects(order_detail, { where: { order_id } }).records[0]
export const billOf = ({ realm }: Device, order_id: string) =>
  realm.objects(order_billing, { where: { order_id } }).records[0]

export const copiesOf = (device: Device, id: string) => ({ order: orderOf(device, id), bill: billOf(device, id) })

/**
 * The payment is built on the bill as this till has it now, so a till without a network pays on
 * its own, possibly older, copy.
 */
export function pay(device: Device, id: string, paymentId: string, terms: PaymentTerms = {}, isCash = true) {
  const { order, bill } = copiesOf(device, id)
  return device.ask(command.addPayment, { order, bill: paidCopy(bill, paymentId, terms), isCash })
}

export const split = (device: Device, id: string, had: Record<string, number[]>) =>
  device.ask(command.saveSplit, splitCopies(copiesOf(device, id), had))
