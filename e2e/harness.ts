import { mkdirSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium, type Browser, type BrowserContextOptions, type Page } from 'playwright-core'
import { afterAll, inject, onTestFailed } from 'vitest'

const tablet: BrowserContextOptions = { viewport: { width: 1280, height: 800 }, hasTouch: true }
const phone: BrowserContextOptions = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true }

/** The app on a new tablet of the sample restaurant. */
export const openTablet = (address?: string): Promise<Page> => openDevice(tablet, address)

/** The same on a phone held upright. */
export const openPhone = (address?: string): Promise<Page> => openDevice(phone, address)

let browser: Promise<Browser> | null = null

async function openDevice(options: BrowserContextOptions, address = inject('address')): Promise<Page> {
  browser ??= chromium.launch({
    executablePath: inject('browserPath'),
    args: ['--autoplay-policy=no-user-gesture-required', '--no-sandbox'],
  })
  // As if the host's certificate were installed.
  const context = await (await browser).newContext({ ...options, ignoreHTTPSErrors: true })
  context.setDefaultTimeout(15_000)
  const page = await context.newPage()
  page.on('pageerror', (error) => console.error('In the page:', error))
  keepPictureOfFailure(page)
  await page.goto(address)
  return page
}

function keepPictureOfFailure(page: Page): void {
  const folder = join(tmpdir(), 'corvana-failures')
  onTestFailed(async ({ task }) => {
    mkdirSync(folder, { recursive: true })
    const path = join(folder, `${task.name.replace(/\W+/g, '-')}.png`)
    await page.screenshot({ path })
    console.error(`How the page looked: ${path}`)
  })
}

afterAll(async () => (await browser)?.close())
