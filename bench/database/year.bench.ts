/*
 * Measures how long a write on one till takes to reach another, first in a database without orders
 * and then in one with a year of them. The second measurement runs beside a minute of server work:
 * releasing orders for later, handling a promotion request and serving a full download to a new
 * device. One day of orders goes through the application's own code, and SQL multiplies it into
 * the other days. Once measuring has begun, browser, server and database are shut down even if a
 * step fails.
 */
import { on, once } from 'node:events'
import { tmpdir } from 'node:os'
import { setTimeout as pause } from 'node:timers/promises'
import type { Pool } from 'pg'
import { WebSocket } from 'ws'
import type { Account } from '../../backend/accounts'
import type { Reply } from '../../backend/router'
import { buildRestaurant } from '../../backend/sample/restaurant'
import { presetIndex, routes as presets } from '../../backend/services/presets'
import { releaseScheduledOrders } from '../../backend/services/scheduledOrders'
import { writeAsServer } from '../../backend/sync'
import { DeviceBrowser, servePage } from '../../e2e/database/devices'
import { readSettings } from '../../host/settings'
import { nowInSeconds } from '../../src/common/clock'
import { applySettings } from '../../src/common/config'
import { newUuid } from '../../src/common/randomText'
import type { ServerMessage } from '../../src/database/engine/sync/protocol'
import { restaurantSubscriptions } from '../../src/database/restaurantSubscriptions'
import { fillDay, house } from '../atDesk'
import { median } from '../median'
import { startService } from './service'

export const name = 'Tills of a restaurant that is a year old'

/**
 * Also the limit on how many orders and bills of the first day are copied. With 364 copies of that
 * day it makes 300 × 365 = 109,500 orders.
 */
const ordersADay = 300

export default async function run(report: (line: string) => void): Promise<void> {
  const served = await servePage(new URL('./page.ts', import.meta.url))
  const browser = new DeviceBrowser(served.address)
  const service = await startService()
  const { pool, line } = service
  const page = await browser.open()
  const longestWait = async () => {
    const waits = await page.evaluate((to) => window.benchmark.arriving(to, 300, 200), line)
    return `${Math.max(...waits).toFixed(0)} ms`
  }
  try {
    // Has to run before fillYear, while there are no orders yet.
    const whileNew = await longestWait()
    await fillYear(pool)
    // Both start together, so the tills are timed under load. If either fails, nothing is
    // reported.
    const [longest, work] = await Promise.all([longestWait(), aMinuteOfWork(pool, line)])
    report(`${ordersADay * 365} orders: what one till writes is on the other after ${longest} at most (under 300)`)
    report(`... while the server ${work}; in a new restaurant that does nothing else after ${whileNew}`)
  } finally {
    await browser.remove()
    served.close()
    await service.close()
  }
}

/**
 * A year of orders: one day, copied by the database without what is empty. Some orders for later and some tables were
 * never ended, and three guests a day have never paid.
 */
