/*
 * Turns the discount plans of a house into stored discounts, replacing dish codes by ids from the
 * catalogue, so the dishes must be in it beforehand: an unknown code throws. Fields of the plan
 * are spread last and win over the defaults. Plans take their weekday timing from the helper at
 * the end.
 */
import { discount } from '../../src/database/schema'
import type { Catalogue } from './catalogue'
import type { DiscountPlan } from './house'
import type { Records } from './records'

interface Giver {
  id: string
  hq_id: string
  discounts: DiscountPlan[]
}

export function addDiscounts(records: Records, restaurant: Giver, at: number, { dishes }: Catalogue): void {
  const idOf = (code: string) => dishes.get(code)!.id!
  for (const [index, plan] of restaurant.discounts.entries()) {
    const { dishes: codes = [], buy, days: [from, to] = [-30, 365], ...input } = plan
    // By type 2, 'D01' and 'D07' become the sub-category ids of those two dishes. A plan without
    // dishes gets an empty list.
    const ids = codes.map((code) => dishes.get(code)![reach[plan.applicable_type ?? 3]]!)
    // The id follows from the position in the list: the first plan of 1201 becomes 12019001.
    records.add(discount, at, {
      coupon_id: `${restaurant.id}9${String(index + 1).padStart(3, '0')}`,
      applicable_type: 0,
      applicable_on: ids,
      order_type: [0, 1, 2],
      required_list: buy ? [{ type: 3, qty: buy[0], on: buy.slice(1).map((code) => idOf(String(code))) }] : [],
      min_amount: 0,
      status: 1,
      visible: 1,
      applied_for: 3,
      start_date: new Date((at + from * 86_400) * 1000).toISOString(),
      end_date: new Date((at + to * 86_400) * 1000).toISOString(),
      coupon_limit: { enabled: 0 },
      restaurant_id: restaurant.id,
      hq_id: restaurant.hq_id,
      ...input,
    })
  }
}

/** What a discount counts by: the field of a dish for each `applicable_type`. */
const reach: Record<number, 'category_id' | 'subcategory_id' | 'id'> = {
  1: 'category_id',
  2: 'subcategory_id',
  3: 'id',
}

/**
 * Hours become minutes: 15 to 18 gives 900 to 1080.
 */
const slot = (from: number, to: number) => ({ slots: [{ start: from * 60, end: to * 60 }] })

/** Monday to Friday between two hours of the day. */
export const onWeekdays = (from: number, to: number) => {
  const day = slot(from, to)
  return { mon: day, tue: day, wed: day, thu: day, fri: day }
}
