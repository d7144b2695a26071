import { expect, test, vi } from 'vitest'

const { answers } = vi.hoisted(() => ({ answers: [] as (true | null)[] }))

vi.mock('./timers')
vi.mock('./host', () => ({
  patienceOf: (ms: number) => ms,
  serviceAnswers: async () => (answers.length ? answers.shift() : true),
}))
vi.stubGlobal('window', new EventTarget())
vi.stubGlobal('navigator', { onLine: true })
const { watchNetwork } = await import('./network')

test('a break that is over when the server is asked again was none, and the end of a longer one is soon known', async () => {
  vi.useFakeTimers()
  const told: boolean[] = []
  answers.push(null, true, null, null, null)
  const stop = watchNetwork(({ isInternetReachable }) => told.push(isInternetReachable))
  await vi.advanceTimersByTimeAsync(9000)
  expect(told).toEqual([true])
  await vi.advanceTimersByTimeAsync(3500)
  expect(told).toEqual([true, false, true])
  stop()
})
