import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { build, preview, type PreviewServer } from 'vite'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { openTablet } from './harness'
import { button } from './staff'

const gallery = 'src/ui/gallery/index.html'
let outDir: string
let server: PreviewServer

beforeAll(async () => {
  // The tests' own "test" would build for React's development runtime.
  vi.stubEnv('NODE_ENV', 'production')
  outDir = await mkdtemp(join(tmpdir(), 'corvana-gallery-'))
  await build({ logLevel: 'error', build: { outDir, emptyOutDir: true, rolldownOptions: { input: { gallery } } } })
  vi.unstubAllEnvs()
  server = await preview({ build: { outDir }, preview: { host: '127.0.0.1', port: 0, strictPort: false } })
})

afterAll(async () => {
  await server?.close()
  await rm(outDir, { recursive: true, force: true })
})

const openGallery = (wishes = '') => openTablet(`${server.resolvedUrls!.local[0]}${gallery}?${wishes}`)
const focused = (page: Page) => page.locator(':focus')

test('a popup keeps the keyboard inside, closes from the top, and gives the focus back', async () => {
  const page = await openGallery()
  await button(page, 'Centre').press('Enter')
  const popup = page.getByRole('dialog', { name: 'Close Cashier' })
  await popup.waitFor()

  const reached = new Set<string | null>()
  for (let step = 0; step < 12; step++) {
    await page.keyboard.press('Tab')
    reached.add(await page.evaluate(() => document.activeElement!.closest('[role=dialog], body')!.getAttribute('role')))
  }
  expect([...reached].filter(Boolean)).toEqual(['dialog'])

  await button(page, 'Continue').press('Enter')
  await page.getByRole('dialog', { name: 'Are you sure' }).waitFor()
  await page.mouse.click(5, 400)
  expect(await page.getByRole('dialog').count()).toBe(2)

  await page.keyboard.press('Escape')
  expect(await page.getByRole('dialog').count()).toBe(1)
  expect(await focused(page).textContent()).toBe('Continue')
  await page.goBack({ waitUntil: 'commit' }).catch(() => {})
  await popup.waitFor({ state: 'detached' })
  expect(await focused(page).textContent()).toBe('Centre')
})

test('a screen that comes over a popup hides it, and Back leads to it again', async () => {
  const page = await openGallery()
  await button(page, 'Centre').click()
  await button(page, 'Lock Screen').click()
  await page.getByText('Country & Language').waitFor()
  expect(await page.getByRole('dialog').count()).toBe(0)
  await page.keyboard.press('Escape')
  await button(page, 'Back').click()
  await page.getByRole('dialog').waitFor()
  expect(await focused(page).textContent()).toBe('Lock Screen')
})

test('fields ask for the right keyboard, and their clear control empties them', async () => {
  const page = await openGallery()
  expect(await page.getByPlaceholder('Enter your email address').getAttribute('type')).toBe('email')
  expect(await page.getByLabel('Enter Opening Amount').getAttribute('inputmode')).toBe('decimal')

  const field = page.getByLabel('New Open Item Name')
  await field.focus()
  await field.locator('..').getByRole('button').click()
  expect(await field.inputValue()).toBe('')
  expect(await field.evaluate((input) => input === document.activeElement)).toBe(false)
  expect(await field.locator('..').getByRole('button').count()).toBe(0)
})

test('texts follow the language on the spot', async () => {
  const page = await openGallery()
  await button(page, 'English / Bahasa').click()
  await button(page, 'Masuk').waitFor()
  await button(page, 'English / Bahasa').click()
  await button(page, 'Login').waitFor()
})

test('a toast hides when the first of its messages has had its time', async () => {
  const page = await openGallery()
  await page.clock.install({ time: 0 })
  await page.clock.pauseAt(60_000)
  const toast = page.getByRole('alert').filter({ hasText: 'Something went wrong' })
  await button(page, 'Toast').click()
  await page.clock.runFor(3000)
  await button(page, 'Toast').click()
  await page.clock.runFor(1900)
  expect(await toast.count()).toBe(1)
  await page.clock.runFor(200)
  expect(await toast.count()).toBe(0)
})

test('offline, the advice makes way for a thin line once staff have closed it', async () => {
  const page = await openGallery('offline')
  const banner = page.getByRole('status')
  await banner.getByRole('button', { name: 'Close' }).click()
  expect(await banner.textContent()).toBe('System is offline. Please check your internet connection')
})
