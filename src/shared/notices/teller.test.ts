/*
 * Checks against a simulated clock when a teller speaks and of which groups, as tasks come, wait
 * and go.
 */
import { expect, test, vi } from 'vitest'
import type { TaskGroup } from './tasks'
import { createTeller } from './teller'

vi.mock('../../platform/timers')

test('each task is told when it comes, and all that wait are told together every three minutes', () => {
  vi.useFakeTimers()
  const told: string[] = []
  const teller = createTeller()
  const follow = (groups: TaskGroup[]) => teller(groups, (due) => void told.push(due.map(({ about }) => about).join()))
  const group = (about: TaskGroup['about'], ...ids: string[]): TaskGroup => ({
    about,
    icon: 'alert',
    tasks: ids.map((id) => ({ id, title: id, text: '', answers: [] })),
  })
  // Empties `told` as it reads it, so each expectation sees only what this stretch of time and the
  // `follow` calls before it brought.
  const pass = (minutes: number) => {
    vi.advanceTimersByTime(minutes * 60_000)
    return told.splice(0)
  }

  follow([group('dockets', 'soup')])
  expect(pass(2)).toEqual(['dockets'])
  follow([group('dockets', 'soup'), group('money', 'refund')])
  follow([group('dockets', 'soup'), group('money', 'refund')])
  expect(pass(0.9)).toEqual(['money'])
  // The docket was told at minute 0, so the round falls at minute 3, though the refund was told at
  // 2. Both wait anew from there.
  expect(pass(0.2)).toEqual(['dockets,money'])
  expect(pass(2.8)).toEqual([])
  expect(pass(0.2)).toEqual(['dockets,money'])
  follow([group('money', 'refund')])
  expect(pass(3)).toEqual(['money'])
  follow([])
  expect(pass(10)).toEqual([])
  vi.useRealTimers()
})
