/*
 * Opens a database against an in-memory socket and checks two things: which time new ids carry
 * when the device's clock is wrong, and which progress is shown when a download breaks off. The
 * helper keeps the listener passed to the socket, so a test can play the service's messages or
 * close the connection. Both tests use the path 'device', so what one stores is there for the
 * next.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { deleteRecordFile, openRecordFile } from '../platform/recordFiles'
import type { SocketListener } from '../platform/syncSocket'
import { openRealm } from './openRealm'
import { objectIdAt } from './schema/objectId'
import type { News } from './sync/protocol'
import { everything, order, smallRestaurant } from './sync/restaurant.fixture'

vi.mock('../platform/recordFiles')
vi.mock('../platform/timers')
vi.mock('../platform/host', () => ({}))

const day = 24 * 3600_000
const today = Date.parse('2026-12-21T20:00:00Z')
afterEach(() => void vi.useRealTimers())

let listener: SocketListener
const onProgress = vi.fn()

/** A device that hears one thing from the service, or nothing. */
async function open(news?: News) {
  const realm = await openRealm({
    path: 'device', schema: smallRestaurant, token: '', settle() {}, openFile: openRecordFile,
    openSocket: (given) => ((listener = given), { send() {}, close() {} }),
    events: () => ({
      onError() {}, onLoggedOut() {}, onDiskFailure() {}, onBeforeReset() {}, onAfterReset() {}, onResetFailed() {}, onProgress,
    }),
  })
  // Not awaited, because the news that may answer it is only handed over on the next line.
  void realm.subscribe(everything)
  if (news) listener!.onMessage(JSON.stringify(news))
  return realm
}

// The numbers are the clock's error in the first and in the second session.
test.each([
  ['was days ahead and is set right', 3 * day, 0],
  ['is days behind', -3 * day, -3 * day],
  ['falls back with an empty battery', 0, -700 * day],
])('writes into today when the clock %s, also before it hears the service again', async (_, first, later) => {
  vi.useFakeTimers({ now: today + first })
  const complete = Object.fromEntries(smallRestaurant.map(({ name }) => [name, '']))
  const realm = await open({ kind: 'news', cursor: '1', time: today, units: [], confirmed: [], complete, progress: 1 })
  const write = (opened: typeof realm) => opened.write((edit) => edit.create(order, {})._id)
  const ids = [write(realm)]
  await vi.advanceTimersByTimeAsync(1)
  realm.close()

  // The second session hears no news, so only what the first one stored can correct its clock.
  vi.setSystemTime(today + later)
  ids.push(write(await open()))
  for (const id of ids) expect(id > objectIdAt(today - 1000) && id < objectIdAt(today + day)).toBe(true)
})

test('a first download that breaks off counts as not begun, so that staff can turn back', async () => {
  // Clears what the test above stored under the same path.
  await deleteRecordFile('device')
  await open({ kind: 'news', cursor: '1', time: Date.now(), units: [], confirmed: [], complete: {}, progress: 0.5 })
  expect(onProgress).toHaveBeenLastCalledWith(0.5)
  listener.onClose()
  expect(onProgress).toHaveBeenLastCalledWith(0)
})
