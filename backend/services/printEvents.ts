import type { Pool } from 'pg'
import { isDeclined, isDeletedOrder, isOff } from '../../src/common/orderStatus'
import { newUuid } from '../../src/common/randomText'
import { order_detail, rd, type Order } from '../../src/database/schema'
import { tellsKitchenOfVoids } from '../../src/slips'
import type { PrintDataRecord } from '../../src/slips/printRecord'
import { done, refused, type Route } from '../router'
import { readAsServer } from '../sync'
import { tellTrouble } from '../trouble'
import { composeDockets } from './composeDockets'

/** A slip that the server wants printed, composed as print records. */
export interface PrintEvent {
  restaurant_id: string
  printer_id: string
  counter_name: string
  order_id: string
  order_seq: string
  order_name: string
  order_created_at: number
  itr: number
  print_data: PrintDataRecord[]
  reprint_data?: object[]
  /** It was printed, or not, in a time of which the server knows nothing any more. */
  may_be_printed?: boolean
}

export const printEventTables = `
  create table if not exists print_events (
    printing_id text primary key,
    restaurant_id text not null,
    printer_id text not null,
    event jsonb not null,
    created_at timestamptz not null default now(),
    attempts int not null default 0,
    lent_to text,
    lent_until timestamptz not null default '-infinity',
    ended_at timestamptz
  );
  create index if not exists pending_print_events on print_events (restaurant_id, created_at) where ended_at is null;`

export async function addPrintEvent(pool: Pool, event: PrintEvent): Promise<string> {
  const printing_id = newUuid()
  await pool.query('insert into print_events (printing_id, restaurant_id, printer_id, event) values ($1, $2, $3, $4)', [
    printing_id,
    event.restaurant_id,
    event.printer_id,
    event,
  ])
  return printing_id
}

/** An old copy of the data was put back: what waited when it was made may have been printed since. */
export async function markOpenPrints(pool: Pool): Promise<void> {
  await pool.query(`update print_events set event = event || '{"may_be_printed": true}' where ended_at is null`)
}

/** Whole dockets lie in the events: those of earlier days go, as they have gone from the devices. */
export async function forgetOldPrints(pool: Pool): Promise<void> {
  await pool.query(`delete from print_events where created_at < now() - interval '2 days'`)
}

export async function forgetOldPrintsDaily(pool: Pool): Promise<{ close(): void }> {
  const forget = () => forgetOldPrints(pool).catch((cause) => tellTrouble('Old prints stay:', cause))
  await forget()
  const timer = setInterval(forget, 24 * 3600_000)
  return { close: () => clearInterval(timer) }
}

/** Makes the events that wait as old as late ones are. */
export async function agePrintEvents(pool: Pool): Promise<void> {
  await pool.query(`update print_events set created_at = created_at - interval '3 minutes' where ended_at is null`)
}

export const routes: Route[] = [
  {
    // An event is lent to one device at a time, for as long as a batch takes to print. What waits in that device's
    // queue stays lent; what was neither printed nor given back goes to whoever asks next. A device that asks without
    // having it has lost the answer. One that tells the kitchen of a change to an order asks for all that is to be
    // printed of that order first, whichever printers it can reach, and whoever has it: the host prints it once.
    method: 'POST',
    path: 'api/print/fetch',
    async handle({ account, body, pool }) {
      const device = String(body.device_uid ?? '')
      const waiting = texts(body.exclude_printing_ids)
      const ofOrder = typeof body.order_id === 'string' ? body.order_id : null
      await pool.query(
        `update print_events set lent_until = now() + interval '60 seconds'
         where restaurant_id = $1 and lent_to = $2 and printing_id = any($3) and ended_at is null`,
        [account.restaurant_id, device, waiting],
      )
      const { rows } = await pool.query(
        `update print_events set attempts = attempts + 1, lent_to = $2, lent_until = now() + interval '60 seconds'
         where printing_id in (
           select printing_id from print_events
           where restaurant_id = $1 and ended_at is null and not printing_id = any($4)
             and (event->>'order_id' = $5 or printer_id = any($3) and (lent_until < now() or lent_to = $2))
           order by created_at limit case when $5::text is null then 10 end for update skip locked)
         returning *`,
        [account.restaurant_id, device, texts(body.printer_ids), waiting, ofOrder],
      )
      const events = await asTheyStand(pool, rows.sort(byAge), ofOrder)
      return done({ success: true, data: events.map(toPrintEvent) })
    },
  },
  {
    method: 'PUT',
    path: 'api/print',
    async handle({ account, body, pool }) {
      const ended = body.printed === true || body.print_not_needed === 1
      const { rowCount } = await pool.query(
        `update print_events set lent_until = '-infinity', ended_at = case when $3 then now() else ended_at end
         where restaurant_id = $1 and printing_id = $2`,
        [account.restaurant_id, String(body.printing_id ?? ''), ended],
      )
      return rowCount ? done({ success: true }) : refused('There is no such print')
    },
  },
  {
    method: 'GET',
    path: 'api/print/pending-events',
    async handle({ account, pool }) {
      const { rows } = await pool.query(
        `select * from print_events
         where restaurant_id = $1 and ended_at is null and created_at < now() - interval '3 minutes'
         order by created_at`,
        [account.restaurant_id],
      )
      const orders = groupBy(await asTheyStand(pool, rows), (row) => row.event.order_id)
      return done({ data: [...orders.values()].map(toDelayedOrder) })
    },
  },
]

