import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { launch } from './launcher'

test('beginning afresh keeps settings and keys: a service may have a database that this start knows nothing of', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'corvana-launcher-'))
  onTestFinished(() => rmSync(dataDir, { recursive: true }))
  for (const name of ['settings.json', 'secrets.json', 'devices.json']) writeFileSync(join(dataDir, name), '{}')
  const run = () => {
    throw new Error('both begin now')
  }
  await expect(launch({ run, port: 1, dataDir, afresh: true })).rejects.toThrow('both begin now')
  expect(readdirSync(dataDir).sort()).toEqual(['port', 'secrets.json', 'settings.json'])
})

test("beginning afresh never parts a database of one's own from its keys", async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'corvana-launcher-'))
  onTestFinished(() => rmSync(dataDir, { recursive: true }))
  onTestFinished(() => void vi.unstubAllEnvs())
  writeFileSync(join(dataDir, 'secrets.json'), '{}')
  vi.stubEnv('DATABASE_URL', 'postgres://database.example/corvana')
  const start = launch({ run: vi.fn(), port: 1, dataDir, afresh: true })
  await expect(start).rejects.toThrow('Nothing was deleted')
  expect(readFileSync(join(dataDir, 'secrets.json'), 'utf8')).toBe('{}')
})
