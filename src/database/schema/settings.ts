/**
 * The settings tree of a restaurant, written by the server. Most switches are whole numbers, 1 for on; an absent
 * one is not always the same as 0, so ask the helpers in `common` where there is one.
 * Order-type masks: 1 dine-in, 2 delivery, 4 takeaway. Slip masks: 1 bill, 2 kitchen dockets, 4 master order
 * list, 8 master docket.
 */
import { embedded, embeddedType, list } from './kinds'

/** The device that prints slips nobody asked for by hand. */
export const rd_settings_global_default_deviceSchema = embeddedType('rd_settings_global_default_device', {
  uid: 'string',
})

export const rd_settings_globalSchema = embeddedType('rd_settings_global', {
  is_realm_enabled: 'int', // 1: database mode, else web mode

  // taking orders
  auto_accept: 'int', // order-type mask
  cust_info_popup: 'int',
  enable_pre_paid_order: 'int',
  pre_paid_order: 'int',
  fp_integration: 'int',
  gf_integration: 'int',
  hide_order_image: 'int',
  item_level_discount: 'int', // order-type mask
  mark_order_prepared: 'int',
  mark_order_prepared_user: 'int',
  order_type_pre_select_enable: 'int',
  paid_order_complete: 'int',
  skip_pkg_chrg: 'int',
  skip_pkg_chrg_order_type: 'int', // order-type mask
  skip_service_chrg: 'int',
  separate_unpaid_paid_tab: 'int',

  // payments and cash
  cash_registry: 'int',
  duitnow_qrurl: 'string',
  force_close_cash_mgt: 'int',
  is_pine_lab_on: 'int',
  multiple_cashier: 'int',
  offline_new_payment_design: 'int',
  split_bill: 'int',
  tp_voucher: 'int',

  // printing
  default_device: embedded(rd_settings_global_default_deviceSchema),
  enable_qr_on_print: 'int',
  is_show_delay_print: 'int',
  print_eod_old_design: 'int',
  print_v2_enabled: 'int',
  print_v2_from_web_online: 'int',
  reprint_enabled: 'int',
  shake_enabled: 'int',
  shake_duration: 'int', // ms
  shake_timeout: 'int', // ms
  qr_ordering_size: 'int',
  qr_ordering_def_validity: 'int', // seconds
  qr_ordering_time_format: 'string',

  // devices and screens
  last_active_feature: 'int',
  last_active_call_interval: 'double', // ms
  lock_screen: 'int',
  lock_screen_idle: 'double', // seconds
  lock_screen_timeout: 'int', // seconds
  offline_achievement_report_visible: 'int',
  partnership: 'string',
  show_info_banner: 'bool',
  show_resv_tab_on_pos: 'int',

  // carried
  auto_accept_sch: 'int',
  auto_refresh: 'int',
  auto_refresh_interval: 'double',
  custom_order_dashboard: 'int',
  delete_order: 'int',
  disable_add_more_items: 'int',
  edit_commision: 'int',
  enable_rest_food_logo: 'int',
  enable_server_flow: 'int',
  hide_action_button: 'int',
  hide_action_button_react: 'int',
  hide_download_popup: 'int',
  is_order_sync: 'bool',
  last_active_time_difference: 'double',
  loyalty: 'int',
  loyalty_v2: 'bool',
  loyalty_v2_visible_on_pos: 'int',
  mark_prepared_sms: 'int',
  multiple_addon: 'int',
  no_login_workflow: 'int',
  pos: 'int',
  posItemPriceTKasDinein: 'int',
  pos_view: 'string',
  print_debug_messages: 'int',
  ring_notification: 'bool',
  service_bell_enable: 'int',
  show_active_printers: 'int',
  socket_printing: 'int',
  special_menu: 'int',
  table_layout: 'int',
  takeaway_cash_enable: 'int',
  tossed_specific: 'int',
  use_es_service: 'int',
  veg_option_enable: 'int',
  visible_on_app: 'int',
  void: 'int',
  void_item_after_completed: 'int',
  whatsapp_notifier_order_status: 'int',
})

// The kitchen docket: each element has its font, header lines also their label, place and order types

const font = {
  fs: 'string', // size: "s", "m" or "l"
  ft: 'string', // weight: "b", "n" or "i"
} as const

const unnamedHeaderLine = {
  ...font,
  o_type: 'int', // order-type mask
  priority: 'int',
  section: 'string', // "h" header, "f" footer
  show: 'int',
} as const

