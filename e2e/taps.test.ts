import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { bundle } from './bundle'
import { openTablet } from './harness'
import { openRestaurant } from './restaurant'
import { beginOrder, button, dapurPandan, openTable, sendToKitchen, startingWith, textOf, unlock } from './staff'

const restaurant = await openRestaurant()

/**
 * When a finger comes down, in milliseconds, and how long it stays. Which taps count if each that does brings up
 * something else under the finger, and which if that comes up by itself after 500?
 */
const rhythms = {
  even: { taps: [0, 200, 400, 600, 800, 1000], own: [0, 400, 800], others: [0, 200, 400, 1000] },
  uneven: { taps: [0, 70, 430, 560, 830, 900], own: [0, 430, 830], others: [0, 70, 430, 830, 900] },
  'one too early': { taps: [0, 250, 650, 1050, 1450], own: [0, 650, 1050, 1450], others: [0, 250, 1050, 1450] },
  held: { stay: 150, taps: [0, 300, 850], own: [0, 850], others: [0, 300, 850] },
}
const somethingElse = [
  'its name changes',
  'another order takes over the panel',
  'the next row slides up',
  'a popup opens or closes',
  'a notice comes or goes',
  'another list is shown',
]
const theSame = [
  'its figures change',
  'it is marked as chosen',
  'a field beside it changes',
  'the finger goes to and fro between it and its neighbour',
]

test('what comes up under the finger counts no taps for 0.3 s, and all taps after that', async () => {
  const page = await openTablet('about:blank')
  await page.clock.install({ time: 0 })
  await page.addStyleTag({ path: 'src/platform/press.css' })
  await page.addScriptTag({ content: await bundle('e2e/pages/taps.tsx'), type: 'module' })
  await page.waitForFunction(() => 'stage' in window)
  const screen = await page.context().newCDPSession(page)
  let time = 60_000
  await page.clock.pauseAt(time)
  const passTo = async (next: number) => {
    if (next > time) await page.clock.runFor(next - time)
    time = next
  }

  /** Which of the taps count. `changesAt`: something changes by itself, and nothing by the taps unless `both`. */
  async function play(
    scene: string,
    taps: number[],
    { stay = 0, apart = 10, changesAt = [] as number[], both = false } = {},
  ): Promise<number[]> {
    const changesItself = changesAt.length > 0 && !both
    await page.evaluate(([name, itself]) => window.stage.play(name, itself), [scene, changesItself] as const)
    await passTo(time + 500)
    const begun = time
    const finger = (at: number, touchPoints: { x: number; y: number }[]) => ({
      at,
      act: () =>
        screen.send('Input.dispatchTouchEvent', { type: touchPoints.length ? 'touchStart' : 'touchEnd', touchPoints }),
    })
    const events: { at: number; act(): Promise<unknown> }[] = taps.flatMap((at, index) => [
      finger(at, [{ x: 95 + apart * (index % 2), y: 30 }]),
      finger(at + stay, []),
    ])
    for (const at of changesAt) events.push({ at, act: () => page.evaluate(() => window.stage.change()) })
    for (const { at, act } of events.sort((one, other) => one.at - other.at)) {
      await passTo(begun + at)
      await act()
    }
    return (await page.evaluate(() => window.stage.pressed)).map((at) => Math.round(at) - begun - stay)
  }

  for (const [rhythm, { taps, own, others, ...hold }] of Object.entries(rhythms)) {
    const stay = 'stay' in hold ? hold.stay : 0
    for (const scene of somethingElse) {
      expect.soft(await play(scene, taps, { stay }), `${rhythm}: ${scene}`).toEqual(own)
      const byItself = await play(scene, taps, { stay, changesAt: [500] })
      expect.soft(byItself, `${rhythm}: ${scene} by itself`).toEqual(others)
    }
    for (const scene of theSame) expect.soft(await play(scene, taps, { stay }), `${rhythm}: ${scene}`).toEqual(taps)
  }
  // Staff know by heart where their own tap brings it up, but not what comes up there by itself.
  const apart = 200
  for (const scene of ['the next step comes up beside it', 'options come over it and its neighbour']) {
    expect(await play(scene, [0, 150], { apart }), scene).toEqual([0, 150])
    expect(await play(scene, [0, 150], { apart, changesAt: [100] }), scene).toEqual([0])
    expect(await play(scene, [0, 450], { apart, changesAt: [100] }), scene).toEqual([0, 450])
  }
  expect(await play('it slides close to the finger', [600, 900], { changesAt: [500] })).toEqual([900])
  // A guest's order takes the panel right after staff have opened another.
  const panel = { apart, changesAt: [35], both: true }
  expect(await play('an order opens beside its card', [0, 150], panel)).toEqual([0])
  expect(await play('an order opens beside its card', [0, 350], panel)).toEqual([0, 350])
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
  // They are fast, but have seen what they tap.
  await control.tap({ trial: true })
  const { x, y, width, height } = (await control.boundingBox())!
  const finger = [{ x: x + width / 2, y: y + height / 2 }]
  const screen = await page.context().newCDPSession(page)
  const touches = Array.from({ length: count }, () => [
    screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: finger }),
    screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] }),
  ])
  await Promise.all(touches.flat())
}

test('a message that comes up by itself leaves typing alone, and is answered once it can have been read', async () => {
  const page = await openTablet('about:blank')
  await page.clock.install({ time: 0 })
  await page.addScriptTag({ content: await bundle('e2e/pages/message.ts'), type: 'module' })
  const search = page.getByRole('textbox')
  await search.waitFor()
  await page.clock.pauseAt(60_000)
  await page.keyboard.type('nasi goreng')
  const goOn = (await button(page.getByRole('alertdialog'), 'Continue').boundingBox())!
  await page.mouse.move(goOn.x + 10, goOn.y + 10)
  // A press counts from its beginning on, however long the finger stays.
  for (const answers of ['', '1']) {
    await page.clock.runFor(400)
    await page.mouse.down()
    await page.clock.runFor(200)
    await page.mouse.up()
    expect(await page.title()).toBe(answers)
  }
  await page.keyboard.type('!')
  expect(await search.inputValue()).toBe('nasi goreng!')
})
