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
type Finger = { x: number; y: number; id: number }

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
  await button(page, 'Lock Screen').press('Enter')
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

test('fast thumbs lose nothing: taps count when they overlap or slide a little, and a scroll presses nothing', async () => {
  const page = await openGallery()
  const screen = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel', ...touchPoints: Finger[]) =>
    screen.send('Input.dispatchTouchEvent', { type, touchPoints })
  const slide = async (finger: Finger, pixels: number) => {
    await touch('touchStart', finger)
    for (const share of [0.5, 1]) await touch('touchMove', { ...finger, y: finger.y - share * pixels })
    await touch('touchEnd')
  }
  const plusOf = async (name: string, id: number): Promise<Finger> => {
    const { x, y } = (await button(page.getByRole('group', { name }), 'One more').boundingBox())!
    return { x: x + 20, y: y + 30, id }
  }
  const count = () => page.getByRole('group', { name: 'Guests' }).textContent()
  const [key, inList] = [await plusOf('Guests', 1), await plusOf('Laksa', 2)]

  await touch('touchStart', key)
  await expect.poll(count).toBe('1')
  await touch('touchStart', key, inList)
  await touch('touchEnd')
  await expect.poll(count).toBe('2')
  await touch('touchStart', inList)
  await touch('touchCancel')
  await slide(inList, 0)
  await expect.poll(count).toBe('3')
  await slide(key, 40)
  await slide(inList, 18)
  await expect.poll(count).toBe('5')
  await touch('touchStart', inList)
  for (const pixels of [20, 80, 20, 0]) await touch('touchMove', { ...inList, y: inList.y - pixels })
  await touch('touchEnd')
  await slide(inList, 60)
  await button(page, 'Form').tap()
  await button(page, 'Done').tap()
  expect(await count()).toBe('5')
})

test("a scanner's Enter doesn't press again what a mouse has clicked", async () => {
  const page = await openGallery()
  const guests = page.getByRole('group', { name: 'Guests' })
  await button(guests, 'One more').click()
  await page.keyboard.press('Enter')
  expect(await guests.textContent()).toBe('1')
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
  await button(page, 'Toast').scrollIntoViewIfNeeded()
  await page.clock.install({ time: 0 })
  await page.clock.pauseAt(60_000)
  await page.clock.runFor(1000)
  const toast = page.getByRole('alert').filter({ hasText: 'Something went wrong' })
  await button(page, 'Toast').click()
  await toast.waitFor()
  await page.clock.runFor(3000)
  await button(page, 'Toast').click()
  await page.clock.runFor(1900)
  expect(await toast.count()).toBe(1)
  await page.clock.runFor(200)
  await toast.waitFor({ state: 'detached' })
})

test('offline, a thin line says so in its own place', async () => {
  const page = await openGallery('offline')
  await page.getByRole('status').getByText('System is offline. Please check your internet connection').waitFor()
  expect(await placeOfForm(await openGallery())).toEqual(await placeOfForm(page))
})

/** Until its font is there, a text has another width, and moves what stands behind it. */
async function placeOfForm(page: Page) {
  const form = button(page, 'Form')
  await form.waitFor()
  await page.evaluate(async () => void (await document.fonts.ready))
  return form.boundingBox()
}
