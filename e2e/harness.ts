import { chromium, type Browser, type BrowserContextOptions, type Page } from 'playwright-core'
import { afterAll, expect, inject, onTestFinished } from 'vitest'
import { keepPicture } from './keepPicture'
import { phone, tablet } from './staff'
import { lookFirst } from './staff/pace'

/** A new tablet that lasts as long as the test. */
export const openTablet = (address: string): Promise<Page> => openDevice(tablet, address)

/** The same with a phone held upright. */
export const openPhone = (address: string): Promise<Page> => openDevice(phone, address)

let browser: Promise<Browser> | null = null

async function openDevice(options: BrowserContextOptions, address: string): Promise<Page> {
  browser ??= chromium.launch({
    executablePath: inject('browserPath'),
    args: ['--autoplay-policy=no-user-gesture-required', '--no-sandbox'],
  })
  // As if the host's certificate were installed.
  const context = await (await browser).newContext({ ...options, ignoreHTTPSErrors: true, timezoneId: process.env.TZ })
  context.setDefaultTimeout(30_000)
  const page = await context.newPage()
  lookFirst(page)
  const uncaught: Error[] = []
  page.on('pageerror', (error) => uncaught.push(error))
  onTestFinished(async ({ task }) => {
    if (task.result?.state === 'fail' && !page.isClosed()) {
      console.error(`How the page looked: ${await keepPicture(page, task.name)}`)
    }
    await context.close()
    expect(uncaught, 'errors that nothing in the page caught').toEqual([])
  })
  // Unbundled, as `npm run dev` serves it, the app is some 800 files.
  await page.goto(address, { timeout: 120_000 })
  return page
}

afterAll(async () => (await browser)?.close())
