import { once } from 'node:events'
import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { launch } from './launcher'

const run = () => {
  throw new Error('both begin now')
}

test('beginning afresh keeps settings and keys: a service may have a database that this start knows nothing of', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'corvana-launcher-'))
  onTestFinished(() => rmSync(dataDir, { recursive: true }))
  for (const name of ['settings.json', 'secrets.json', 'devices.json']) writeFileSync(join(dataDir, name), '{}')
  await expect(launch({ run, port: 1, dataDir, afresh: true })).rejects.toThrow('both begin now')
  expect(readdirSync(dataDir).sort()).toEqual(['port', 'secrets.json', 'settings.json'])
  expect(readFileSync(join(dataDir, 'port'), 'utf8')).toBe(`1 ${statSync(dataDir).ino} ${process.pid}`)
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

test('a start waits for the host of a launcher that is gone or closes, and refuses beside one that runs or begins', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'corvana-launcher-'))
  onTestFinished(() => rmSync(dataDir, { recursive: true }))
  const host = createServer((_, response) => response.writeHead(204, { connection: 'close' }).end())
  await once(host.listen(0, 'localhost'), 'listening')
  const { port } = host.address() as AddressInfo
  const startAfter = (launcher: number | '') => {
    writeFileSync(join(dataDir, 'port'), `${port} ${statSync(dataDir).ino} ${launcher}`)
    return launch({ run, port, dataDir, afresh: false })
  }
  await expect(startAfter(process.pid)).rejects.toThrow('runs already')
  // No system gives a process this number, and a launcher that closes takes its own out.
  for (const launcher of [2 ** 30 + 1, ''] as const) {
    host.once('request', () => setTimeout(() => host.close(), 300))
    await expect(startAfter(launcher)).rejects.toThrow('both begin now')
    await once(host.listen(port, 'localhost'), 'listening')
  }
  await once(host.close(), 'close')
  setTimeout(() => host.listen(port, 'localhost'), 300)
  await expect(startAfter(process.pid)).rejects.toThrow('runs already')
  host.close()
})
