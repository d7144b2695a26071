import type { Locator } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { menu_items, order_detail } from '../src/database/schema'
import { readPaper } from './paper'
import { openRestaurant } from './restaurant'
import {
  addDishes,
  beginOrder,
  button,
  dapurPandan,
  openTable,
  panel,
  sendToKitchen,
  showCart,
  unlock,
  type Role,
} from './staff'

const restaurant = await openRestaurant()

test.each([
  { device: 'tablet', open: restaurant.tabletOf, table: 'V2', isOffline: false },
  { device: 'phone', open: restaurant.phoneOf, table: 'V3', isOffline: false },
  { device: 'tablet', open: restaurant.tabletOf, table: 'V4', isOffline: true },
  { device: 'phone', open: restaurant.phoneOf, table: 'V5', isOffline: true },
])('six dishes reach the kitchen from a $device with 24 taps or fewer (offline: $isOffline)', async (row) => {
  const { device, open, table, isOffline } = row
  const page = await open('waiter')
  if (isOffline) {
    await restaurant.tryOut('go-away')
    onTestFinished(() => restaurant.tryOut('come-back'))
    await page.getByRole('status').waitFor()
  }
  let taps = 0
  const tap = async (...controls: Locator[]) => {
    for (const control of controls) await control.tap()
    taps += controls.length
  }
  const dish = (name: string) => button(page, new RegExp(`^${name} RM`))
  const tick = (name: string) => page.getByRole('checkbox', { name })
  const addItem = button(page, /^Add Item \|/)

  await tap(button(page, 'Create Order'), button(page, 'Dine In'), button(page, /^Lauk-Pauk \d/))
  await tap(dish('Ayam Pongteh'), dish('Kari Kepala Ikan'), dish('Kangkung Belacan'), dish('Kam Heong Lala'))
  await tap(dish('Kerapu Seekor'), tick('Tiga Rasa'), addItem)
  await tap(page.getByRole('tab', { name: 'Minuman' }), dish('Teh Tarik'), tick('Ais'), addItem)
  if (device === 'phone') await tap(button(page, /^6 Items/))
  await tap(button(page, 'ADD INSTRUCTIONS'), tick('Asing kuah'), tick('Kari Kepala Ikan'))
  await tap(button(page, 'Add Instructions to Order'), button(page, 'Create Order'))
  await page.getByRole('textbox', { name: 'PAX' }).fill('4')
  taps++
  await tap(button(page, 'Save'), page.getByRole('tab', { name: 'Verandah' }), button(page, table))
  expect(taps).toBeLessThanOrEqual(24)

  await page.getByPlaceholder('Search Item').waitFor({ state: 'detached' })
  const dockets = async (printer: string) =>
    (await readPaper(restaurant.address))[printer].filter((slip) => slip.includes(`TABLE NO: ${table}`)).join('')
  await expect.poll(() => dockets('Kitchen')).toMatch(/PONGTEH.*KEPALA IKAN.*ASING KUAH.*KANGKUNG.*LALA.*TIGA RASA/s)
  await expect.poll(() => dockets('Bar')).toMatch(/TEH TARIK.*AIS/s)
})

test('a phone shows what it takes to go on: the missing choice, the counters, which tea a note is for', async () => {
  const page = await restaurant.phoneOf('waiter')
  const isInSight = (part: Locator) =>
    part.evaluate((element) => {
      const { x, y, width, height } = element.getBoundingClientRect()
      return element.contains(document.elementFromPoint(x + width / 2, y + height / 2))
    })
  await beginOrder(page)

  await button(page, 'Open Item').tap()
  await button(page, 'Select Printer').tap()
  await expect.poll(() => isInSight(page.getByRole('checkbox').last())).toBe(true)
  await button(page, 'Close').tap()

  await page.getByPlaceholder('Search Item').fill('Nasi Campur')
  await button(page, /^Nasi Campur/).tap()
  const rule = page.getByText('Select atleast 2 Options')
  await page.getByText('None').last().scrollIntoViewIfNeeded()
  expect(await isInSight(rule)).toBe(false)
  await button(page, /^Add Item \|/).tap()
  await expect.poll(() => isInSight(rule)).toBe(true)
  await button(page, 'Close').tap()

  await addDishes(
    page,
    ['Ais', 'Panas'].map((option) => ({ dish: 'Teh Tarik', options: [option] })),
  )
  await showCart(page)
  await button(page, 'ADD INSTRUCTIONS').tap()
  await page.getByRole('checkbox', { name: 'Teh Tarik Panas' }).waitFor()
})

test('a new line is in sight as soon as it is in the cart, so that nothing moves under the next tap', async () => {
  const page = await restaurant.tabletOf('waiter')
  await beginOrder(page)
  await addDishes(page, ['Nasi Putih'])
  const inSight = await page.getByRole('listitem').evaluateHandle(({ parentElement: list }) => {
    const seen: boolean[] = []
    const look = () => {
      const { bottom } = list!.lastElementChild!.getBoundingClientRect()
      seen.push(bottom <= list!.parentElement!.parentElement!.getBoundingClientRect().bottom + 1)
    }
    new MutationObserver(look).observe(list!, { childList: true })
    return seen
  })
  const dishes = [
    'Kari Ayam Kapitan',
    'Kangkung Belacan',
    'Ayam Pongteh',
    'Terung Berlada',
    'Tauhu Telur',
    'Sambal Udang Petai',
  ]
  await addDishes(page, dishes)
  await expect.poll(() => inSight.jsonValue()).toEqual(dishes.map(() => true))
})

