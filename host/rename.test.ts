import { renameSync } from 'node:fs'
import { afterEach, expect, it, vi } from 'vitest'
import { rename } from './rename.mjs'

vi.mock('node:fs', () => ({ renameSync: vi.fn() }))
const { platform } = process
afterEach(() => void Object.defineProperty(process, 'platform', { value: platform }))

it.each([
  ['what a virus scanner holds on Windows', 'win32', 'EPERM', 3],
  ['what is missing', 'win32', 'ENOENT', 1],
  ['what is forbidden on Linux', 'linux', 'EACCES', 1],
])('tries %s as often as it may help', (_, system, code, attempts) => {
  Object.defineProperty(process, 'platform', { value: system })
  const refuse = () => {
    throw Object.assign(new Error('refused'), { code })
  }
  const systemCall = vi.mocked(renameSync).mockReset().mockImplementationOnce(refuse).mockImplementationOnce(refuse)
  const attempt = () => rename('draft', 'file')
  if (attempts === 1) expect(attempt).toThrow('refused')
  else attempt()
  expect(systemCall).toHaveBeenCalledTimes(attempts)
})
