import { order_billing } from './bills'
import { oc } from './carts'
import { cash_mgt, cash_mgt_entry, cash_report } from './cash'
import {
  add_ons_flat,
  category,
  item_image,
  kitchen_counter,
  menu_items,
  mog_flat,
  sub_category,
  table,
} from './catalogue'
import { restaurant_device } from './devices'
import { discount, user_coupon } from './discounts'
import { order_detail } from './orders'
import { payment_config } from './payments'
import { rd } from './restaurant'
import { restaurant_user, role_permission, staff_attendance } from './staff'

export * from './kinds'
export * from './bills'
export * from './carts'
export * from './cash'
export * from './catalogue'
export * from './devices'
export * from './discounts'
export * from './longNames'
export * from './orders'
export * from './payments'
export * from './restaurant'
export * from './settings'
export * from './staff'

/** Every collection that device sync keeps; embedded types come with their owners. */
export const SyncedSchemas = [
  rd,
  category,
  sub_category,
  menu_items,
  mog_flat,
  add_ons_flat,
  item_image,
  kitchen_counter,
  table,
  discount,
  user_coupon,
  payment_config,
  restaurant_device,
  restaurant_user,
  role_permission,
  staff_attendance,
  cash_mgt,
  cash_mgt_entry,
  cash_report,
  order_detail,
  order_billing,
  oc,
] as const
