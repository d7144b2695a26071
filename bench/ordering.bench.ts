import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { chromium, type Locator, type Page } from 'playwright-core'
import { joinPostgres } from '../backend/postgres'
import { readAsServer, writeAsServer } from '../backend/sync'
import { servePage } from '../e2e/database/devices'
import { findBrowser } from '../e2e/findBrowser'
import { button, startWork, tablet } from '../e2e/staff'
import { startSystem } from '../e2e/system'
import { item_image, menu_items } from '../src/database/schema'
import { median } from './median'
import { slowedDown, timed, timeTap } from './tapTime'

export const name = 'Taking an order: 1,500 dishes, the processor slowed four times'

const rounds = 5
const linesPerCart = 6

export default async function run(report: (line: string) => void): Promise<void> {
  const dataDir = mkdtempSync(join(tmpdir(), 'corvana-bench-'))
  const system = await startSystem({ DATA_DIR: dataDir })
  const served = await servePage(new URL('./ordering/barePage.tsx', import.meta.url))
  const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--no-sandbox'] })
  try {
    await growMenu(dataDir, 1500)
    const [app, bare] = [await browser.newPage(tablet), await browser.newPage(tablet)]
    await app.goto(system.address)
    await startWork(app)
    // A tablet has no mouse that rests on the page.
    await app.mouse.move(-1, -1)

    const times = { opening: [] as number[], tap: [] as number[], letter: [] as number[], bare: [] as number[] }
    let units = ''
    for (let round = 0; round < rounds; round++) {
      await bare.goto(served.address)
      await slowedDown(bare, async () => times.bare.push(...(await fillCart(bare, bare.getByRole('button')))))

      await button(app, 'Create Order').tap()
      await slowedDown(app, async () => {
        times.opening.push(await timeTap(app, button(app, 'Dine In'), '[placeholder="Search Item"]'))
        await button(app, /^Lauk-Pauk/).tap()
        const tiles = button(app, /RM \d/).filter({ visible: true })
        times.tap.push(...(await fillCart(app, tiles)))
        units = await tapTenTimes(app, tiles.nth(linesPerCart))
        await app.getByPlaceholder('Search Item').focus()
        for (const letter of 'ayam') {
          await pause(500)
          times.letter.push(await timed(app, 'input', null, () => app.keyboard.type(letter)))
        }
      })
      await button(app, 'Exit').tap()
      await pause(400)
    }

    const ms = (of: number[]) => `${median(of).toFixed(0)} ms`
    const beside = (of: number[]) => `${ms(of)}, ${(median(of) / median(times.bare)).toFixed(2)} times the bare page`
    report(`a bare page of 24 tiles adds a line and a total in ${ms(times.bare)}`)
    report(`a tap on a dish to its painted line and total: ${beside(times.tap)} (at most 1.5)`)
    report(`a letter in the search to the painted result: ${beside(times.letter)} (at most 2)`)
    report(`ten taps in two seconds give ${units} units`)
    report(`the screen opens in ${ms(times.opening)}, the first time in ${times.opening[0].toFixed(0)} (at most 300)`)
  } finally {
    await browser.close()
    served.close()
    await system.close()
    rmSync(dataDir, { recursive: true })
  }
}

/** Repeats the sample restaurant's dishes, with their pictures, until there are so many. */
async function growMenu(dataDir: string, size: number): Promise<void> {
  const restaurant = '1201'
  const { pool } = await joinPostgres(dataDir)
  const dishes = await readAsServer(pool, restaurant, menu_items, { status: 1 })
  const images = await readAsServer(pool, restaurant, item_image)
  await writeAsServer(pool, restaurant, (edit) => {
    for (let count = dishes.length; count < size; count++) {
      const { _id, ...dish } = dishes[count % dishes.length]
      const id = `copy${count}`
      edit.create(menu_items, { ...dish, id, item_name: `${dish.item_name} ${count}`, priority: count + 100 })
      const { thumb_path } = images.find(({ item_id }) => item_id === dish.id)!
      edit.create(item_image, { item_id: id, thumb_path, rest_id: restaurant })
    }
  })
  await pool.end()
}

async function fillCart(page: Page, tiles: Locator): Promise<number[]> {
  const times = []
  for (let tile = 0; tile < linesPerCart; tile++) times.push(await timeTap(page, tiles.nth(tile), '[role=listitem]'))
  return times
}

async function tapTenTimes(page: Page, tile: Locator): Promise<string> {
  const { x, y } = (await tile.boundingBox())!
  const begun = performance.now()
  for (let count = 1; count <= 10; count++) {
    await page.touchscreen.tap(x + 40, y + 40)
    await pause(Math.max(0, begun + count * 200 - performance.now()))
  }
  return page.getByRole('listitem').last().getByRole('group').innerText()
}
