/*
 * Drives tellTrouble with a faked clock and a silenced console.error, to check that three
 * differently worded disk failures share one log line until a minute has passed.
 */
import { expect, test, vi } from 'vitest'
import { tellTrouble } from './trouble'

test('a full disk is one line a minute, whoever meets it', () => {
  vi.useFakeTimers()
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const troubles = [
    'could not extend file "base/5/1": No space left on device',
    'It does not start:\nLOG: starting\nFATAL: could not write to file "pg_wal/2": No space left on device',
    'ENOSPC: no space left on device, write',
  ]
  for (const message of troubles) tellTrouble('Sync failed:', new Error(message))
  // At exactly 60,000 ms the line is due again, since only a smaller difference is held back.
  vi.advanceTimersByTime(60_000)
  tellTrouble('PostgreSQL has ended:', troubles[1])
  expect(log.mock.calls).toEqual([
    ['Sync failed:', troubles[0]],
    ['PostgreSQL has ended:', troubles[1].split('\n')[2]],
  ])
  vi.useRealTimers()
})
