import { order_detail, rd } from '../../src/database/schema'
import { objectIdAt } from '../../src/database/schema/objectId'
import { done, type Route } from '../router'
import { readAsServer } from '../sync'
import { todayAt } from './today'

/** Every device asks for its last number several times a minute, so the answer must not cost more with every order. */
export const orderNumberIndex = `
  create index if not exists sync_records_order_no
    on sync_records (owner, length(body->>'order_no'), (body->>'order_no') collate "C") where type = 'order_detail';`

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
    // A counter has four digits, and more once those are used up: the longest number is the last one.
    method: 'GET',
    path: 'api/orders/order-no/:restaurant_id/:prefix',
    async handle({ account, params, pool }) {
      const prefix = params.prefix.toUpperCase()
      const { rows } = await pool.query(
        `select last.order_no from generate_series(7, 4, -1) as digits, lateral (
           select body->>'order_no' as order_no from sync_records
           where owner = $1 and type = 'order_detail' and length(body->>'order_no') = length($2) + digits
             and (body->>'order_no') collate "C" between $2 and $2 || '~'
           order by (body->>'order_no') collate "C" desc limit 1
         ) as last limit 1`,
        [`restaurant/${account.restaurant_id}`, prefix],
      )
      return done({ data: rows[0]?.order_no ?? `${prefix}0000` })
    },
  },
]
