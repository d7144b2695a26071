import { expect, test, vi } from 'vitest'
import { nowInSeconds } from '../../common/clock'
import { openCounter } from '../../database/jobs/counter.fixture'
import { category, rd, sub_category } from '../../database/schema'
import { chooseOrderType } from '../../store/commands'
import { matching, selectOffer, type Listing } from './offer'
import { categoryAfterSwipe, mainMenu } from './swipes'

vi.mock('../../platform/storage')
vi.mock('../../platform/timers')

async function openMenu() {
  const counter = openCounter({ settings: { menu: { item_code: 4 } } })
  counter.realm.write((edit) => {
    for (const id of ['rice', 'drinks', 'empty']) edit.create(category, { id, name: id, status: 1 })
    edit.create(sub_category, { id: 'on', status: 6 })
    edit.create(sub_category, { id: 'off', status: 0 })
  })
  const usual = { category_id: 'rice', subcategory_id: 'on', order_type: 7 }
  for (const dish of [
    { item_name: 'Nasi (3 pcs.)', priority: 2 },
    { item_name: 'Lemak', item_code: 'N01', priority: 1 },
    { item_name: 'Sold out', next_available: nowInSeconds() + 600 },
    { item_name: 'Boxed', order_type: 4 },
    { item_name: 'Tea', category_id: 'drinks', subcategory_id: 'off' },
    { item_name: 'Stray', category_id: 'gone', priority: 3 },
    { item_name: 'Corkage', category_id: 'open', subcategory_id: 'open', status: 7 },
  ])
    counter.addDish({ ...usual, ...dish })
  await counter.press()
  return counter
}

const names = (listings: readonly Listing[]) => listings.map(({ name }) => name)

test('offers what can be sold for the order type, and finds it by any part of its shown name', async () => {
  const counter = await openMenu()
  const { shelves, dishes, openItems } = selectOffer(counter.state, 0)
  expect(Object.fromEntries(shelves.map((shelf) => [shelf.category.id, names(shelf.dishes)]))).toEqual({
    rice: ['(N01) Lemak', 'Nasi (3 pcs.)'],
    drinks: [],
  })
  expect(names(openItems)).toEqual(['Corkage'])
  expect(['n01', 'S.)', 'stray', '.*'].map((typed) => names(matching(dishes, typed)))).toEqual([
    ['(N01) Lemak'],
    ['Nasi (3 pcs.)'],
    ['Stray'],
    [],
  ])

  chooseOrderType(counter.store.dispatch, { entry: { order_type: 2 } })
  expect(names(selectOffer(counter.state, 0).dishes)).toContain('Boxed')
})

test('is worked out anew for another minute, not for a heartbeat', async () => {
  const counter = await openMenu()
  const offer = selectOffer(counter.state, 0)
  const { _id } = counter.state.realmReducer.restaurantDetail!
  counter.realm.write((edit) => void (edit.objectForPrimaryKey(rd, _id)!.last_active_time = 1))
  await counter.press()
  expect(selectOffer(counter.state, 0)).toBe(offer)
  expect(selectOffer(counter.state, 1)).not.toBe(offer)
})

test('brisk swipes turn the pages from the main menu to the last category', async () => {
  const { shelves } = selectOffer((await openMenu()).state, 0)
  const [first, last] = shelves.map((shelf) => shelf.category.id!)
  const after = (from: string, dx: number, speed = 1, dy = 0) => categoryAfterSwipe(shelves, from, { dx, dy, speed })
  expect([after(mainMenu, -90), after(first, -90), after(last, -90)]).toEqual([first, last, last])
  expect([after(last, 90), after(first, 90), after(mainMenu, 90)]).toEqual([first, mainMenu, mainMenu])
  expect([after(first, -90, 0.4), after(first, -90, 1, 81)]).toEqual([first, first])
})
