import { spawn } from 'node:child_process'
import { expect, test, vi } from 'vitest'
import { keepRunning } from './keepRunning'

test('a program that fails again and again is tried until it runs, tells its trouble once, and closes by itself', async () => {
  const told = vi.spyOn(console, 'error').mockImplementation(() => {})
  const fails = "process.send({ failure: 'No room' }, () => process.exit(1))"
  const runs =
    "process.send({ greeting: 'Hello' }); process.on('disconnect', () => setTimeout(() => process.exit(7), 200))"
  let tries = 0
  const ends: unknown[] = []
  const start = () =>
    spawn(process.execPath, ['-e', ++tries > 2 ? runs : fails], { stdio: [0, 1, 2, 'ipc'] }).on('exit', (code) =>
      ends.push(code),
    )
  const program = keepRunning('backend', start, 10)
  expect([await program.firstRun, await program.ready]).toEqual([null, { greeting: 'Hello' }])
  await program.close()
  expect(ends).toEqual([1, 1, 7])
  expect(told.mock.calls).toEqual([['The backend does not start: No room']])
})
