/**
 * The restaurant's own record: who it is, what it charges, where it prints. The server writes it; a device only
 * marks that it is alive. The log-ins and tokens in here belong to the server: they are never read, shown or sent.
 */
import { collection, embedded, embeddedType, list, type RecordOf } from './kinds'
import { rd_settingsSchema } from './settings'

export type Restaurant = RecordOf<typeof rd>
export type BillingCounter = RecordOf<typeof rd_receipt_printersSchema>

/** Ways to pay that the restaurant doesn't take at the counter. */
export const rd_block_pmtSchema = embeddedType('rd_block_pmt', {
  payment_method: 'string',
  channel_id: list('string'),
})

/** A dish that prints `count` kitchen dockets of its own for each unit. */
export const rd_custom_printSchema = embeddedType('rd_custom_print', {
  item_id: 'string',
  count: 'int',
})

export const rd_fees_dataSchema = embeddedType('rd_fees_data', {
  fixed_amount: 'double',
  percentage_amount: 'double',
})

export const rd_feesSchema = embeddedType('rd_fees', {
  id: 'string',
  class: 'string', // "service_tax" and "packaging_charge" are treated apart
  type: 'string', // "fixed" or "percentage"
  data: embedded(rd_fees_dataSchema),
  applicable_on: list('string'), // "order" or "category"
  applicable_subcat: list('string'),
  applicable_cat: list('string'),
  order_type: list('int'),
  status: 'int',
  sub_name: 'string',

  // carried
  name: 'string',
  charges: list('double'),
  tax: 'int',
})

/** A delivery or ordering platform whose orders staff key in. */
export const rd_offline_platformsSchema = embeddedType('rd_offline_platforms', {
  id: 'string',
  name: 'string',
  img: 'string',
  order_type: 'double',
  sync: 'int', // 1: orders can be imported
  rest_id: 'string',
  pkg_applicable: 'int',
  comm_typ: 'string', // "percentage" or "fixed"
  comm_amt: 'double',

  // carried
  code: 'string',
  payment_channel: 'string',
  status: 'int',
  country_codes: list('string'),
  created_at: 'int',
  fp_sync: 'int',
  email: 'string',
  username: 'string',
  password: 'string',
})

/** Where dishes typed in at the counter belong. */
export const rd_open_itemsSchema = embeddedType('rd_open_items', {
  def_cat: 'string',
  def_subcat: 'string',
})

export const rd_quick_notesSchema = embeddedType('rd_quick_notes', {
  id: 'string',
  note: 'string',
  visible_to_user: 'int',
})

/** A billing counter, its receipt printer and the devices that bill there. */
export const rd_receipt_printersSchema = embeddedType('rd_receipt_printers', {
  status: 'int',
  device_ids: list('string'),
  printer_ip: 'string',
  counter_name: 'string',

  // carried
  printer_id: 'string',
  added_by_device: 'string',
  created_at: 'int',
})

// Carried

export const rd_config_timingsSchema = embeddedType('rd_config_timings', {
  id: 'string',
  name: 'string',
  timing: list('double'),
})

export const rd_emailsSchema = embeddedType('rd_emails', {
  am: list('string'),
  cm: list('string'),
  pm: list('string'),
})

export const rd_loyalty_settings_v2_order_type_namesSchema = embeddedType('rd_loyalty_settings_v2_order_type_names', {
  DINEIN: 'string',
  DLEV: 'string',
  TAKEAYPICKUP: 'string',
})

export const rd_loyalty_settings_v2Schema = embeddedType('rd_loyalty_settings_v2', {
  banner_path: 'string',
  cashback: 'double',
  expiry_days: 'int',
  heading: 'string',
  is_loyalty_active: 'bool',
  min_item_value: 'double',
  order_type_names: embedded(rd_loyalty_settings_v2_order_type_namesSchema),
  order_types: list('string'),
  sub_category_ids: 'string',
  sub_text: 'string',
  visibility: 'bool',
})

export const rd_pine_labs_settings_devices_listSchema = embeddedType('rd_pine_labs_settings_devices_list', {
  HardwareID: 'string',
  StoreID: 'string',
  allowedPaymentMode: 'string',
  created_at_epoch: 'int',
  imeiNumber: 'string',
  is_active: 'bool',
  mposcode: 'string',
  pl_device_config_id: 'string',
  updated_at_epoch: 'int',
})

export const rd_pine_labs_settingsSchema = embeddedType('rd_pine_labs_settings', {
  MerchantID: 'string',
  SecurityToken: 'string',
  devices_list: list(rd_pine_labs_settings_devices_listSchema, null),
})

export const rd_report_timingsSchema = embeddedType('rd_report_timings', {
  id: 'string',
  is_default: 'int',
  name: 'string',
  status: 'int',
  timings: list('int'),
})

const openingDay = { full: 'string', selected: 'bool', short: 'string' } as const
const openingSlot = { start: 'int', end: 'int' } as const

