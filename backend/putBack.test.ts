/*
 * Runs a real backend on a temporary folder, closes it, changes the folder as `changes` describes,
 * starts it again and checks whether a restore was noticed. Print events, order numbers, device
 * codes and the answers to a syncing device are the evidence. The tests share one backend and one
 * folder, so each inherits the data that earlier ones left. `restartAfter` replaces `backend`, so
 * its pool has to be read anew after each restart.
 */
import { on } from 'node:events'
import { chmodSync, cpSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import WebSocket from 'ws'
import { freePorts } from '../e2e/system'
import { nextDeviceCode } from '../src/common/deviceCode'
import type { News, ServerMessage } from '../src/database/engine/sync/protocol'
import { order_detail, restaurant_device } from '../src/database/schema'
import { startBackend } from './main'
import { openCharge } from './payments/charges'
import { takeGuestOrder } from './sample/guestOrder'
import { dapurPandan } from './sample/houses/dapurPandan'
import { addPrintEvent } from './services/printEvents'
import { readAsServer, writeAsServer } from './sync'

const cwd = mkdtempSync(join(tmpdir(), 'put-back-'))
const port = await freePorts(10)
const start = () => startBackend({ port, printerPort: port + 2, dataDir: join(cwd, 'data') })
let backend: Awaited<ReturnType<typeof start>>

beforeAll(async () => {
  backend = await start()
})

afterAll(async () => {
  // There is no backend to close if the first start failed.
  await backend?.close()
  rmSync(cwd, { recursive: true })
})

const pathOf = (name: string) => join(cwd, name)
const remove = (name: string) => rmSync(pathOf(name), { recursive: true, force: true })
const move = (from: string, to: string) => renameSync(pathOf(from), pathOf(to))
const copy = (from: string, to: string) =>
  cpSync(pathOf(from), pathOf(to), { recursive: true, preserveTimestamps: true })
/**
 * Relative to a data folder, so that it names the same file in `data` and in `copy`.
 */
const control = 'postgres/cluster/global/pg_control'

/** What owners and their programs do to the data while the system is closed. */
const changes = {
  copying() {
    remove('copy')
    copy('data', 'copy')
  },
  'moving there and back'() {
    // Renaming keeps the files themselves, and the first test expects that this does not count as
    // a restore.
    move('data', 'old')
    move('old', 'data')
  },
  'other rights'() {
    for (const path of readdirSync(pathOf('data'), { recursive: true })) chmodSync(pathOf(`data/${path}`), 0o777)
  },
  'moving a copy into its place'() {
    remove('data')
    move('copy', 'data')
  },
  'copying a copy back'() {
    remove('data')
    copy('copy', 'data')
  },
  // As rsync does it in a folder that is still there.
  'replacing its files'() {
    // The content and timestamps stay the same, but a new file takes the place of the old one.
    copy(`data/${control}`, 'new')
    move('new', `data/${control}`)
  },
  'a snapshot of the whole machine'() {
    // Needs an earlier `copying`. The old bytes are read first, because the copy then loses its
    // control file. The live control file is set aside while the rest of the folder is replaced,
    // and comes back to be overwritten with the old bytes. So all content is old, yet this file is
    // still the same one. The copy stays incomplete until the next `copying`.
    const bytes = readFileSync(pathOf(`copy/${control}`))
    remove(`copy/${control}`)
    move(`data/${control}`, 'same file')
    changes['copying a copy back']()
    move('same file', `data/${control}`)
    writeFileSync(pathOf(`data/${control}`), bytes)
  },
}

/**
 * The changes run in the given order while nothing has the folder open. Without names it is a
 * plain restart.
 */
async function restartAfter(...names: (keyof typeof changes)[]) {
  await backend.close()
  for (const name of names) changes[name]()
  backend = await start()
}

// Cases that put a copy back make it first, since `copy` is missing at the beginning and moving it
// uses it up.
test.each<[boolean, (keyof typeof changes)[]]>([
  [false, ['copying']],
  [false, ['moving there and back']],
  [false, ['other rights']],
  [true, ['copying', 'moving a copy into its place']],
  [true, ['copying', 'copying a copy back']],
  [true, ['replacing its files']],
])('what waited for its printer may be on paper: %s after %j', async (mayBePrinted, happened) => {
  const event = { restaurant_id: '1201', printer_id: 'master' } as Parameters<typeof addPrintEvent>[1]
  // Added before the copy is made, so the event is also in the data that is put back and can be
  // marked there.
  const id = await addPrintEvent(backend.pool, event)
  await restartAfter(...happened)
  const { rows } = await backend.pool.query('select event from print_events where printing_id = $1', [id])
  // An event without the mark counts as false.
  expect(rows[0].event.may_be_printed === true).toBe(mayBePrinted)
})

test('after a restore no order and no new device gets a number or a code that was given since the copy was made', async () => {
  const { id } = dapurPandan
  const giveOut = async () => {
    const { order_seq, order_no } = await takeGuestOrder(backend.pool, dapurPandan, false)
    const udc = nextDeviceCode(await readAsServer(backend.pool, id, restaurant_device))
    // The next code is worked out from the stored devices, so this one must be stored before
    // another is asked for.
    await writeAsServer(backend.pool, id, (edit) => void edit.create(restaurant_device, { restaurant_id: id, udc }))
    return [order_seq, order_no, udc]
  }
  await restartAfter('copying')
  // Two rounds give six values that the copy has never heard of; the round after the restore may
  // repeat none of them.
  const given = [await giveOut(), await giveOut()].flat()
  await restartAfter('moving a copy into its place')
  expect((await giveOut()).filter((each) => given.includes(each))).toEqual([])
})

test('a snapshot of the whole machine lies where the data lay, and is noticed by the first device that knows more', async () => {
  const { id, login } = dapurPandan
  const reply = await fetch(`http://127.0.0.1:${port}/api/auth/login`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ login_email: login.email, password: login.password }),
  })
  const { realm_token: token } = await reply.json()
  /** What the server answers to a device that has heard it so far. */
  const follow = async (cursor: string | null) => {
    const socket = new WebSocket(`ws://127.0.0.1:${port}/sync`)
    socket.on('open', () =>
      socket.send(
        JSON.stringify({ kind: 'follow', token, device: 'till', cursor, wanted: {}, missing: ['rd'], unsent: [] }),
      ),
    )
    // The iterator queues messages, so none is lost before the loop asks for it.
    const answers = on(socket, 'message')
    for await (const [data] of answers) {
      const message: ServerMessage = JSON.parse(String(data))
      // Clock messages don't answer the question; the first message of another kind does.
      if (message.kind === 'clock') continue
      socket.close()
      return message
    }
  }
  // Reads `waiting`, which is declared further down, so it can be called only after that event was
  // added.
  const isMadeUpFor = async () => {
    const { rows } = await backend.pool.query('select event from print_events where printing_id = $1', [waiting])
    return [rows[0].event.may_be_printed === true, (await readAsServer(backend.pool, id, restaurant_device)).length]
  }
  const event = { restaurant_id: id, printer_id: 'master' } as Parameters<typeof addPrintEvent>[1]
  const waiting = await addPrintEvent(backend.pool, event)
  const [, devices] = await isMadeUpFor()
  const orders = await readAsServer(backend.pool, id, order_detail, { order_status: 3 })
  await restartAfter('copying')
  // A guest may have paid it, and its till alone can tell staff.
  const orderIds = orders.map(({ order_id }) => order_id!)
  // Opened after the copy was made, so the data put back knows nothing of this charge.
  expect(await openCharge(backend.pool, { restaurant: id, way: 'terminal', orderIds })).toMatchObject({ state: 'open' })
  // This cursor too is newer than the copy, which is what gives the restore away later.
  const heard = await follow(null)
  await restartAfter('a snapshot of the whole machine')
  // The start alone notices nothing: the print is unmarked and no device was added.
  expect(await isMadeUpFor()).toEqual([false, devices])
  // Each device is told to reset, but the making up happens once: with 5 devices before, there are
  // 6 in all three rounds, also after another restart.
  for (const device of ['first', 'second', 'some days later']) {
    if (device === 'some days later') await restartAfter()
    expect(await follow((heard as News).cursor)).toMatchObject({ kind: 'reset', recovers: true })
    expect(await isMadeUpFor()).toEqual([true, Number(devices) + 1])
  }
})

test('an old copy that is put back is no idle restaurant: the evening comes from the tills, not from new guests', async () => {
  onTestFinished(() => void vi.useRealTimers())
  const ordersAfter = async (hours: number, ...happened: (keyof typeof changes)[]) => {
    // Only `Date` is faked; real timers go on, as the backend and its sockets need them.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + hours * 3600_000 })
    await restartAfter(...happened)
    return (await readAsServer(backend.pool, dapurPandan.id, order_detail)).length
  }
  const before = await ordersAfter(0)
  expect(await ordersAfter(4, 'copying', 'moving a copy into its place')).toBe(before)
  // Its first start may have failed, or no till has been there yet.
  expect(await ordersAfter(0)).toBe(before)
  // Four more hours without a restore do bring new orders, so the equal counts above come from the
  // restore and not from a sample that stands still.
  expect(await ordersAfter(4)).toBeGreaterThan(before)
})
