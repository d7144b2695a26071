import type { Charge } from '../../backend/payments/charges'
import { ownerOf } from '../../backend/sync/tables'
import {
  cash_mgt,
  cash_mgt_entry,
  cash_report,
  discount,
  order_billing,
  order_detail,
  rd,
  user_coupon,
  type RecordOf,
} from '../../src/database/schema'
import { chargesOf } from '../happenings/bank'
import type { Till } from '../page/app'
import type { PrintedSlip } from '../printers'
import type { Restaurant } from '../restaurant'

const types = { order_detail, order_billing, cash_mgt, cash_mgt_entry, cash_report, discount, user_coupon, rd }
type Types = typeof types

/** What the restaurant has at a quiet moment: the server's records, and its tills as their staff see them. */
export type Books = { [Name in keyof Types]: RecordOf<Types[Name]>[] } & {
  tills: readonly Till[]
  /** Orders, by their ids, whose latest past nobody knows any more. */
  forgotten: ReadonlySet<string>
  /** What the card terminal asks guests for. */
  charges: readonly Charge[]
  /** All that the printers have printed, and what staff have read. */
  paper: readonly PrintedSlip[]
  told: readonly string[]
}

export async function bookOf(restaurant: Restaurant): Promise<Books> {
  const { devices, printers } = restaurant
  const records = await recordsOf(restaurant)
  const lists = Object.keys(types).map((name) => [name, [...records.get(name)!.values()]])
  return {
    ...Object.fromEntries(lists),
    tills: devices.flatMap(({ till }) => till ?? []),
    forgotten: restaurant.forgottenOrders,
    // A code that a guest has scanned can't be called off.
    charges: (await chargesOf(restaurant)).filter(({ way }) => way === 'terminal'),
    paper: printers.paper,
    told: devices.flatMap((device) => device.told),
  }
}

const readBefore = new WeakMap<Restaurant, { mark: number; records: Map<string, Map<string, object>> }>()

/** A year's records by their types. Only those are read that have changed since the last quiet moment. */
async function recordsOf(restaurant: Restaurant) {
  const { pool, house } = restaurant
  const names = Object.keys(types)
  const { mark, records } = readBefore.get(restaurant) ?? {
    mark: 0,
    records: new Map(names.map((name) => [name, new Map<string, object>()])),
  }
  const { rows } = await pool.query(
    'select type, id, number, body from sync_records where owner = $1 and number > $2 and type = any($3)',
    [ownerOf(rd.name, { restaurant_id: house.id, hq_id: house.hq_id }), mark, names],
  )
  for (const { type, id, body } of rows) {
    if (body) records.get(type)!.set(id, body)
    else records.get(type)!.delete(id)
  }
  readBefore.set(restaurant, { mark: Math.max(mark, ...rows.map(({ number }) => Number(number))), records })
  return records
}

/** For a server that has lost records: by their numbers it would seem to have no news. */
export const readAnew = (restaurant: Restaurant): unknown => readBefore.delete(restaurant)

export { types }
