import { phoneOf } from '../../src/common/anonymousCustomer'
import { OrderStatus } from '../../src/common/orderStatus'
import type { Books } from './books'

/** No promotion is on more orders than it is good for, in all or of one guest, and each has its own terms there. */
export function promotionsKeepTerms({ order_detail: orders, discount: promotions }: Books): string[] {
  const ended: unknown[] = [OrderStatus.Cancelled, OrderStatus.Deleted]
  return promotions.flatMap(({ coupon_id, code, start_date, coupon_limit }) => {
    const uses = orders.filter((order) => order.coupon_id === coupon_id && !ended.includes(order.order_status))
    // A server that had lost its clock has dated some orders years ago.
    const counted = uses.filter(({ created_at }) => created_at! * 1000 >= Date.parse(start_date!))
    const ofGuest = (phone: string) => (phone ? counted.filter((order) => phoneOf(order) === phone).length : 0)
    const { total_coupons, customer_coupons } = coupon_limit ?? {}
    const isOver = (limit: number | null | undefined, count: number) => Boolean(limit) && count > limit!
    const mixed = uses.filter(({ coupon_terms: terms, coupon_name, dtype, dvalue }) => {
      const type = terms?.discount_type === 'fixed' ? 'fixed' : 'per'
      return terms?.coupon_id !== coupon_id || coupon_name !== terms.code || dtype !== type || dvalue !== terms.value
    })
    return [
      ...(isOver(total_coupons, counted.length)
        ? [`${code} is on ${counted.length} orders, not ${total_coupons}`]
        : []),
      ...[...new Set(counted.map(phoneOf))].flatMap((phone) =>
        isOver(customer_coupons, ofGuest(phone)) ? `${phone} has ${code} ${ofGuest(phone)} times` : [],
      ),
      ...mixed.map(({ order_seq, dtype, dvalue }) => `order ${order_seq} has ${code} with ${dtype} ${dvalue}`),
    ]
  })
}
