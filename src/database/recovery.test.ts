/*
 * Plays the events of device sync to the recovery and checks what becomes of the local file, the
 * session and the warnings to staff. File copies, restarts and analytics are mocked, and the
 * server's answer is stubbed per test, while the recovery, the session store and the troubles are
 * the real modules. A failed reset runs in a fixed order: the file is sent, deleted if the server
 * took it, the session removed, the app restarted. Waiting for the restart therefore means that
 * all earlier steps are over.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { jitsuEvent } from '../analytics'
import { copyRecordFile, deleteRecordFile } from '../platform/recordFiles'
import { restartApp } from '../platform/window'
import type { Realm } from './engine/realm'

vi.mock('../platform/recordFiles', () => ({
  copyRecordFile: vi.fn(async () => new Blob(['x'])),
  deleteRecordFile: vi.fn(),
}))
vi.mock('../analytics', async (load) => ({ ...(await load<object>()), jitsuEvent: vi.fn() }))
vi.mock('../platform/window', () => ({ restartApp: vi.fn() }))
vi.mock('../platform/host', () => ({
  fetchService: (url: string, options: RequestInit) => fetch(url, options),
}))
vi.mock('../platform/toast')
vi.mock('../platform/protectedStore')
vi.mock('../platform/storage')
vi.mock('../platform/timers')

const realm = { path: 'restaurant-1', close: vi.fn() } as unknown as Realm
let recovery: ReturnType<(typeof import('./recovery'))['recoveryOf']>
let storedSession: (typeof import('../store'))['storedSession']

beforeEach(async () => {
  vi.clearAllMocks()
  // The recovery remembers in module variables that a reset has run, and a second one is then
  // ignored. Fresh modules give each test an unused recovery.
  vi.resetModules()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  recovery = (await import('./recovery')).recoveryOf(realm)
  ;({ storedSession } = await import('../store'))
  await storedSession.write(JSON.stringify({ loggedInToken: 'secret' }))
})

const answer = (status: number, body: string) =>
  vi.stubGlobal(
    'fetch',
    vi.fn(async () => new Response(body, { status })),
  )

test('only reports an error before a reset, and after one that went well', async () => {
  answer(200, '{}')
  recovery.onError(new Error('passing'))
  recovery.onBeforeReset()
  recovery.onAfterReset([])
  recovery.onError(new Error('passing'))
  // Gives a wrongly started upload time to show itself, as nothing here could be polled for.
  await new Promise((resolve) => setTimeout(resolve, 10))
  expect(copyRecordFile).not.toHaveBeenCalled()
  expect(restartApp).not.toHaveBeenCalled()
})

test.each([
  ['deletes the file once the server has it', 200, '{"status":1}', 1],
  ['keeps the file when the server answers with an error', 500, '', 0],
  ['keeps the file when the body reports a failure', 200, '{"status":0}', 0],
])('%s', async (_, status, body, deletions) => {
  answer(status, body)
  recovery.onBeforeReset()
  recovery.onResetFailed()
  // Between the start of a reset and its success an error starts the recovery too. Here it is
  // already running, so there is still one upload and one restart.
  recovery.onError(new Error('another one, in the middle'))
  await expect.poll(() => restartApp).toHaveBeenCalledOnce()
  expect(realm.close).toHaveBeenCalledOnce()
  expect(fetch).toHaveBeenCalledOnce()
  // The token must be read before the session is removed, or the header would say "Bearer null".
  expect(vi.mocked(fetch).mock.calls[0][1]!.headers).toEqual({ Authorization: 'Bearer secret' })
  expect(deleteRecordFile).toHaveBeenCalledTimes(deletions)
  expect(await storedSession.read()).toBe(null)
})

test('tells of a file that it could not delete, and begins anew all the same', async () => {
  answer(200, '{}')
  vi.mocked(deleteRecordFile).mockRejectedValueOnce(new Error('Still open'))
  // Without a preceding onBeforeReset no database is kept, so none is closed here.
  recovery.onResetFailed()
  await expect.poll(() => restartApp).toHaveBeenCalledOnce()
  const error = expect.stringContaining('Still open')
  expect(vi.mocked(jitsuEvent).mock.calls).toEqual([['REALM_DELETE_FILE_ERROR', { error }]])
})

// A record without a patch counts as lost, and so does a changed pin; a patch of last_active_time
// alone does not. Three records thus give 2.
test.each([
  [
    'records of the back office that differ',
    [
      { type: 'menu_items', id: 'gone' },
      { type: 'restaurant_user', id: 'with a former PIN', patch: { pin: '1234' } },
      { type: 'rd', id: 'only shows signs of life', patch: { last_active_time: 5 } },
    ],
    2,
  ],
  ['nothing but dockets', [], 0],
])(
  'tells that the server has lost %s until somebody has read it, also after a restart',
  async (_, setBack, records) => {
    const { closeTrouble, openTroubles, tellOfLosses } = await import('./troubles')
    await tellOfLosses()
    expect(openTroubles()).toEqual([])
    recovery.onAfterReset(setBack)
    const lost = [{ name: 'recordsLost', records }]
    // The loss is noted without being awaited by the recovery, hence the poll.
    await expect.poll(openTroubles).toEqual(lost)
    await tellOfLosses()
    expect(openTroubles()).toEqual(lost)
    closeTrouble(openTroubles()[0])
    await tellOfLosses()
    expect(openTroubles()).toEqual([])
  },
)

test('a device that is full says so once, and again a quarter of an hour after somebody has read it', async () => {
  vi.useFakeTimers()
  const { closeTrouble, openTroubles } = await import('./troubles')
  const fail = () => recovery.onDiskFailure(new Error('QuotaExceededError'))
  fail()
  fail()
  expect(openTroubles()).toEqual([{ name: 'deviceFull' }])
  closeTrouble(openTroubles()[0])
  // Closing the warning doesn't end the pause: a failure right afterwards stays silent.
  fail()
  expect(openTroubles()).toEqual([])
  vi.advanceTimersByTime(15 * 60_000)
  fail()
  expect(openTroubles()).toEqual([{ name: 'deviceFull' }])
  vi.useRealTimers()
})
