import { repriceOrder } from '../../src/billing/storedBill'
import { changeRefusal, refusalText } from '../../src/common/orderEnding'
import { OrderStatus } from '../../src/common/orderStatus'
import { discount, order_billing, order_detail, rd, type Discount, type Order } from '../../src/database/schema'
import { objectIdAt } from '../../src/database/schema/objectId'
import { done, refused, type Reply, type Route } from '../router'
import { writeAsServer, type Editor } from '../sync'
import { todayAt } from './today'

/** Preset discounts whose uses are counted: only the server knows what all devices have given away. */
export const routes: Route[] = [
  {
    // The cart is still the device's own: it only asks whether it may take the preset.
    method: 'POST',
    path: 'php/api/orders/cart/update_discount.php',
    handle: ({ account, body, pool }) =>
      writeAsServer(pool, account.restaurant_id, (edit) => {
        const preset = findPreset(edit, body.coupon_name)
        return reasonAgainst(edit, preset, null) ?? done({}, 'Discount applied')
      }),
  },
  {
    method: 'POST',
    path: 'php/order/apply_mm_discount.php',
    handle: ({ account, body, pool }) =>
      writeAsServer(pool, account.restaurant_id, (edit) => {
        const order = edit.objects(order_detail, { order_id: String(body.order_id ?? '') })[0]
        if (!order) return refused('This order is not known yet. Please try again.')
        const refusal = refusalText(order, changeRefusal)
        if (refusal) return refused(refusal)
        if (body.action === 'remove') return setPreset(edit, order, null)

        const preset = findPreset(edit, body.coupon_name)
        return reasonAgainst(edit, preset, order) ?? setPreset(edit, order, preset!)
      }),
  },
]

const findPreset = (edit: Editor, code: unknown) =>
  edit.objects(discount, { code: String(code ?? ''), status: 1 })[0] ?? null

const isOff = ({ order_status }: Order) =>
  order_status === OrderStatus.Cancelled || order_status === OrderStatus.Deleted

/** Why the preset can't be given, or nothing. A limit of 0 or none is no limit. */
function reasonAgainst(edit: Editor, preset: Discount | null, order: Order | null): Reply | null {
  if (!preset) return refused('Invalid Coupon Code')
  const now = Date.now()
  const { start_date, end_date, coupon_limit } = preset
  if (start_date && now < Date.parse(start_date)) return refused('This promotion has not started yet')
  if (end_date && now > endOf(end_date, start_date)) return refused('This promotion has ended')

  const started = objectIdAt(Date.parse(start_date ?? '') || 0)
  const uses = edit
    .objects(order_detail, { coupon_id: preset.coupon_id!, _id: { atLeast: started } })
    .filter((one) => one._id !== order?._id && !isOff(one))
  const isToday = todayAt(edit.objects(rd)[0])
  const ofToday = (one: Order) => isToday(one.created_at!)
  const ofGuest = (one: Order) => !!order && one.phone === order.phone
  const counted: [limit: number | null | undefined, used: number][] = [
    [coupon_limit?.total_coupons, uses.length],
    [coupon_limit?.daily_coupons, uses.filter(ofToday).length],
    [coupon_limit?.customer_coupons, uses.filter(ofGuest).length],
    [coupon_limit?.daily_customer_coupons, uses.filter(ofGuest).filter(ofToday).length],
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

  const fields = {
    coupon_id: preset?.coupon_id ?? '',
    coupon_name: preset?.code ?? '',
    dtype: preset ? (preset.discount_type === 'fixed' ? 'fixed' : 'per') : '',
    dvalue: preset?.value ?? 0,
    reason: '',
  }
  const priced = repriceOrder({ ...order, ...fields }, bill, restaurant, preset)
  if (preset && !priced.bill.fees.some(({ id, fee }) => id === 'coupon_discount' && fee)) {
    return refused('This promotion does not fit the order')
  }
  Object.assign(order, fields, priced.order)
  Object.assign(bill, priced.bill)
  return done({}, preset ? 'Discount applied' : 'Discount removed')
}
