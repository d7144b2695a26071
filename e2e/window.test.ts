import { expect, test } from 'vitest'
import { openTablet } from './harness'
import { openRestaurant } from './restaurant'

const { address } = await openRestaurant()

test('a second window waits until the first is closed', async () => {
  const first = await openTablet(address)
  const second = await first.context().newPage()
  await second.goto(first.url())
  await second.getByText('The app is open already').waitFor()
  await first.close()
  await second.getByText('Email id').waitFor()
})

test('the second half of a double tap presses nothing on the screen that the first half opened', async () => {
  const page = await openTablet(address)
  const pressed = await page.getByText('Malaysia (English)').evaluate(async (link: HTMLElement) => {
    const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
    link.click()
    await wait(50)
    const choice = [...document.querySelectorAll('*')].find(({ textContent }) => textContent === 'Indonesia')!
    const { x, y } = choice.getBoundingClientRect()
    const underFinger = () => document.elementFromPoint(x + 5, y + 5)?.textContent
    return [underFinger(), await wait(500), underFinger()]
  })
  expect(pressed[0]).not.toBe('Indonesia')
  expect(pressed[2]).toBe('Indonesia')
})

test("the browser's Back leaves a pushed screen, and never the app", async () => {
  const page = await openTablet(address)
  await page.getByLabel('Email id').fill('half typed')
  await page.getByText('Malaysia (English)').click()
  await page.getByText('Indonesia').waitFor()
  await page.evaluate(() => history.back())
  await page.getByText('Indonesia').waitFor({ state: 'detached' })
  await page.evaluate(() => history.back())
  await page.waitForFunction(() => history.state !== null)
  expect(await page.getByLabel('Email id').inputValue()).toBe('half typed')
})
