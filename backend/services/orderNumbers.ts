import { order_detail, rd } from '../../src/database/schema'
import { objectIdAt } from '../../src/database/schema/objectId'
import { done, type Route } from '../router'
import { readAsServer } from '../sync'
import { todayAt } from './today'

/** An order's sequence begins with the code of the device that has numbered it. */
const deviceCode = `upper(split_part(body->>'order_seq', '-', 1))`
/** A counter has four digits, and more once those are used up: the longest number is the last one. */
const [length, number] = [`length(body->>'order_no')`, `(body->>'order_no') collate "C"`]

/** Every device asks for its last number several times a minute, so the answer must not cost more with every order. */
export const orderNumberIndex = `
  drop index if exists sync_records_order_no;
  create index if not exists sync_records_device_order_no
    on sync_records (owner, ${deviceCode}, ${length}, ${number}) where type = 'order_detail';`

/** The last numbers that the restaurant's orders have; a device goes on from there. */
export const routes: Route[] = [
  {
    method: 'GET',
    path: 'api/orders/seq-no/:restaurant_id/:user_type',
    async handle({ account, pool }) {
      const [restaurant] = await readAsServer(pool, account.restaurant_id, rd)
      const aDayAgo = objectIdAt(Date.now() - 86_400_000)
      const orders = await readAsServer(pool, account.restaurant_id, order_detail, { _id: { atLeast: aDayAgo } })
      const isToday = todayAt(restaurant)
      const numbers = orders
        .filter(({ created_at }) => isToday(created_at!))
        .map(({ order_seq }) => Number(order_seq?.split('-').at(-1)) || 0)
      return done({ data: String(Math.max(0, ...numbers)) })
    },
  },
  {
    // The number alone doesn't tell its device: "1" with five digits reads like "10" with four.
    method: 'GET',
    path: 'api/orders/order-no/:restaurant_id/:prefix',
    async handle({ account, params, pool }) {
      const prefix = params.prefix.toUpperCase()
      const [restaurant] = await readAsServer(pool, account.restaurant_id, rd)
      const { rows } = await pool.query(
        `select body->>'order_no' as order_no from sync_records
         where owner = $1 and type = 'order_detail' and ${deviceCode} = $2 and starts_with(body->>'order_no', $3)
         order by ${length} desc, ${number} desc limit 1`,
        [`restaurant/${account.restaurant_id}`, prefix.slice(restaurant?.ruid?.length), prefix],
      )
      return done({ data: rows[0]?.order_no ?? `${prefix}0000` })
    },
  },
]
