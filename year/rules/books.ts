import type { Charge } from '../../backend/payments/charges'
import { readAsServer } from '../../backend/sync'
import {
  cash_mgt,
  cash_mgt_entry,
  cash_report,
  order_billing,
  order_detail,
  rd,
  user_coupon,
  type RecordOf,
  type RecordType,
} from '../../src/database/schema'
import { chargesOf } from '../happenings/bank'
import type { Till } from '../page/app'
import type { PrintedSlip } from '../printers'
import type { Restaurant } from '../restaurant'

const types = { order_detail, order_billing, cash_mgt, cash_mgt_entry, cash_report, user_coupon, rd }
type Types = typeof types

/** What the restaurant has at a quiet moment: the server's records, and its tills as their staff see them. */
export type Books = { [Name in keyof Types]: RecordOf<Types[Name]>[] } & {
  tills: readonly Till[]
  /** What the card terminal asks guests for. */
  charges: readonly Charge[]
  /** All that the printers have printed, and what staff have read. */
  paper: readonly PrintedSlip[]
  told: readonly string[]
}

export async function bookOf(restaurant: Restaurant): Promise<Books> {
  const { pool, house, devices, printers } = restaurant
  const read = async ([name, type]: [string, RecordType]) => [name, await readAsServer(pool, house.id, type)]
  const records = await Promise.all(Object.entries(types).map(read))
  return {
    ...Object.fromEntries(records),
    tills: devices.flatMap(({ till }) => till ?? []),
    charges: await chargesOf(restaurant),
    paper: printers.paper,
    told: devices.flatMap((device) => device.told),
  }
}

export { types }
