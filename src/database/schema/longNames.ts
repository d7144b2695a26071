// The app itself doesn't import these.

/** The collections under their long names, for code in which `table` or `discount` means a record. */
export { order_billing as order_billingSchema } from './bills'
export { oc as ocSchema } from './carts'
export {
  cash_mgt as cash_mgtSchema,
  cash_mgt_entry as cash_mgt_entrySchema,
  cash_report as cash_reportSchema,
} from './cash'
export {
  category as categorySchema,
  sub_category as sub_categorySchema,
  menu_items as menu_itemsSchema,
  mog_flat as mog_flatSchema,
  add_ons_flat as add_ons_flatSchema,
  item_image as item_imageSchema,
  kitchen_counter as kitchen_counterSchema,
  table as tableSchema,
} from './catalogue'
export { restaurant_device as restaurant_deviceSchema } from './devices'
export { discount as discountSchema, user_coupon as user_couponSchema } from './discounts'
export { order_detail as order_detailSchema } from './orders'
export { payment_config as payment_configSchema } from './payments'
export { rd as rdSchema } from './restaurant'
export {
  restaurant_user as restaurant_userSchema,
  role_permission as role_permissionSchema,
  staff_attendance as staff_attendanceSchema,
} from './staff'
