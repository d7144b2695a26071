import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { bundle } from './bundle'
import { openTablet } from './harness'
import { openRestaurant } from './restaurant'
import { beginOrder, button, dapurPandan, openTable, sendToKitchen, startingWith, textOf, unlock } from './staff'

const restaurant = await openRestaurant()

test('taps on one control all count, and none presses what has come up under the finger since the first', async () => {
  const page = await openTablet('about:blank')
  await page.clock.install({ time: 0 })
  await page.addStyleTag({ path: 'src/platform/press.css' })
  await page.addScriptTag({ content: await bundle('e2e/pages/taps.tsx'), type: 'module' })
  await page.waitForFunction(() => 'play' in window)
  await page.clock.pauseAt(60_000)

  /** What so many taps press, each so long after the last. A press changes the scene after `delays`. */
  const tap = async (scene: string, count: number, gap: number, delays = [0]) => {
    await page.evaluate(([name, times]) => window.play(name, times), [scene, delays] as const)
    await page.clock.runFor(1000)
    for (let done = 0; done < count; done++) {
      await page.touchscreen.tap(95 + 10 * (done % 2), 30)
      // What a timer changes is drawn after that timer's turn.
      for (let passed = 0; passed < gap; passed += 10) await page.clock.runFor(10)
    }
    return page.evaluate(() => window.pressed.join(', '))
  }
  expect(await tap('its figures change', 10, 60)).toBe(Array(10).fill('Laksa').join(', '))
  expect(await tap('it is marked as chosen', 3, 60)).toBe('Past, Past, Past')
  expect(await tap('its neighbour is as near', 4, 10)).toBe('1, 2, 1, 2')
  expect(await tap('its name changes', 5, 200)).toBe('Accept')
  expect(await tap('its name changes', 2, 450)).toBe('Accept, Prepare')
  expect(await tap('its name changes', 3, 200, [250])).toBe('Accept, Accept')
  expect(await tap('another order comes in its place', 2, 200)).toBe('#0')
  expect(await tap('the next row slides up', 3, 100)).toBe('Satay')
  expect(await tap('something opens over it', 3, 100)).toBe('Open')
  expect(await tap('something opens over it', 3, 100, [0, 50])).toBe('Open, Open, Open')
  expect(await tap('it uncovers something', 3, 100)).toBe('Add Item')

  await tap('its figures change', 0, 0)
  await page.getByRole('button').focus()
  for (let repeat = 0; repeat < 5; repeat++) await page.keyboard.down('Enter')
  expect(await page.evaluate(() => window.pressed)).toEqual(['Laksa'])
})

test('a double tap does one thing, and ten taps on a PIN key, a dish or a plus are ten', async () => {
  const page = await restaurant.tabletOf('owner')
  const lines = page.getByRole('listitem')
  const dish = (name: string) => button(page, startingWith(name, '.* RM '))
  const step = (name: string, by: string) => button(page.getByRole('group', { name }), by)
  const shelf = button(page, /^Lauk-Pauk \d/)

  await button(page, 'Lock Screen').tap()
  await tapFast(page, button(page, '5'), 10)
  await page.getByText('Invalid Pin').waitFor()
  for (let digit = 0; digit < 4; digit++) await button(page, 'Delete').tap()
  await unlock(page, dapurPandan.pins.owner)

  await beginOrder(page)
  await tapFast(page, shelf, 2)
  await dish('Ayam Pongteh').waitFor()
  expect(await lines.count()).toBe(0)
  await tapFast(page, dish('Ayam Pongteh'), 10)
  await tapFast(page, step('Ayam Pongteh', 'One more'), 10)
  await expect.poll(() => textOf(lines.first())).toMatch(/ 20$/)
  for (const name of ['Kam Heong Lala', 'Kangkung Belacan']) await dish(name).tap()
  await tapFast(page, step('Kam Heong Lala', 'One less'), 2)
  await expect.poll(() => lines.count()).toBe(2)
  await tapFast(page, button(page, /^Service.*: Remove$/), 2)
  await button(page, /^Service.*: ADD$/).waitFor()
  await sendToKitchen(page, { table: 'V2', guests: 2 })

  await openTable(page, 'V2')
  await button(page, 'Add Item').tap()
  await button(page, 'Open Item').tap()
  await page.getByLabel('New Open Item Name').fill('Es Teler')
  await page.getByLabel('Price').fill('7')
  await page.getByLabel('QTY').fill('1')
  await tapFast(page, button(page, /^Add Item \|/), 2)
  await lines.filter({ hasText: 'Es Teler' }).waitFor()
  await shelf.tap()
})

/** So many taps on one spot, as fast as the browser takes them. */
async function tapFast(page: Page, control: Locator, count: number): Promise<void> {
  await control.waitFor()
  const { x, y, width, height } = (await control.boundingBox())!
  const finger = [{ x: x + width / 2, y: y + height / 2 }]
  const screen = await page.context().newCDPSession(page)
  const touches = Array.from({ length: count }, () => [
    screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: finger }),
    screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] }),
  ])
  await Promise.all(touches.flat())
}
