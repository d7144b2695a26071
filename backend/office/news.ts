/*
 * Tells the page what guests have done, by polling the database while the page's request stays
 * open. Order changes and guest calls are numbered apart, so a mark joins both numbers, as in
 * "120-7", and the page hands it back with its next request.
 */
import { setTimeout as delay } from 'node:timers/promises'
import type { Pool } from 'pg'
import { order_detail, type Order } from '../../src/database/schema'
import { changedSince } from '../sync'

export const guestCallTables = `
  create table if not exists guest_calls (
    id bigint generated always as identity primary key,
    restaurant_id text not null,
    action text not null,
    table_no text not null
  );`

export type GuestCall = 'table_notification' | 'cash_collect'

export async function addGuestCall(pool: Pool, restaurantId: string, action: GuestCall, tableNo: string) {
  const values = [restaurantId, action, tableNo]
  await pool.query('insert into guest_calls (restaurant_id, action, table_no) values ($1, $2, $3)', values)
}

const lookEvery = 500
const longestWait = 15_000

/**
 * What guests have done after a mark, as the messages that the page passes on, and the next mark. The answer waits
 * for news, so the page needs no timer: a browser slows those of a hidden page to one a minute.
 */
export async function waitForNews(pool: Pool, restaurantId: string, after = '') {
  // Without a readable mark both numbers are undefined, and the first look returns at once with a
  // mark to start from. Fifteen digits still fit a number exactly.
  const [, orderMark, callMark] = /^(\d{1,15})-(\d{1,15})$/.exec(after)?.map(Number) ?? []
  for (let waited = 0; ; waited += lookEvery) {
    const orders = await changedSince(pool, restaurantId, order_detail, orderMark)
    const calls = await callsSince(pool, restaurantId, callMark)
    const messages = [...orders.records.flatMap(messageAbout), ...calls.messages]
    const news = { messages, mark: `${orders.mark}-${calls.mark}` }
    // Quiet requests end too, after 30 pauses of half a second, with no messages and a mark to go
    // on from.
    if (messages.length > 0 || orderMark === undefined || waited >= longestWait) return news
    await delay(lookEvery, null, { ref: false })
    // The pool is shutting down, so another round would query a closed pool.
    if (pool.ending) return news
  }
}

const actionOfStatus: Record<number, string> = {
  1: 'order_created',
  2: 'order_accepted',
  5: 'order_updated',
  6: 'order_declined',
  11: 'order_created',
  12: 'order_accepted',
}

function messageAbout({ order_id, order_status, order_by, items }: Order) {
  const action = actionOfStatus[order_status ?? 0]
  const isByStaff = order_by === 'MM' || order_by === 'mPOS'
  return action && !isByStaff ? [{ action, order_id, data: { itr: items.at(-1)?.itr ?? 1 } }] : []
}

async function callsSince(pool: Pool, restaurantId: string, mark: number | undefined) {
  const { rows } = await pool.query(
    'select id, action, table_no from guest_calls where restaurant_id = $1 and id > $2 order by id desc limit 20',
    [restaurantId, mark ?? 0],
  )
  // The query takes the newest twenty, newest first; they are turned round to be told in the order
  // they happened. Without a mark, old calls stay untold.
  const fresh = mark === undefined ? [] : rows.toReversed()
  return {
    mark: rows[0]?.id ?? mark ?? 0,
    messages: fresh.map(({ action, table_no }) => ({ action, data: { table_no } })),
  }
}
