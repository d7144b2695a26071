import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { chromium } from 'playwright-core'
import { findBrowser } from '../e2e/findBrowser'
import { freePorts, startSystem } from '../e2e/system'

export const name = 'The second start'

export default async function run(report: (line: string) => void): Promise<void> {
  const dataDir = mkdtempSync(join(tmpdir(), 'corvana-bench-'))
  const env = { DATA_DIR: dataDir, PORT: `${await freePorts(20)}` }
  const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--no-sandbox'] })
  const first = await startSystem(env)
  await first.close()

  const page = await browser.newPage()
  const begun = performance.now()
  const secondsSince = () => ((performance.now() - begun) / 1000).toFixed(1)
  const starting = startSystem(env)
  // The counter's window opens as soon as its host answers.
  while (!(await page.goto(first.address).catch(() => null))) await pause(50)
  await page.getByText('Login').first().waitFor()
  report(`the log-in screen stands after ${secondsSince()} s (at most 5)`)
  const system = await starting
  report(`everything runs after ${secondsSince()} s`)

  await browser.close()
  await system.close()
  rmSync(dataDir, { recursive: true })
}
