/** Discounts, coupons and promotions, and the record of those used. */
import { collection, embedded, embeddedType, list, type RecordOf } from './kinds'

export type Discount = RecordOf<typeof discount>
export type UserCoupon = RecordOf<typeof user_coupon>

/** What must be bought for a "buy some, get some" discount. */
export const discount_required_listSchema = embeddedType('discount_required_list', {
  type: 'int', // as `applicable_type`
  on: list('string'),
  qty: 'int',
})

/** `enabled` 0 switches the limit off; anything else lets the server count the uses. */
export const discount_coupon_limitSchema = embeddedType('discount_coupon_limit', {
  enabled: 'int',
  customer_coupons: 'int',
  daily_coupons: 'int',
  daily_customer_coupons: 'int',
  limit_type: 'int',
  total_coupons: 'int',
})

const minutesOfDay = { start: 'int', end: 'int' } as const

export const discount_timing_mon_slotsSchema = embeddedType('discount_timing_mon_slots', minutesOfDay)
export const discount_timing_tue_slotsSchema = embeddedType('discount_timing_tue_slots', minutesOfDay)
export const discount_timing_wed_slotsSchema = embeddedType('discount_timing_wed_slots', minutesOfDay)
export const discount_timing_thu_slotsSchema = embeddedType('discount_timing_thu_slots', minutesOfDay)
export const discount_timing_fri_slotsSchema = embeddedType('discount_timing_fri_slots', minutesOfDay)
export const discount_timing_sat_slotsSchema = embeddedType('discount_timing_sat_slots', minutesOfDay)
export const discount_timing_sun_slotsSchema = embeddedType('discount_timing_sun_slots', minutesOfDay)

export const discount_timing_monSchema = embeddedType('discount_timing_mon', {
  slots: list(discount_timing_mon_slotsSchema, null),
})
export const discount_timing_tueSchema = embeddedType('discount_timing_tue', {
  slots: list(discount_timing_tue_slotsSchema, null),
})
export const discount_timing_wedSchema = embeddedType('discount_timing_wed', {
  slots: list(discount_timing_wed_slotsSchema, null),
})
export const discount_timing_thuSchema = embeddedType('discount_timing_thu', {
  slots: list(discount_timing_thu_slotsSchema, null),
})
export const discount_timing_friSchema = embeddedType('discount_timing_fri', {
  slots: list(discount_timing_fri_slotsSchema, null),
})
export const discount_timing_satSchema = embeddedType('discount_timing_sat', {
  slots: list(discount_timing_sat_slotsSchema, null),
})
export const discount_timing_sunSchema = embeddedType('discount_timing_sun', {
  slots: list(discount_timing_sun_slotsSchema, null),
})

export const discount_timingSchema = embeddedType('discount_timing', {
  mon: embedded(discount_timing_monSchema),
  tue: embedded(discount_timing_tueSchema),
  wed: embedded(discount_timing_wedSchema),
  thu: embedded(discount_timing_thuSchema),
  fri: embedded(discount_timing_friSchema),
  sat: embedded(discount_timing_satSchema),
  sun: embedded(discount_timing_sunSchema),
})

export const discount_v_applicable_onSchema = embeddedType('discount_v_applicable_on', {
  id: 'string',
  parent_id: 'string',
})

/** What a discount gives, and for what. */
export const discountTerms = {
  coupon_id: 'string',
  code: 'string',
  discount_type: 'string', // "fixed", "percentage", "sxgdo" free delivery, "bxgy" and "bxgyoz" buy some, get some
  value: 'double',
  value_ranges: list('double'), // tiers: the first bound at or above the total picks from `values`
  values: list('double'),
  max_amount: 'double',
  min_amount: 'double',
  applicable_type: 'int', // `applicable_on` lists: 0 nothing, all applies, 1 categories, 2 sub-categories, 3 dishes
  applicable_on: list('string'),
  applicable_qty: 'int', // how many of the cheapest units are reduced
  required_list: list(discount_required_listSchema, null),
  applicable_dtype: 'string', // "flat" or "percent"
  applicable_dvalue: 'double',
  free_del_limit: 'double',
  order_type: list('int'),
} as const

export const discount = collection('discount', {
  ...discountTerms,
  status: 'int',
  visible: 'int',
  applied_for: 'int', // 1 and 3 are offered at the counter
  start_date: 'string',
  end_date: 'string',
  timing: embedded(discount_timingSchema),
  coupon_limit: embedded(discount_coupon_limitSchema),
  restaurant_id: 'string',

  // carried
  title: 'string',
  description: 'string',
  type: 'string',
  apply_type: 'string',
  promotion_id: 'string',
  voucher_provider: 'string',
  hq_id: 'string',
  tnc: list('string'),
  ids: list('string'),
  restaurant_ids: list('string'),
  applied_count: 'int',
  created_at: 'int',
  modified_at: 'int',
  start_epoch: 'int',
  is_segment_coupon: 'int',
  item_quantity: 'int',
  level: 'int',
  linear: 'int',
  pre_applied: 'int',
  voucher_limit: 'int',
  end_epoch: 'double',
  price_cut: 'double',
  v_applicable_on: list(discount_v_applicable_onSchema, null),
})

export const user_coupon = collection('user_coupon', {
  restaurant_id: 'string',
  user_id: 'string',
  coupon_code: 'string',
  coupon_id: 'string',
  coupon_amount: 'double',
  order_no: 'string',
  order_id: 'string',
  platform: 'string',
  reason: 'string',
  created_at: 'int',
  modified_at: 'int',

  // carried
  resttaurant_id: 'string', // the server spells it so
  segment_id: 'string',
  segment_name: 'string',
  status: 'int',
})