export const rd_rest_timings_DELIVERY_daysSchema = embeddedType('rd_rest_timings_DELIVERY_days', openingDay)
export const rd_rest_timings_DELIVERY_slotSchema = embeddedType('rd_rest_timings_DELIVERY_slot', openingSlot)
export const rd_rest_timings_DELIVERYSchema = embeddedType('rd_rest_timings_DELIVERY', {
  days: list(rd_rest_timings_DELIVERY_daysSchema, null),
  is_enabled: 'bool',
  slot: list(rd_rest_timings_DELIVERY_slotSchema, null),
  tab: 'string',
})

export const rd_rest_timings_DINING_daysSchema = embeddedType('rd_rest_timings_DINING_days', openingDay)
export const rd_rest_timings_DINING_slotSchema = embeddedType('rd_rest_timings_DINING_slot', openingSlot)
export const rd_rest_timings_DININGSchema = embeddedType('rd_rest_timings_DINING', {
  days: list(rd_rest_timings_DINING_daysSchema, null),
  is_enabled: 'bool',
  slot: list(rd_rest_timings_DINING_slotSchema, null),
  tab: 'string',
})

export const rd_rest_timings_TAKEAWAY_daysSchema = embeddedType('rd_rest_timings_TAKEAWAY_days', openingDay)
export const rd_rest_timings_TAKEAWAY_slotSchema = embeddedType('rd_rest_timings_TAKEAWAY_slot', openingSlot)
export const rd_rest_timings_TAKEAWAYSchema = embeddedType('rd_rest_timings_TAKEAWAY', {
  days: list(rd_rest_timings_TAKEAWAY_daysSchema, null),
  is_enabled: 'bool',
  slot: list(rd_rest_timings_TAKEAWAY_slotSchema, null),
  tab: 'string',
})

export const rd_rest_timingsSchema = embeddedType('rd_rest_timings', {
  DELIVERY: list(rd_rest_timings_DELIVERYSchema, null),
  DINING: list(rd_rest_timings_DININGSchema, null),
  TAKEAWAY: list(rd_rest_timings_TAKEAWAYSchema, null),
})

export const rd_third_party_platforms_fmhSchema = embeddedType('rd_third_party_platforms_fmh', {
  branch_code: 'string',
  username: 'string',
  password: 'string',
})

export const rd_third_party_platformsSchema = embeddedType('rd_third_party_platforms', {
  fmh: embedded(rd_third_party_platforms_fmhSchema),
})

export const rd_voucher_itemsSchema = embeddedType('rd_voucher_items', { v_cat: 'string', v_subcat: 'string' })

/** The restaurant with its settings. */
export const rd = collection('rd', {
  // who and where
  id: 'string',
  name: 'string',
  nameid: 'string', // short name, part of the dishes' picture addresses
  ruid: 'string', // begins every order number
  hq_id: 'string',
  address: 'string',
  country: 'string',
  country_code: 'string', // "MY" or "ID"
  language: 'string', // "en-US" or "id-ID"
  time_zone: 'string',
  logo: 'string',
  foodcourt: 'string',
  last_active_time: 'double', // unix seconds, from the devices' heartbeat

  // money
  curr_code: 'string',
  curr_sym: 'string',
  base_roundoff: 'double',
  round_off_close: 'double', // order types whose total stays as it is: 1 dine-in, 2 delivery, 4 takeaway
  roundup: 'bool',
  fees: list(rd_feesSchema, null),
  block_pmt: list(rd_block_pmtSchema, null),

  // printers
  printer: 'string',
  print_logo: 'string',
  dkick_code: list('int'),
  custom_print: list(rd_custom_printSchema, null),
  receipt_printers: list(rd_receipt_printersSchema, null),

  // orders
  offline_platforms: list(rd_offline_platformsSchema, null),
  open_items: embedded(rd_open_itemsSchema),
  quick_notes: list(rd_quick_notesSchema, null),

  settings: embedded(rd_settingsSchema),

  // carried
  address_1: 'string',
  address_2: 'string',
  area: 'string',
  city: 'string',
  collapse: 'bool',
  company_name: 'string',
  config_timings: list(rd_config_timingsSchema, null),
  created_at: 'double',
  cuisine: list('string'),
  dial_code: 'string',
  email: 'string',
  emails: embedded(rd_emailsSchema),
  is_dummy_outlet: 'bool',
  loyalty_settings_v2: embedded(rd_loyalty_settings_v2Schema),
  mall: 'string',
  next_open_epoch: 'double',
  on_whatsapp: 'int',
  phone: 'string',
  pin_code: 'string',
  pine_labs_settings: embedded(rd_pine_labs_settingsSchema),
  print: 'string',
  priority: 'int',
  report_timings: list(rd_report_timingsSchema, null),
  rest_timings: embedded(rd_rest_timingsSchema),
  restaurant_image: 'string',
  state: 'string',
  status: 'double',
  sub_domain: 'string',
  tax_after_discount: 'bool',
  third_party_platforms: embedded(rd_third_party_platformsSchema),
  type: 'int',
  voucher_items: embedded(rd_voucher_itemsSchema),
})