const headerLine = { ...unnamedHeaderLine, name: 'string' } as const

export const ctr_rcpt_addonSchema = embeddedType('ctr_rcpt_addon', font)
export const ctr_rcpt_allergiesSchema = embeddedType('ctr_rcpt_allergies', font)
export const ctr_rcpt_counter_nameSchema = embeddedType('ctr_rcpt_counter_name', font)
export const ctr_rcpt_item_nameSchema = embeddedType('ctr_rcpt_item_name', font)
export const ctr_rcpt_notesSchema = embeddedType('ctr_rcpt_notes', font)
export const ctr_rcpt_variantSchema = embeddedType('ctr_rcpt_variant', font)
export const ctr_rcpt_customer_nameSchema = embeddedType('ctr_rcpt_customer_name', headerLine)
export const ctr_rcpt_customer_phoneSchema = embeddedType('ctr_rcpt_customer_phone', headerLine)
export const ctr_rcpt_dateSchema = embeddedType('ctr_rcpt_date', headerLine)
export const ctr_rcpt_date_timeSchema = embeddedType('ctr_rcpt_date_time', headerLine)
export const ctr_rcpt_invoice_noSchema = embeddedType('ctr_rcpt_invoice_no', headerLine)
export const ctr_rcpt_no_of_itemsSchema = embeddedType('ctr_rcpt_no_of_items', headerLine)
export const ctr_rcpt_order_seqSchema = embeddedType('ctr_rcpt_order_seq', headerLine)
export const ctr_rcpt_paxSchema = embeddedType('ctr_rcpt_pax', headerLine)
export const ctr_rcpt_staff_nameSchema = embeddedType('ctr_rcpt_staff_name', headerLine)
export const ctr_rcpt_tableSchema = embeddedType('ctr_rcpt_table', headerLine)
export const ctr_rcpt_timeSchema = embeddedType('ctr_rcpt_time', headerLine)
export const ctr_rcpt_order_typeSchema = embeddedType('ctr_rcpt_order_type', unnamedHeaderLine)

export const ctr_rcptSchema = embeddedType('ctr_rcpt', {
  header_space: 'int',
  addon: embedded(ctr_rcpt_addonSchema),
  allergies: embedded(ctr_rcpt_allergiesSchema),
  counter_name: embedded(ctr_rcpt_counter_nameSchema),
  item_name: embedded(ctr_rcpt_item_nameSchema),
  notes: embedded(ctr_rcpt_notesSchema),
  variant: embedded(ctr_rcpt_variantSchema),
  customer_name: embedded(ctr_rcpt_customer_nameSchema),
  customer_phone: embedded(ctr_rcpt_customer_phoneSchema),
  date: embedded(ctr_rcpt_dateSchema),
  date_time: embedded(ctr_rcpt_date_timeSchema),
  invoice_no: embedded(ctr_rcpt_invoice_noSchema),
  no_of_items: embedded(ctr_rcpt_no_of_itemsSchema),
  order_seq: embedded(ctr_rcpt_order_seqSchema),
  pax: embedded(ctr_rcpt_paxSchema),
  staff_name: embedded(ctr_rcpt_staff_nameSchema),
  table: embedded(ctr_rcpt_tableSchema),
  time: embedded(ctr_rcpt_timeSchema),
  order_type: embedded(ctr_rcpt_order_typeSchema),
})

export const csSchema = embeddedType('cs', { counter_receipt: embedded(ctr_rcptSchema) })

/** The lines above a bill; `custom` takes the place of all others. */
export const rd_settings_print_headerSchema = embeddedType('rd_settings_print_header', {
  custom: list('string'),
  prepend: list('string'),
  append: list('string'),
})

/** For each slip "m" prints its rows one size larger, "l" all of them large. */
export const rd_settings_print_slip_fontSchema = embeddedType('rd_settings_print_slip_font', {
  bill: 'string',
  counter: 'string',
  master_order_list: 'string',
  master_docket: 'string',
  table_change: 'string',
  cash_in_out: 'string',
  cash_mgt_report: 'string',
})

