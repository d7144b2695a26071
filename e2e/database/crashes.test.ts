/*
 * Kills devices, the backend and its database at random while several devices write to the same
 * records, then checks that nothing shown was lost or doubled. Devices report each write they have
 * shown to a set in the test's process, which outlives them. At the end the devices must agree
 * with each other, and their records are held against that set and against the cash in the drawer.
 */
import { spawn, type ChildProcess } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { freePorts } from '../system'
import { DeviceBrowser, servePage } from './devices'

const rounds = Number(process.env.CRASHES ?? 5)
const login = { login_email: 'aisyah@dapurpandan.example', password: 'nasi-lemak', role: 'rest_admin' }

/**
 * The directory and the ports stay the same over restarts: a new backend finds the old data, and
 * the devices find the new backend.
 */
const dataDir = mkdtempSync(join(tmpdir(), 'crashes-'))
let port: number
let backend: ChildProcess
let served: Awaited<ReturnType<typeof servePage>>
let browsers: DeviceBrowser[]

beforeAll(async () => {
  port = await freePorts(10)
  served = await servePage(new URL('./devicePage.ts', import.meta.url))
  await startBackend()
  browsers = [0, 1, 2].map(() => new DeviceBrowser(served.address))
})

afterAll(async () => {
  await Promise.all(browsers.map((browser) => browser.remove()))
  // The exit is listened for before the kill so that it can't be missed. The directory goes last,
  // when the backend no longer writes to it.
  const gone = new Promise((resolve) => backend.once('exit', resolve))
  backend.kill('SIGTERM')
  await gone
  served.close()
  rmSync(dataDir, { recursive: true, force: true })
})

async function startBackend(): Promise<void> {
  backend = spawn(process.execPath, ['--import', 'tsx', 'backend/main.ts'], {
    env: { ...process.env, DATA_DIR: dataDir, BACKEND_PORT: `${port}`, PRINTER_PORT: `${port + 2}` },
    stdio: ['ignore', 'inherit', 'inherit', 'ipc'],
  })
  // The child's first message over the ipc channel is taken as the sign that it is ready.
  await new Promise((resolve) => backend.once('message', resolve))
}

async function killBackend(): Promise<void> {
  const gone = new Promise((resolve) => backend.once('exit', resolve))
  backend.kill('SIGKILL')
  await gone
}

/** As in a power cut: the database server dies with everything that wasn't on the disk. */
function killPostgres(): void {
  // PostgreSQL keeps the process id of its main server on the first line of this file.
  const [pid] = readFileSync(join(dataDir, 'postgres', 'cluster', 'postmaster.pid'), 'utf8').split('\n')
  process.kill(Number(pid), 'SIGKILL')
}

test('what the app has shown is never lost and never doubled, whoever dies at any moment', async () => {
  const response = await fetch(`http://127.0.0.1:${port}/api/auth/login`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(login),
  })
  const { realm_token: token, hq_id: group } = await response.json()
  const options = { syncUrl: `ws://127.0.0.1:${port}/sync`, token, restaurant: '1201', group: String(group) }

  const shown = new Set<string>()
  const openDevice = async (browser: DeviceBrowser): Promise<Page> => {
    const page = await browser.open()
    // This has to be there before work begins, as the device calls it for each write it shows. A
    // reopened browser has a new page and needs it again.
    await page.exposeFunction('acknowledge', (mark: string) => void shown.add(mark))
    await page.evaluate((given) => window.device.open(given), options)
    return page
  }
  const work = (page: Page) => page.evaluate(() => window.device.work())
  const pages = await Promise.all(browsers.map(openDevice))
  // The balance is read before any device works, so that the later difference is due to their
  // writes alone.
  const { cash } = await pages[0].evaluate(() => window.device.marks())
  await Promise.all(pages.map(work))

  for (let round = 0; round < rounds; round++) {
    await pause(200 + Math.random() * 1500)
    // 0 to 2 kill that device, 3 the backend alone, 4 the database and then the backend.
    const victim = Math.floor(Math.random() * 5)
    if (victim < browsers.length) {
      await browsers[victim].kill()
      await work(await openDevice(browsers[victim]))
    } else {
      if (victim === 4) killPostgres()
      await killBackend()
      // For up to a second the devices work on without a server.
      await pause(Math.random() * 1000)
      await startBackend()
    }
  }

  // With too few writes shown, the checks below would prove little.
  await expect.poll(() => shown.size).toBeGreaterThan(100)
  for (const { page } of browsers) await page.evaluate(() => window.device.stop())
  const read = () => Promise.all(browsers.map(({ page }) => page.evaluate(() => window.device.marks())))
  await vi.waitFor(
    async () => {
      // The devices have stopped writing but may still be catching up, so they are read again
      // until they match.
      const [one, ...others] = await read()
      expect(others.every((other) => JSON.stringify(other) === JSON.stringify(one))).toBe(true)
    },
    { timeout: 30_000, interval: 300 },
  )

  const [{ marks, cash: cashNow }] = await read()
  // The devices' own marks are UUIDs of 36 characters; other lengths were there before.
  const written = marks.filter((mark) => mark.length === 36)
  // One direction only: a write that was made but not yet shown when its device died may be
  // missing or present.
  expect([...shown].filter((mark) => !marks.includes(mark))).toEqual([])
  expect(new Set(written).size).toBe(written.length)
  // Each write also puts 1 into the drawer, so 120 marks must mean 120 more, even where devices
  // added at the same time.
  expect(cashNow - cash).toBeCloseTo(written.length)
})
