import { expect, test, vi } from 'vitest'
import type { SlipOutcome, SlipWaits } from '../common/hostCalls'

const { replies, calls } = vi.hoisted(() => ({
  replies: [] as (SlipOutcome | SlipWaits | Error)[],
  calls: [] as string[],
}))

vi.mock('./timers')
vi.mock('./host', () => ({
  hostTime: () => Date.now(),
  callHost: async (name: string) => {
    calls.push(name)
    const reply = replies.shift()!
    if (reply instanceof Error) throw reply
    return reply
  },
}))
const { printBytes } = await import('./printer')

test('a slip that takes long is asked for, through a restart of the host too', async () => {
  vi.useFakeTimers()
  const away = new Error('The device host does not answer')
  const open = { waitsFor: null }
  replies.push(open, open, away, away, { printed: true }, open, { printed: false, trouble: 'paper' })
  const first = printBytes('10.0.0.1:9100', [1])
  await vi.advanceTimersByTimeAsync(2000)
  await first
  expect(calls).toEqual(['printSlip', ...Array(4).fill('slipOutcome')])

  const second = expect(printBytes('10.0.0.1:9100', [1])).resolves.toEqual({ printed: false, trouble: 'paper' })
  await vi.advanceTimersByTimeAsync(500)
  await second
})

test.each([
  ['back within seconds', 2, { printed: true }],
  ['away for longer', 100, { printed: false, trouble: 'host' }],
])('a drawer whose line is %s', async (_, failures, outcome) => {
  vi.useFakeTimers()
  replies.splice(0, Infinity, ...Array(failures).fill(new Error('No line')), { printed: true })
  const opening = expect(printBytes('10.0.0.1:9100', [1])).resolves.toEqual(outcome)
  await vi.advanceTimersByTimeAsync(15_000)
  await opening
})