export const rd_settings_printSchema = embeddedType('rd_settings_print', {
  // when slips print; slip masks
  on_accept_new_order: 'int',
  on_accept_new_itr: 'int',
  on_decline: 'int',
  on_table_change: 'int',
  on_void_unaccepted: 'int',
  on_void_new_itr: 'int',
  on_void_accepted: 'int',
  on_settle: 'int',
  post_settle: 'int',
  void_enabled: 'int',
  cash_drawer: 'int', // 1 cash-in, 2 cash-out, 4 drawer-kick, 8 open-cashier, 16 close-cashier

  // what stands on them
  header: embedded(rd_settings_print_headerSchema),
  footer: list('string'),
  counter_footer: list('string'),
  show_logo: 'int',
  sname: 'int',
  uname: 'int',
  pmt_mode_in_body: 'int',
  show_op_order_id: 'int', // slip mask
  print_bahasa: 'int',
  configurable_settings: embedded(csSchema),
  format_code: 'string', // "001" add-ons apart, "002" items and add-ons by quantity, "003" items by quantity
  separate_docket: 'int',
  void_format_code: 'string',
  void_separate_docket: 'int',
  master_docket: 'int',
  master_docket_printer: 'string',
  master_counter_itr_list: 'int',
  split_addon_variant: 'double', // 1 add-ons, 2 variants on rows of their own
  label_format_v2: 'int',
  cash_mgt_format_override: 'int',
  response_format: 'int',

  // how they look
  p_width: 'int', // mm
  slip_font: embedded(rd_settings_print_slip_fontSchema),
  font_size: 'string',
  inst_font: 'string',
  item_align: 'string',
  qty_align: 'string',
  table_no_position: 'string',
  char_page_code: 'int',
  language_code: 'int',
  feed_point: 'int',
  print_delay: 'int', // ms

  // carried
  enabled: 'int',
  master_order_printer: list('string'),
  on_accept_enabled: 'int',
  receipt_keyname: 'string',
})

export const rd_settings_menuSchema = embeddedType('rd_settings_menu', {
  item_code: 'int', // where dish codes show: 1 partner app, 2 user app, 4 screens, 8 bill, 16 kitchen
  pax: 'int',

  // carried
  cmm_enable: 'int',
  collapse: 'int',
  item_code_max_len: 'int',
  new_variation: 'int',
})

export const rd_settings_soundsSchema = embeddedType('rd_settings_sounds', {
  selected: 'string',
  repeat: 'int',
  timeout: 'double', // ms
  force_stop_sound: 'int',
})

export const rd_settings_reportsSchema = embeddedType('rd_settings_reports', {
  eod_printer: 'string',
  enable_eod: 'int',
  eod_font_size: 'string',
  eod_left_margin: 'double',
  eod_page_width: 'string',
  full_eod: 'int',
  print_eod_category_sales: 'int',
  print_eod_item_sales: 'int',
})

export const cpl1Schema = embeddedType('cpl1', {
  id: 'int',
  name: 'string',
  subname: 'string',
  type: 'string',
  value: 'string',
})

export const rdsdSchema = embeddedType('rdsd', {
  preset: 'int',
  enabled: 'int',
  custom_percentage_list1: list(cpl1Schema, null),
})

// Carried

export const rd_settings_cash_mgtSchema = embeddedType('rd_settings_cash_mgt', { enable: 'int' })
export const rd_settings_deliverySchema = embeddedType('rd_settings_delivery', {
  auto_assign_car: 'int',
  car_min_items: 'int',
  enabled: 'int',
  rest_reach_min_time: 'int',
  rest_reach_min_time_scheduled: 'int',
  showRainBanner: 'bool',
})
export const rd_settings_hubspotSchema = embeddedType('rd_settings_hubspot', { deal_id: 'double' })
export const rd_settings_loginSchema = embeddedType('rd_settings_login', { skip_verification: 'int' })
export const rd_settings_marketingSchema = embeddedType('rd_settings_marketing', { fb_pixel: 'string' })
export const rd_settings_settlementSchema = embeddedType('rd_settings_settlement', { enable: 'double', visible: 'int' })

export const rd_settingsSchema = embeddedType('rd_settings', {
  global: embedded(rd_settings_globalSchema),
  print: embedded(rd_settings_printSchema),
  menu: embedded(rd_settings_menuSchema),
  sounds: embedded(rd_settings_soundsSchema),
  reports: embedded(rd_settings_reportsSchema),
  discount: embedded(rdsdSchema),

  // carried
  cash_mgt: embedded(rd_settings_cash_mgtSchema),
  delivery: embedded(rd_settings_deliverySchema),
  hubspot: embedded(rd_settings_hubspotSchema),
  login: embedded(rd_settings_loginSchema),
  marketing: embedded(rd_settings_marketingSchema),
  settlement: embedded(rd_settings_settlementSchema),
})
