/*
 * Reads the same four kinds of records from two sides, the server's database and the store of a
 * page, in one shape so that they can be compared. The server's side goes through the pool; the
 * device's side is a function run inside the page, whose result comes back as JSON text.
 */
import type { Pool } from 'pg'
import type { Page } from 'playwright-core'
import { readAsServer } from '../backend/sync'
import {
  cash_mgt,
  cash_mgt_entry,
  order_billing,
  order_detail,
  type Bill,
  type CashDrawer,
  type CashEntry,
  type Order,
} from '../src/database/schema'
import type { AppStore } from '../src/store'
import { house } from './atDesk'

/** The records in which an evening leaves its marks. */
export interface Books {
  orders: readonly Order[]
  bills: readonly Bill[]
  drawers: readonly CashDrawer[]
  journal: readonly CashEntry[]
}

export const booksOfServer = async (pool: Pool): Promise<Books> => ({
  orders: await readAsServer(pool, house.id, order_detail),
  bills: await readAsServer(pool, house.id, order_billing),
  drawers: await readAsServer(pool, house.id, cash_mgt),
  journal: await readAsServer(pool, house.id, cash_mgt_entry),
})

/** No screen shows all records at once, so they are read from the store that the screens are drawn from. */
export const booksOfDevice = async (page: Page): Promise<Books> => JSON.parse(await page.evaluate(readStore))

interface Fiber {
  return: Fiber
  memoizedProps: { store?: AppStore } | null
}

/**
 * Playwright sends only this function's source to the page, so it may use nothing else of this
 * module but types.
 */
function readStore(): string {
  const control = document.querySelector('[role=tab]')!
  // React hangs its fiber on the element under a key with a random ending, hence the search by
  // prefix. From there the way leads up to the first ancestor that was given a store.
  let fiber: Fiber = Object.entries(control).find(([key]) => key.startsWith('__reactFiber'))![1]
  while (!fiber.memoizedProps?.store) fiber = fiber.return
  const { orderList, orderBillingList, cashMgtList, cashMgtEntryList } =
    fiber.memoizedProps.store.getState().realmReducer
  const books: Books = {
    orders: orderList,
    bills: orderBillingList,
    drawers: cashMgtList,
    journal: cashMgtEntryList,
  }
  return JSON.stringify(books)
}
