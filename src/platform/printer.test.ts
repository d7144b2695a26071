import { expect, test, vi } from 'vitest'
import type { SlipOutcome } from '../common/hostCalls'

const { replies, calls } = vi.hoisted(() => ({ replies: [] as (SlipOutcome | null | Error)[], calls: [] as string[] }))

vi.mock('./timers')
vi.mock('./host', () => ({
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
  replies.push(null, null, away, away, { printed: true }, null, { printed: false, error: 'Out of paper' })
  const first = printBytes('10.0.0.1:9100', [1])
  await vi.advanceTimersByTimeAsync(2000)
  await first
  expect(calls).toEqual(['printSlip', ...Array(4).fill('slipOutcome')])

  const second = expect(printBytes('10.0.0.1:9100', [1])).rejects.toThrow('Out of paper')
  await vi.advanceTimersByTimeAsync(500)
  await second
})