test('a quantity that is deleted, or read over by a barcode, stays as it was', async () => {
  const page = await restaurant.tabletOf('waiter')
  await beginOrder(page)
  await addDishes(page, ['Nasi Putih'])
  const line = page.getByRole('group', { name: 'Nasi Putih' })
  await button(line, '1').tap()
  // Nobody types before the old count is marked.
  await expect.poll(() => page.evaluate(() => String(getSelection()))).toBe('1')
  await page.keyboard.type('12')
  await button(line, 'One more').tap()
  await page.keyboard.type('9556001712345')
  await page.keyboard.press('Enter')
  await button(line, '13').waitFor()

  // Not every scanner ends with Enter.
  await page.getByPlaceholder('Search Item').fill('Sirap Bandung')
  await button(line, '13').tap()
  await page.keyboard.type('9556001712345')
  await button(page, /^Sirap Bandung.* RM /).tap()
  await expect.poll(() => line.getByRole('textbox').inputValue()).toBe('13')

  await page.keyboard.type('25')
  await page.keyboard.press('Backspace')
  await page.keyboard.press('Backspace')
  await page.getByPlaceholder('Search Item').tap()
  await button(line, '13').waitFor()
})

test('a tap into the search after a dish was taken, or into a dial code, is for typing another', async () => {
  const page = await restaurant.tabletOf('waiter')
  await beginOrder(page)
  const search = page.getByPlaceholder('Search Item')
  for (const typed of ['nasi', ' put']) {
    await search.tap()
    await page.keyboard.type(typed)
  }
  await button(page, /^Nasi Putih/).tap()
  await search.tap()
  await page.keyboard.type('teh')
  expect(await search.inputValue()).toBe('teh')

  await button(page, /Customer$/).tap()
  await page.getByLabel('Dial Code').tap()
  await page.keyboard.type('65')
  await page.getByLabel('Customer Mobile Number').fill('9123 4567')
  await button(page, 'Save').tap()
  await button(page, /^\+65-91234567/).waitFor()
})

test('on a phone each fish is asked for its weight until somebody types it, however the cart is closed', async () => {
  const menu = await restaurant.records(menu_items)
  const named = (name: string) => menu.find(({ item_name }) => item_name === name)!
  await restaurant.change((edit) => {
    const crab = edit.objectForPrimaryKey(menu_items, named('Ketam Nipah Cili')._id)!
    crab.variations = named('Kerapu Seekor').variations
  })
  const crab = (option: string, portions = 1) => ({ dish: 'Ketam Nipah Cili', options: [option], portions })
  const page = await restaurant.phoneOf('waiter')
  const lines = page.getByRole('listitem')
  const weigh = async (place: number, grams: string) => {
    const weight = lines.nth(place).getByRole('textbox')
    await weight.and(page.locator(':focus')).waitFor()
    await page.keyboard.type(grams)
    expect(await weight.inputValue()).toBe(grams)
  }
  const closings = {
    arrow: () => button(page, 'Close').tap(),
    back: () => page.evaluate(() => history.back()),
  }
  const close = async (way: keyof typeof closings) => {
    await closings[way]()
    await lines.first().waitFor({ state: 'detached' })
  }

  await beginOrder(page)
  await addDishes(page, ['Siakap', crab('Sambal'), crab('Tiga Rasa'), 'Nasi Putih', crab('Sambal', 5)])
  await showCart(page)
  await weigh(0, '600')
  await lines.nth(0).getByRole('textbox').tap()
  await weigh(0, '1200')
  await button(lines.nth(3), '1').tap()
  await weigh(3, '3')
  await close('arrow')
  await addDishes(page, ['Udang Galah'])
  await showCart(page)
  await close('back')
  await showCart(page)
  await button(lines.nth(2), /^\d+$/).tap()
  await weigh(2, '800')
  await close('back')
  await showCart(page)
  await weigh(1, '700')
  await page.keyboard.press('Enter')
  await weigh(5, '900')
  await page.keyboard.press('Enter')
  await expect
    .poll(() => lines.getByText(/^QTY/).allInnerTexts())
    .toEqual(['QTY: 1200 gm', 'QTY: 700 gm', 'QTY: 800 gm', 'QTY: 500 gm', 'QTY: 900 gm'])
  await button(lines.nth(3), '3').waitFor()
  expect(await lines.getByRole('textbox').count()).toBe(0)
})

