import { order_detail, rd } from '../../src/database/schema'
import { done, type Route } from '../router'
import { readAsServer } from '../sync'

/** The last numbers that the restaurant's orders have; a device goes on from there. */
export const routes: Route[] = [
  {
    method: 'GET',
    path: 'api/orders/seq-no/:restaurant_id/:user_type',
    async handle({ account, pool }) {
      const [{ time_zone }] = await readAsServer(pool, account.restaurant_id, rd)
      const orders = await readAsServer(pool, account.restaurant_id, order_detail, { date: today(time_zone) })
      const last = Math.max(0, ...orders.map(({ order_seq }) => Number(order_seq?.split('-').at(-1)) || 0))
      return done({ data: String(last) })
    },
  },
  {
    method: 'GET',
    path: 'api/orders/order-no/:restaurant_id/:prefix',
    async handle({ account, params, pool }) {
      const prefix = params.prefix.toUpperCase()
      const orders = await readAsServer(pool, account.restaurant_id, order_detail)
      const counters = orders.flatMap(({ order_no }) =>
        order_no?.startsWith(prefix) ? Number.parseInt(order_no.slice(prefix.length), 36) : [])
      const last = Math.max(0, ...counters.filter(Number.isFinite))
      return done({ data: prefix + last.toString(36).toUpperCase().padStart(4, '0') })
    },
  },
]

/** The restaurant's calendar day, "YYYY-MM-DD". */
const today = (timeZone: string | null) =>
  new Intl.DateTimeFormat('en-CA', { timeZone: timeZone ?? 'Asia/Kuala_Lumpur' }).format(new Date())
