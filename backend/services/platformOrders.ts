import { done, refused, type Route } from '../router'
import { houses } from '../sample'
import { takePlatformOrder } from '../sample/guestOrder'

const platforms = [
  { path: 'fp', id: 'foodpanda', idsField: 'fp_order_ids', settlement: 'offline_fpanda_settle' },
  { path: 'gf', id: 'grab', idsField: 'op_order_ids', settlement: 'offline_grab_settle' },
]

/**
 * Fetches orders from the delivery platforms; the app asks without its session. The platforms here know an order for
 * every id that ends in "-" and four digits, and always have one more that is new.
 */
export const routes: Route[] = platforms.map(({ path, id, idsField, settlement }) => ({
  method: 'POST',
  path: `api/offline-platforms/${path}/order/create`,
  open: true,
  async handle({ body, pool }) {
    const house = houses.find((each) => each.id === body.restaurant_id)
    const isLinked = house?.record.offline_platforms?.some((each) => each.id === id && each.sync === 1)
    if (!house || !isLinked) return refused('The restaurant is not on this platform', 404)
    const code = idsField in body ? /-(\d{4})$/.exec(String(body[idsField]))?.[1] : String(Date.now()).slice(-4)
    if (!code) return refused('The platform knows no such order', 404)

    const op_no = `${path.toUpperCase()}-${code}`
    const isNew = await takePlatformOrder(pool, house, { platform: id, op_no, settlement })
    return done({ statusCode: 201, data: { message: isNew ? '1 new order was fetched' : 'No order was new' } })
  },
}))