test('on a tablet what is typed is for the fish that was tapped, whatever count was open', async () => {
  const page = await restaurant.tabletOf('waiter')
  const tap = async (...dishes: string[]) => {
    for (const dish of dishes) await button(page, new RegExp(`^${dish} .*RM `)).tap()
  }
  const lines = page.getByRole('listitem')
  const count = (dish: string) => button(lines.filter({ hasText: dish }), /^\d+$/)

  await beginOrder(page)
  await button(page, /^Lauk-Pauk \d/).tap()
  await tap('Siakap', 'Udang Galah', 'Kangkung Belacan', 'Ayam Pongteh')
  await count('Kangkung Belacan').tap()
  await page.keyboard.type('3')
  await tap('Udang Galah')
  await page.keyboard.type('800')
  await tap('Siakap')
  await page.keyboard.type('650')
  await page.keyboard.press('Enter')
  await count('Siakap').waitFor()
  expect(await lines.getByRole('group').allInnerTexts()).toEqual(['650', '800', '3', '1'])
})

test('a cart whose page has gone is found again by whoever filled it, and nothing that was sent is', async () => {
  const page = await restaurant.phoneOf('waiter')
  const reload = async (role: Role = 'waiter') => {
    await page.reload()
    await unlock(page, dapurPandan.pins[role])
  }
  const bar = (text: RegExp) => button(page, text).waitFor()
  const weight = page.locator(':focus').and(page.getByLabel('QTY'))

  await beginOrder(page)
  await addDishes(page, ['Sirap Bandung', 'Siakap', 'Udang Galah'])
  await showCart(page)
  await button(page, /Customer$/).tap()
  await page.getByLabel('Customer Name').fill('Mei')
  await button(page, 'Save').tap()
  await button(page, /^Mei Customer$/i).waitFor()
  await weight.waitFor()
  await page.keyboard.type('600')
  await reload()
  await bar(/^3 Items/)
  await showCart(page)
  await button(page, /^Mei Customer$/i).waitFor()
  await weight.waitFor()
  await page.keyboard.type('800')
  await sendToKitchen(page, { table: '10', guests: 2 })
  const dishes = async () => {
    const orders = await restaurant.records(order_detail, { name: 'Mei' })
    return orders.map(({ items }) => items.map(({ item_quantity }) => item_quantity))
  }
  await expect.poll(dishes).toEqual([[1, 600, 800]])

  await openTable(page, '10')
  await button(panel(page), 'Add Item').tap()
  await addDishes(page, ['Nasi Putih'])
  await reload()
  await bar(/^1 Item /)
  await showCart(page)
  await Promise.all([page.waitForRequest('**/host/call/printDockets'), button(page, 'Create Order').tap()])
  await reload()
  await button(page, 'Create Order').waitFor()
  await expect.poll(dishes).toEqual([[1, 600, 800, 1]])

  await beginOrder(page)
  await addDishes(page, ['Nasi Putih'])
  await reload('cashier')
  await beginOrder(page)
  await bar(/^0 Items/)
})

test('on a phone Back leads out of a search and a category, and never takes an order along', async () => {
  const page = await restaurant.phoneOf('waiter')
  const back = () => page.evaluate(() => history.back())
  await beginOrder(page)
  await button(page, /^Lauk-Pauk \d/).tap()
  await addDishes(page, ['Nasi Putih'])
  await back()
  await page.getByRole('tab', { name: 'Lauk-Pauk', selected: true }).waitFor()
  await back()
  await button(page, /^Lauk-Pauk \d/).waitFor()
  await back()
  await page.getByText('press "Exit" in the cart').waitFor()
  await back()
  await showCart(page)
  await button(page, 'Exit').tap()
  await button(page, 'Create Order').waitFor()
})

test("a dish at the day's price asks for it, and its style comes on top", async () => {
  const menu = await restaurant.records(menu_items)
  const named = (name: string) => menu.find(({ item_name }) => item_name === name)!
  await restaurant.change((edit) => {
    const dish = edit.objectForPrimaryKey(menu_items, named('Tangkapan Hari Ini')._id)!
    dish.variations = named('Kerapu Seekor').variations
  })
  const page = await restaurant.phoneOf('waiter')
  await beginOrder(page)
  await page.getByPlaceholder('Search Item').fill('Tangkapan')
  for (const { typed, total } of [
    { typed: '45', total: '47.00' },
    { typed: '52.5', total: '54.50' },
  ]) {
    await button(page, /^Tangkapan Hari Ini.*Open Price/).tap()
    await page.getByRole('checkbox', { name: 'Tiga Rasa' }).tap()
    await button(page, 'Add Item | RM 0').tap()
    await page.getByRole('alert').getByText('Enter Price').waitFor()
    await page.getByRole('textbox', { name: 'Price' }).fill(typed)
    await button(page, `Add Item | RM ${total}`).tap()
  }
  await showCart(page)
  await sendToKitchen(page, { table: 'V6', guests: 2 })
  const prices = async () => {
    const [order] = await restaurant.records(order_detail, { table_no: 'V6' })
    const bill = order && (await restaurant.billOf(order.order_seq!))
    return bill && [bill.item_total, ...order.items.map(({ item_price }) => item_price)]
  }
  await expect.poll(prices).toEqual([101.5, 47, 54.5])
})
