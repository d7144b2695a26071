import { sum } from '../amounts'
import { effectiveTotal, type ItemCalculationDtoImpl, type ItemInfoDtoImpl } from '../items'
import { calculateUseValue, itemsMatching, updateItemDiscount } from './applying'
import type { CouponDescriptor } from './descriptors'

const freeRequired = 'Minimum item total of required items for this coupon must be greater than 0'

/** One piece of a line at its own price. */
interface Unit {
  readonly item: ItemCalculationDtoImpl
  readonly price: number
}

/**
 * Buy some, get some free ("bxgy") or cheaper ("bxgyoz"): the dearest pieces of the required dishes count as
 * bought, then the cheapest applicable ones that are left are given. Gives back which condition failed, if any.
 */
export function applyBxGyDiscount(coupon: CouponDescriptor, info: ItemInfoDtoImpl): string {
  const items = info.itemInfo
  if (effectiveTotal(items) <= coupon.minAmount) return `Minimum item total required is ${coupon.minAmount}`
  if (coupon.applicableType === 0) return ''

  const most = Math.max(coupon.applicableQuantity, ...coupon.requiredList.map(({ qty }) => qty ?? 0))
  const bought = new Map<ItemCalculationDtoImpl, number>()
  let candidates: Unit[] = []
  let requiredTotal = 0
  for (const required of coupon.requiredList) {
    const matching = itemsMatching(items, required.type, required.on ?? [])
    const units = matching.flatMap((item) => pricedUnits(info, item, 0, most))
    const quantity = required.qty ?? 0
    requiredTotal += effectiveTotal(matching)
    if (units.length < quantity) return `Minimum item quantity required for this coupon ${quantity}`
    if (requiredTotal === 0) return freeRequired
    candidates = [...candidates, ...units].sort((one, other) => other.price - one.price)
    for (const { item } of candidates.slice(0, quantity)) bought.set(item, (bought.get(item) ?? 0) + 1)
  }

  const applicable = itemsMatching(items, coupon.applicableType, coupon.applicableOn)
  if (!applicable.length) return 'No item of applicable list present'
  const given = applicable
    .flatMap((item) => pricedUnits(info, item, bought.get(item) ?? 0, most))
    .sort((one, other) => one.price - other.price)
    .slice(0, coupon.applicableQuantity)
  const worth = sum(given, (unit) => unit.price)
  const reduction = calculateUseValue(worth, coupon.applicableDValue, coupon.maxValue, coupon.applicableDType)
  for (const { item, price } of given) {
    updateItemDiscount(item, coupon.discountType === 'bxgy' ? price : (price / worth) * reduction)
  }
  return ''
}

/**
 * The pieces of a line but for those that are `bought` already, first those that staff discounted; free ones don't
 * count. A dish by weight is one piece. Of one price no more than `most` are listed, because no coupon looks at more.
 */
function pricedUnits({ pieces }: ItemInfoDtoImpl, item: ItemCalculationDtoImpl, bought: number, most: number): Unit[] {
  const { value, qty } = item.itemLevelDiscount
  const units = (price: number, count: number) =>
    price > 0 ? Array.from({ length: Math.min(Math.max(count, 0), most) }, () => ({ item, price })) : []
  const all = pieces.get(item)!
  if (all < item.quantity) return units(item.price * item.quantity - value * qty, all - bought)
  const left = Math.ceil(item.quantity - bought)
  const discounted = Math.min(Math.ceil(qty), left)
  return [...units(item.price - value, discounted), ...units(item.price, left - discounted)]
}