interface EventRow {
  printing_id: string
  printer_id: string
  event: PrintEvent
  created_at: Date
  attempts: number
}

const byAge = (a: EventRow, b: EventRow) => a.created_at.getTime() - b.created_at.getTime()

/**
 * What has been voided while a docket waited is still on it where a slip of its own says that it is off: whoever adds
 * up both must cook what is left. Elsewhere it is on it no more. A docket of which nothing is left is over, unless the
 * slip that calls off the last of `changing` comes right after it.
 */
async function asTheyStand(pool: Pool, rows: EventRow[], changing: string | null = null): Promise<EventRow[]> {
  if (!rows.length) return []
  const { restaurant_id } = rows[0].event
  const order_id = rows.map(({ event }) => event.order_id)
  const [orders, [restaurant]] = await Promise.all([
    readAsServer(pool, restaurant_id, order_detail, { order_id }),
    readAsServer(pool, restaurant_id, rd),
  ])
  const isVoidTold = tellsKitchenOfVoids(restaurant)
  const left: EventRow[] = []
  for (const row of rows) {
    const { event } = row
    const order = orders.find((each) => each.order_id === event.order_id)
    const isJustVoided = order?.order_id === changing && !order.canceled_at && !isDeletedOrder(order)
    const isWhole = !order || (isVoidTold && (isJustVoided || !isOff(order)) && !order.items.some(isDeclined))
    // Devices ask again and again for what is late, and most of it is as it was ordered.
    const print_data = isWhole || !hasLess(order) ? event.print_data : await docketOf(pool, row, order)
    if (print_data.length) left.push({ ...row, event: { ...event, print_data } })
    else await pool.query('update print_events set ended_at = now() where printing_id = $1', [row.printing_id])
  }
  return left
}

const hasLess = (order: Order) => isOff(order) || order.void_items.length > 0 || order.items.some(isDeclined)

/** Of the round's dockets as they are now, the one for this event. Some dishes have several that are alike. */
async function docketOf(pool: Pool, { printing_id, printer_id, event }: EventRow, order: Order) {
  if (isOff(order)) return []
  const [{ dishes }] = event.print_data
  const { rows: alike } = await pool.query(
    `select printing_id from print_events
     where printer_id = $1 and event @> $2 and event->'print_data'->0->'dishes' is not distinct from $3
     order by created_at`,
    [printer_id, { order_id: event.order_id, itr: event.itr }, dishes ? JSON.stringify(dishes) : null],
  )
  const place = alike.findIndex((other) => other.printing_id === printing_id)
  const isMeant = (docket: PrintDataRecord) =>
    (docket.ptr_id ?? 'master') === printer_id &&
    (docket.dishes ? docket.dishes.every((dish) => dishes?.includes(dish)) : !dishes)
  const dockets = await composeDockets(pool, order, event.itr)
  return dockets.filter(isMeant).slice(place, place + 1)
}

function toPrintEvent({ printing_id, attempts, event }: EventRow) {
  const { order_id, itr, print_data, reprint_data = [], may_be_printed } = event
  // Handed out for the first time, an event has been tried 0 times.
  const attempt_count = Math.max(attempts - 1, 0)
  return {
    event_data: { printing_id, order_id, itr, attempt_count, print_not_needed: 0, is_printed: false, may_be_printed },
    print_data,
    reprint_data,
  }
}

function toDelayedOrder(rows: EventRow[]) {
  const { order_id, order_seq, order_name, order_created_at } = rows[0].event
  return {
    order_id,
    order_seq,
    order_name,
    order_created_at,
    order_delay_print_event_count: rows.length,
    itrData: [...groupBy(rows, (row) => row.event.itr)].map(([itr, ofRound]) => ({
      itr,
      itr_events: [...groupBy(ofRound, (row) => row.printer_id)].map(([printer_id, ofPrinter]) => ({
        printer_id,
        counter_name: ofPrinter[0].event.counter_name,
        print_status: 0,
        printer_events: ofPrinter.map(toPrintEvent),
      })),
    })),
  }
}

function groupBy<T, K>(values: T[], keyOf: (value: T) => K): Map<K, T[]> {
  const groups = new Map<K, T[]>()
  for (const value of values) groups.set(keyOf(value), [...(groups.get(keyOf(value)) ?? []), value])
  return groups
}

const texts = (value: unknown) => (Array.isArray(value) ? value.map(String) : [])