async function fillYear(pool: Pool): Promise<void> {
  applySettings(readSettings({ dataDir: tmpdir(), backendPort: 0 }))
  const { lasting } = buildRestaurant(house, 0, Math.floor(Date.now() / 1000))
  await writeAsServer(pool, house.id, (edit) => lasting.createIn(edit))
  await fillDay(pool, ordersADay)
  await pool.query(presetIndex)
  // The first 8 hex digits of an id are read as seconds and moved back by 86,400 a day, while the
  // rest stays: 66000000… becomes 65feae80… for day 1. An order and its bill get the same day
  // appended to their order_id, so they still belong together. The case tests bills first, and
  // what follows concerns orders only: place 1 stays open in the 29 latest copies, place 2 in
  // every tenth, places 3 to 5 in each, and the others are finished.
  await pool.query(`
    with numbered as (
      select *, row_number() over (partition by type order by body->>'order_id') as place from sync_records
      where type in ('order_detail', 'order_billing')
    )
    insert into sync_records (owner, type, id, number, device, body)
    select owner, type, moved.id, number, device,
      (json_strip_nulls(body)::jsonb || jsonb_build_object('_id', moved.id, 'order_id', body->>'order_id' || day) ||
      case when type = 'order_billing' and place > 5 then '{}'::jsonb
        when type = 'order_billing' then '{"balance": 10, "paid": 0, "payments": []}'
        when place = 1 and day < 30 then '{"order_status": 12, "finished_at": 0}'
        when place = 2 and day % 10 = 0 then '{"order_status": 3, "finished_at": 0}'
        when place between 3 and 5 then '{"order_status": 1, "finished_at": 0, "order_by": "user", "order_type": 1}'
        else jsonb_build_object('order_status', 4, 'finished_at', (body->>'created_at')::bigint - day * 86400)
        end)::json
    from (select * from numbered where place <= ${ordersADay}) as numbered, generate_series(1, 364) as day,
      lateral (select to_hex(('x' || left(id, 8))::bit(32)::bigint - day * 86400) || substr(id, 9) as id) as moved`)
  // Heartbeats, as many as the server remembers.
  await pool.query(`
    with counter as (update sync_counters set number = number + 100000 where owner like 'restaurant/%' returning *)
    insert into sync_units (owner, number, id, device, changes)
    select owner, number - past, gen_random_uuid(), 'a tablet', '[{"type": "restaurant_device", "id": "", "patch": {}}]'
    from counter, generate_series(0, 99999) as past`)
  // The planner's statistics don't know the bulk inserts yet, and queries could be planned as if
  // the tables were still small. The heartbeats fill just the numbers that the counter skipped:
  // from 700 it goes to 100,700, and they take 701 to 100,700.
  await pool.query('analyze')
}

/** What the server does beside the tills' writes, over and over. Returns how often, and how long a new device waited. */
async function aMinuteOfWork(pool: Pool, line: { url: string; token: string }): Promise<string> {
  const end = Date.now() + 60_000
  const account = { restaurant_id: house.id } as Account
  // Takes whichever route comes first in the list, so reordering the presets changes what is
  // measured here.
  const [{ handle }] = presets as { handle(request: object): Promise<Reply> }[]
  const downloads: number[] = []
  let rounds = 0
  // The time is checked only between rounds, so the last one may end after the minute. At least
  // one round runs, which gives the median a value.
  while (Date.now() < end) {
    await releaseScheduledOrders(pool, nowInSeconds())
    const reply = await handle({ account, pool, body: { coupon_name: house.discounts[0].code } })
    if (reply.status !== 1) throw new Error(reply.message)
    downloads.push(await download(line))
    rounds++
    // Limits the load to at most 30 rounds a minute, fewer when the work itself takes long.
    await pause(2000)
  }
  return `${rounds} times released orders for later, counted a promotion and served a new device (${median(downloads).toFixed(0)} ms)`
}

/** A new device fetches all that it needs. */
async function download({ url, token }: { url: string; token: string }): Promise<number> {
  const start = performance.now()
  const wanted = Object.fromEntries(
    restaurantSubscriptions(house.id, house.hq_id).map(({ type, since }) => [type.name, since?.(Date.now()) ?? '']),
  )
  const socket = new WebSocket(url)
  await once(socket, 'open')
  const missing = Object.keys(wanted)
  // A null cursor, a new device id and every type listed as missing make this a device that holds
  // nothing, however often it is called.
  socket.send(JSON.stringify({ kind: 'follow', token, device: newUuid(), cursor: null, wanted, missing, unsent: [] }))
  // The listener is attached in the same turn as the send, so no answer can slip by before it.
  // Progress 1 marks the end of the download.
  for await (const [text] of on(socket, 'message')) {
    const message = JSON.parse(String(text)) as ServerMessage
    if (message.kind === 'news' && message.progress === 1) break
  }
  socket.close()
  return performance.now() - start
}
