/*
 * Times the bill calculation for carts of 20, 200 and 2,000 lines and reports the median for each.
 * Cart, restaurant and coupon are built before the clock starts, so only the calculation counts.
 */
import { cartLine, couponOf, percentCharge, restaurant } from '../src/billing/fixtures'
import { calculateOfflineCartBill2 } from '../src/billing/index'
import { median } from './median'

export const name = 'Price a cart with a tiered coupon, service charge and tax'

export default async function run(report: (line: string) => void): Promise<void> {
  for (const lines of [20, 200, 2000]) {
    const milliseconds = timeOf(cartOf(lines))
    report(`${lines} lines: ${milliseconds.toFixed(3)} ms`)
  }
}

const charged = {
  ...restaurant,
  round_off_close: 0,
  fees: [percentCharge('service_tax', 10), percentCharge('sst_tax', 6)],
}
const coupon = couponOf('percentage', {
  value: 5,
  value_ranges: [50, 100, 10_000],
  values: [2, 5, 10],
  max_amount: 30,
})

function cartOf(lines: number) {
  const itemDiscount = { type: 'percent', value: 10, qty: 1 }
  const cart_items = Array.from({ length: lines }, (_, index) =>
    cartLine(`dish${index}`, 3.35 + index / 7, 1 + (index % 3), index % 4 ? {} : { item_discount: itemDiscount }),
  )
  return { order_type: 0, cart_items }
}

function timeOf(cart: ReturnType<typeof cartOf>): number {
  // The median keeps the slow first runs, before the engine has optimised the code, out of the
  // figure.
  const runs = Array.from({ length: 500 }, () => {
    const start = performance.now()
    calculateOfflineCartBill2(cart, charged, coupon)
    return performance.now() - start
  })
  return median(runs)
}
