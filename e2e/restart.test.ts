/*
 * Kills a host, reloads the app without it, then starts another on the same data and port, so that
 * the open page finds it at the same address.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { openTablet } from './harness'
import { freePorts, startSystem } from './system'

const dataDir = mkdtempSync(join(tmpdir(), 'corvana-restart-'))
afterAll(() => rmSync(dataDir, { recursive: true, force: true }))

test('the app opens while its host is away, and knows it again after a crash', async () => {
  const env = { DATA_DIR: dataDir, PORT: `${await freePorts(20)}` }
  const killed = await startSystem(env)
  const page = await openTablet(killed.address)
  const login = page.getByText('Login').first()
  await login.waitFor()
  // The reload without a host is answered by the service worker, so it has to be ready before the
  // kill.
  await page.evaluate(() => navigator.serviceWorker.ready)

  await killed.close('SIGKILL')
  await expect
    .poll(() =>
      fetch(killed.address).then(
        () => 'answers',
        () => 'away',
      ),
    )
    .toBe('away')
  await page.reload()
  await login.waitFor()

  const next = await startSystem(env)
  onTestFinished(() => next.close())
  await page.reload()
  await login.waitFor()
  expect(await page.evaluate(async () => (await fetch('/host/settings')).status)).toBe(200)

  await next.close()
  // After a regular close the file still names the port, but its third entry is gone.
  const [port, , launcher] = readFileSync(join(dataDir, 'port'), 'utf8').split(' ')
  expect([port, launcher]).toEqual([env.PORT, undefined])
})
