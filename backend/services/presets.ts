import type { Pool } from 'pg'
import { givenPreset, noDiscount } from '../../src/billing/presets'
import { repriceOrder } from '../../src/billing/storedBill'
import { phoneOf } from '../../src/common/anonymousCustomer'
import { changeRefusal, refusalText } from '../../src/common/orderEnding'
import { OrderStatus } from '../../src/common/orderStatus'
import { discount, order_billing, order_detail, rd, type Discount, type Order } from '../../src/database/schema'
import { objectIdAt } from '../../src/database/schema/objectId'
import { done, refused, type Reply, type Route } from '../router'
import { transaction, writeInside, type Editor } from '../sync'
import { todayAt } from './today'

/** Preset discounts whose uses are counted: only the server knows what all devices have given away. */
export const routes: Route[] = [
  {
    // The cart is still the device's own: it only asks whether it may take the preset.
    method: 'POST',
    path: 'php/api/orders/cart/update_discount.php',
    handle: ({ account, body, pool }) =>
      withUses(pool, account.restaurant_id, body, (edit, uses) => {
        const preset = findPreset(edit, body.coupon_name)
        return reasonAgainst(edit, preset, null, uses) ?? done({}, 'Discount applied')
      }),
  },
  {
    method: 'POST',
    path: 'php/order/apply_mm_discount.php',
    handle: ({ account, body, pool }) =>
      withUses(pool, account.restaurant_id, body, (edit, uses) => {
        const order = findOrder(edit, body.order_id)
        if (!order) return refused('This order is not known yet. Please try again.')
        const refusal = refusalText(order, changeRefusal)
        if (refusal) return refused(refusal)
        if (body.action === 'remove') return setPreset(edit, order, null)

        const preset = findPreset(edit, body.coupon_name)
        return reasonAgainst(edit, preset, order, uses) ?? setPreset(edit, order, preset!)
      }),
  },
]

const findPreset = (edit: Editor, code: unknown) =>
  edit.objects(discount, { code: String(code ?? ''), status: 1 })[0] ?? null

const findOrder = (edit: Editor, order_id: unknown) =>
  edit.objects(order_detail, { order_id: String(order_id ?? '') })[0] ?? null

/** Of all time, besides the order that asks. */
interface Uses {
  all: number
  /** By the guest of this order, if it names one. */
  ofGuest: number
}

export const presetIndex = `
  create index if not exists sync_records_preset
    on sync_records (owner, (body->>'coupon_id'), (body->>'order_status'), (body->>'phone'), id)
    where type = 'order_detail' and body->>'coupon_id' <> '';`

/** A cancelled or deleted order gives its use back. */
const counting = Object.values(OrderStatus).filter(
  (status) => status !== OrderStatus.Cancelled && status !== OrderStatus.Deleted,
)

/**
 * Runs a write that knows how often its preset has been used. The database counts that, because over the years it may
 * be more than can be read while the restaurant waits.
 */
const withUses = (
  pool: Pool,
  restaurantId: string,
  { coupon_name, order_id }: Record<string, unknown>,
  run: (edit: Editor, uses: Uses) => Reply,
): Promise<Reply> =>
  transaction(pool, async (client) => {
    const [phone, ...asked] = await writeInside(client, restaurantId, (edit) => {
      const [preset, order] = [findPreset(edit, coupon_name), findOrder(edit, order_id)]
      const start = objectIdAt(Date.parse(preset?.start_date ?? '') || 0)
      return [order && phoneOf(order), preset?.coupon_id ?? '', start, order?._id ?? '']
    })
    const count = async (condition: string, ...values: string[]): Promise<number> => {
      const { rows } = await client.query(
        `select count(*) from sync_records
         where owner = $1 and type = 'order_detail' and body->>'coupon_id' = $2 and body->>'coupon_id' <> ''
           and id >= $3 and id <> $4 and body->>'order_status' = any($5) ${condition}`,
        [`restaurant/${restaurantId}`, ...asked, counting.map(String), ...values],
      )
      return Number(rows[0].count)
    }
    const uses = { all: await count(''), ofGuest: phone ? await count(`and body->>'phone' = $6`, phone) : 0 }
    return writeInside(client, restaurantId, (edit) => run(edit, uses))
  })

/** Why the preset can't be given, or nothing. A limit of 0 or none is no limit. */
function reasonAgainst(edit: Editor, preset: Discount | null, order: Order | null, uses: Uses): Reply | null {
  if (!preset) return refused('Invalid Coupon Code')
  const now = Date.now()
  const { start_date, end_date, coupon_limit } = preset
  if (start_date && now < Date.parse(start_date)) return refused('This promotion has not started yet')
  if (end_date && now > endOf(end_date, start_date)) return refused('This promotion has ended')

  const isToday = todayAt(edit.objects(rd)[0])
  const ofToday = edit
    .objects(order_detail, {
      coupon_id: preset.coupon_id!,
      order_status: counting,
      _id: { atLeast: objectIdAt(now - 2 * 86_400_000) },
    })
    .filter((one) => one._id !== order?._id && isToday(one.created_at!))
  const guest = order && phoneOf(order)
  const counted: [limit: number | null | undefined, used: number][] = [
    [coupon_limit?.total_coupons, uses.all],
    [coupon_limit?.daily_coupons, ofToday.length],
    [coupon_limit?.customer_coupons, uses.ofGuest],
    [coupon_limit?.daily_customer_coupons, guest ? ofToday.filter((one) => phoneOf(one) === guest).length : 0],
  ]
  return counted.some(([limit, used]) => limit && used >= limit) ? refused('This promotion is used up') : null
}

/** A promotion that starts and ends at the same moment runs through that whole day. */
const endOf = (end: string, start: string | null) =>
  start === end ? new Date(end).setUTCHours(23, 59, 59, 999) : Date.parse(end)

function setPreset(edit: Editor, order: Order, preset: Discount | null): Reply {
  const bill = edit.objects(order_billing, { order_id: order.order_id })[0]
  const [restaurant] = edit.objects(rd)
  if (!bill) return refused('The bill of this order is not known yet. Please try again.')

  const fields = preset ? givenPreset(preset) : { ...noDiscount, coupon_terms: null }
  const priced = repriceOrder({ ...order, ...fields }, bill, restaurant, preset)
  if (preset && !priced.bill.fees.some(({ id, fee }) => id === 'coupon_discount' && fee)) {
    return refused('This promotion does not fit the order')
  }
  Object.assign(order, fields, priced.order)
  Object.assign(bill, priced.bill)
  return done({}, preset ? 'Discount applied' : 'Discount removed')
}
