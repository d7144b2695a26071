/*
 * Runs `openSyncSocket` on a pretended line and a fake clock, and checks when it opens or gives
 * up. The mocks read `line` once, as a question or a socket begins, so changing it midway affects
 * only what begins later.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

/** How the line is: silent, or with so many milliseconds until an answer. */
let line: 'cut' | number
const sockets: { onopen?(): void; close(): void }[] = []

vi.mock('./timers')
vi.mock('./deviceKey', () => ({ deviceKey: { asProtocols: () => [] } }))
vi.mock('./host', () => ({
  throughHost: (url: string) => url,
  serviceAnswers: (_: string, signal: AbortSignal) =>
    new Promise((answer) => {
      signal.addEventListener('abort', () => answer(null))
      if (line !== 'cut') setTimeout(answer, line, true)
    }),
}))
vi.stubGlobal(
  'WebSocket',
  class {
    onopen?(): void
    constructor() {
      sockets.push(this)
      if (line !== 'cut') setTimeout(() => this.onopen?.(), 2 * line)
    }
    /**
     * Fires no `onclose`, so `closed` can only come from `openSyncSocket` itself.
     */
    close() {}
  },
)
const { openSyncSocket } = await import('./syncSocket')

beforeEach(() => {
  vi.useFakeTimers()
  sockets.length = 0
})
afterEach(() => void vi.useRealTimers())

/** Resolves to the seconds that it took to open, or to be given up. */
async function call(): Promise<{ opened?: number; closed?: number }> {
  // Handed out still empty; the callbacks fill it as the test moves the clock.
  const outcome: { opened?: number; closed?: number } = {}
  const begun = Date.now()
  const seconds = () => Math.round((Date.now() - begun) / 1000)
  openSyncSocket('ws://server', {
    onOpen: () => (outcome.opened = seconds()),
    onMessage() {},
    onClose: () => (outcome.closed = seconds()),
  })
  return outcome
}

test.each([0, 6, 10, 20])('a line on which each answer takes %i seconds opens', async (delay) => {
  line = delay * 1000
  const outcome = await call()
  await vi.advanceTimersByTimeAsync(100_000)
  // With 20 s the question is answered at 20 and the socket opens at 60, within its patience of 3
  // + 4 × 20 = 83 s.
  expect(outcome).toEqual({ opened: 3 * delay })
})

test.each([5, 30, 59, 180])('a line that was silent for %i seconds opens within three', async (seconds) => {
  line = 'cut'
  const outcome = await call()
  await vi.advanceTimersByTimeAsync(seconds * 1000)
  // After 5 s of silence, the question asked at 6 s is answered and the socket opens at 6.3 s.
  line = 100
  await vi.advanceTimersByTimeAsync(3000)
  expect(outcome.opened).toBeGreaterThanOrEqual(seconds)
  expect(outcome.closed).toBeUndefined()
})

test('a line that is cut again while it opens is soon given up', async () => {
  line = 100
  const outcome = await call()
  await vi.advanceTimersByTimeAsync(50)
  line = 'cut'
  await vi.advanceTimersByTimeAsync(5000)
  // The answer still comes at 0.1 s, then the socket gets 3 + 4 × 0.1 = 3.4 s: 3.5 s in all,
  // rounded to 4.
  expect(outcome).toEqual({ closed: 4 })
})
