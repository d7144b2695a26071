import { expect, onTestFinished, test, vi } from 'vitest'
import { applySettings } from '../common/config'

/** How the line is: silent, or with so many milliseconds until an answer. */
let line: 'cut' | number = 0

vi.mock('./timers')
vi.mock('./protectedStore')
vi.stubGlobal('window', new EventTarget())
vi.stubGlobal('navigator', { onLine: true })
vi.stubGlobal('location', { origin: 'http://till' })
vi.stubGlobal(
  'fetch',
  (_: string, { signal }: RequestInit) =>
    new Promise((answer, fail) => {
      signal!.addEventListener('abort', fail)
      if (line !== 'cut') setTimeout(answer, line, new Response())
    }),
)
vi.spyOn(AbortSignal, 'timeout').mockImplementation((ms) => {
  const ending = new AbortController()
  setTimeout(() => ending.abort(), ms)
  return ending.signal
})
applySettings({ baseUrlNest: 'http://server' })
const { serverAnswers, watchNetwork } = await import('./network')

/** What a watch tells that begins on this line. */
function watchOver(begunOn: typeof line): boolean[] {
  vi.useFakeTimers()
  line = begunOn
  const told: boolean[] = []
  const stop = watchNetwork(({ isInternetReachable }) => told.push(isInternetReachable))
  onTestFinished(() => {
    stop()
    vi.useRealTimers()
  })
  return told
}
const wait = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

test('a break that is over when the server is asked again was none, and the end of a longer one is soon known', async () => {
  const told = watchOver(100)
  await wait(9)
  line = 'cut'
  await wait(3)
  line = 100
  await wait(8)
  expect(told).toEqual([true])
  line = 'cut'
  await wait(20)
  expect(told).toEqual([true, false])
  line = 100
  await wait(5)
  expect(told).toEqual([true, false, true])
})

test('somebody who logs in over a slow line is not told that there is none', async () => {
  const told = watchOver(8000)
  await wait(20)
  const answers = serverAnswers()
  await wait(10)
  expect([told, await answers]).toEqual([[false], true])
  await wait(20)
  expect(told).toEqual([false, true])
})
