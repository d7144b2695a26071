/**
 * Orders of every channel. Times are unix seconds, money is in the order's currency, flags are 1 or 0.
 * What stands under "carried" belongs to the server: the app keeps it and never looks at it.
 */
import { discountTerms } from './discounts'
import { collection, embedded, embeddedType, list, tally, total, type RecordOf } from './kinds'

export type Order = RecordOf<typeof order_detail>
export type OrderItem = RecordOf<typeof order_detail_itemsSchema>
export type OrderGuest = RecordOf<typeof order_detail_guestsSchema>
export type ItemDiscount = RecordOf<typeof order_detail_items_item_discountSchema>

// What a dish line carries

export const order_detail_items_addonsSchema = embeddedType('order_detail_items_addons', {
  id: 'string',
  name: 'string',
  price: 'double',
  qty: 'int',
  max_qty: 'int',
  itemids: list('string'),
  status: 'int',
})

export const order_detail_items_combo_itemsSchema = embeddedType('order_detail_items_combo_items', {
  mapped_item_id: 'string',
  item_name: 'string',
  quantity: 'string', // units in one combo, as text
  kitchen_counter_id: 'string', // ids joined by ","
  original_price: 'double',
  item_price: 'double',
})

export const order_detail_items_decline_reasonSchema = embeddedType('order_detail_items_decline_reason', {
  decline_item_code: 'int', // 1 not available, 2 declined with others, 3 fake order, 4 other, 5 voided
  decline_reason: 'string',
})

export const order_detail_items_item_discount_given_bySchema = embeddedType(
  'order_detail_items_item_discount_given_by',
  { user_id: 'string', user_name: 'string', user_role: 'string' },
)

export const order_detail_items_item_discountSchema = embeddedType(
  'order_detail_items_item_discount',
  {
    type: 'string', // "percent" or "fixed"
    value: 'double',
    qty: 'int',
    amount: 'double',
    reason: 'string',
    given_by: embedded(order_detail_items_item_discount_given_bySchema),
  },
  [['type', 'value', 'qty', 'reason', 'given_by']],
)

export const order_detail_items_variant_info_optionsSchema = embeddedType('order_detail_items_variant_info_options', {
  id: 'string',
  price: 'double',
})

export const order_detail_items_variant_infoSchema = embeddedType('order_detail_items_variant_info', {
  group_id: 'string',
  options: list(order_detail_items_variant_info_optionsSchema, null),
})

/** A chosen option that prints on kitchen counters of its own. */
export const order_detail_items_variant_printerSchema = embeddedType('order_detail_items_variant_printer', {
  name: 'string',
  kc_id_list: list('string'),
})

export const order_detail_items_new_variation_optionsSchema = embeddedType('order_detail_items_new_variation_options', {
  next_available: 'int',
  option_id: 'string',
  option_name: 'string',
  price: 'double',
  price_text: 'string',
  selected: 'bool',
  status: 'int',
  visible: list('int'),
})

export const order_detail_items_new_variationSchema = embeddedType('order_detail_items_new_variation', {
  choice_type: 'int',
  group_id: 'string',
  group_name: 'string',
  max_choice: 'int',
  min_choice: 'int',
  next_available: 'int',
  options: list(order_detail_items_new_variation_optionsSchema, null),
  status: 'int',
  totalSelected: 'int',
  type: 'int',
  visible: list('int'),
})

/** What a line keeps when it is voided. */
const dishLine = {
  order_item_id: 'string',
  item_id: 'string',
  item_name: 'string',
  item_code: 'string',
  category_id: 'string',
  subcategory_id: 'string',
  base_qty: 'int',
  unit: 'string',
  item_price: 'double', // a unit with its add-ons and options
  original_price: 'double', // the same before the dish's own discount
  discount_per: 'double',
  item_status: 'int', // 0 new, 1 accepted, 2 preparing, 3 prepared, 4 served, 5 and 6 declined
  itr: 'int', // ordering batch, from 1
  order_by: 'string',
  canceled_at: 'int',
  void_at: 'int', // the latest void
  special_note: 'string',
  addons_name: 'string',
  new_addons_name: 'string',
  addon_ids: 'string',
  variation_name: 'string',
  new_variation_name: 'string',
  variation_ids: 'string',
  new_variation_ids: 'string',
  is_combo_item: 'int',
  kitchen_counter_id: 'string',
  open_item: 'int',

  // carried
  kitchen_picked_at: 'string',
  kitchen_picked_by: 'string',
  kitchen_time_to_complete: 'int',
  reward_id: 'string',
} as const

export const order_detail_itemsSchema = embeddedType('order_detail_items', {
  ...dishLine,
  item_quantity: total('int'),
  item_discount: embedded(order_detail_items_item_discountSchema),
  created_at: 'double',
  confirmed_at: 'double',
  prepared_at: 'double',
  completed_at: 'double',
  declined_at: 'double',
  finished_at: 'int',
  decline_reason: embedded(order_detail_items_decline_reasonSchema),
  addons: list(order_detail_items_addonsSchema, null),
  variant_info: list(order_detail_items_variant_infoSchema, null),
  variant_printer: list(order_detail_items_variant_printerSchema, null),
  combo_items: list(order_detail_items_combo_itemsSchema, null),

  // carried
  cmm_id: 'string',
  is_new_variation: 'int',
  item_image: 'string',
  new_variation: list(order_detail_items_new_variationSchema, null),
})

// Voided lines: the fields of a dish line without those that only a living line needs

export const order_detail_void_items_addonsSchema = embeddedType(
  'order_detail_void_items_addons',
  order_detail_items_addonsSchema.fields,
)
export const order_detail_void_items_combo_itemsSchema = embeddedType(
  'order_detail_void_items_combo_items',
  order_detail_items_combo_itemsSchema.fields,
)
export const order_detail_void_items_decline_reasonSchema = embeddedType(
  'order_detail_void_items_decline_reason',
  order_detail_items_decline_reasonSchema.fields,
)
export const order_detail_void_items_variant_info_optionsSchema = embeddedType(
  'order_detail_void_items_variant_info_options',
  order_detail_items_variant_info_optionsSchema.fields,
)
export const order_detail_void_items_variant_infoSchema = embeddedType('order_detail_void_items_variant_info', {
  group_id: 'string',
  options: list(order_detail_void_items_variant_info_optionsSchema, null),
})
export const order_detail_void_items_variant_printerSchema = embeddedType(
  'order_detail_void_items_variant_printer',
  order_detail_items_variant_printerSchema.fields,
)
export const order_detail_void_items_voided_bySchema = embeddedType('order_detail_void_items_voided_by', {
  user_id: 'string',
  user_name: 'string',
})

export const order_detail_void_itemsSchema = embeddedType('order_detail_void_items', {
  ...dishLine,
  item_quantity: total('int'), // units voided so far
  created_at: 'int',
  confirmed_at: 'int',
  prepared_at: 'int',
  completed_at: 'int',
  declined_at: 'int',
  voided_by: embedded(order_detail_void_items_voided_bySchema),
  decline_reason: embedded(order_detail_void_items_decline_reasonSchema),
  addons: list(order_detail_void_items_addonsSchema, null),
  variant_info: list(order_detail_void_items_variant_infoSchema, null),
  variant_printer: list(order_detail_void_items_variant_printerSchema, null),
  combo_items: list(order_detail_void_items_combo_itemsSchema, null),
})

// What the order itself carries

export const order_detail_currencySchema = embeddedType('order_detail_currency', {
  curr_code: 'string',
  curr_sym: 'string',
})

export const order_detail_analytics_old_tablesSchema = embeddedType('order_detail_analytics_old_tables', {
  epoch: 'int',
  table_id: 'string',
  table_no: 'string',
  floor_id: 'string',
  floor_name: 'string',
})

/** The tables that the order has left, oldest first. */
export const order_detail_analyticsSchema = embeddedType('order_detail_analytics', {
  old_tables: list(order_detail_analytics_old_tablesSchema, 'epoch'),
})

export const order_detail_guests_itemsSchema = embeddedType('order_detail_guests_items', {
  order_item_id: 'string',
  item_quantity: total('int'),
})

export const order_detail_guestsSchema = embeddedType('order_detail_guests', {
  guest_id: 'string',
  guest_name: 'string',
  items: list(order_detail_guests_itemsSchema, 'order_item_id'),
})

/** The dishes that a till accepted, and which of the `dish_changes` its dockets take into account. */
export const order_detail_acceptancesSchema = embeddedType('order_detail_acceptances', {
  id: 'string',
  dishes: list('string'),
  known_changes: list('string'),
})

/** Units of a dish that staff have voided or put back. */
export const order_detail_dish_changesSchema = embeddedType('order_detail_dish_changes', {
  id: 'string',
  order_item_id: 'string',
  item_quantity: 'int', // voided ones are below zero
  changed_at: 'int',
  is_told: 'int', // 0 while staff believe that nobody has accepted the dish
})

export const order_detail_special_notesSchema = embeddedType('order_detail_special_notes', {
  itr: 'int',
  note: 'string',
})

export const order_detail_allergic_items_categories_subcatSchema = embeddedType(
  'order_detail_allergic_items_categories_subcat',
  { subcat_name: 'string', subcat_id: 'string', isSelected: 'int' },
)

export const order_detail_allergic_items_categoriesSchema = embeddedType('order_detail_allergic_items_categories', {
  cat_name: 'string',
  subcat: list(order_detail_allergic_items_categories_subcatSchema, null),
  cat_id: 'string',
  isSelected: 'int',
})

export const order_detail_allergic_itemsSchema = embeddedType('order_detail_allergic_items', {
  is_allergy: 'int',
  categories: list(order_detail_allergic_items_categoriesSchema, null),
})

export const order_detail_loyalty_given_bySchema = embeddedType('order_detail_loyalty_given_by', {
  user_id: 'string',
  user_name: 'string',
  user_role: 'string',
})

export const order_detail_loyaltySchema = embeddedType('order_detail_loyalty', {
  amount: 'double',
  full_redeem: 'bool',
  given_by: embedded(order_detail_loyalty_given_bySchema),
})

export const order_detail_item_info_itemLevelDiscountSchema = embeddedType('order_detail_item_info_itemLevelDiscount', {
  value: 'double',
  qty: 'double',
})

export const order_detail_item_info_itemChargesSchema = embeddedType('order_detail_item_info_itemCharges', {
  id: 'string',
  value: 'double',
})

/** How the latest bill came about, line by line. */
export const order_detail_item_infoSchema = embeddedType('order_detail_item_info', {
  originalItemId: 'string', // the dish
  itemId: 'string', // the line
  price: 'double',
  quantity: 'double',
  discount: 'double',
  effectivePrice: 'double',
  itemLevelDiscount: embedded(order_detail_item_info_itemLevelDiscountSchema),
  loyaltyItemAmount: 'double',
  serviceCharge: 'double',
  itemCharges: list(order_detail_item_info_itemChargesSchema, null),
  catId: 'string',
  subCatId: 'string',
})

// Carried

export const order_detail_fc_ordersSchema = embeddedType('order_detail_fc_orders', {
  bill_total: 'double',
  order_id: 'string',
  order_no: 'string',
  restaurant_id: 'string',
  restaurant_name: 'string',
})

export const order_detail_address_objSchema = embeddedType('order_detail_address_obj', {
  addr_title: 'string',
  address: 'string',
  addressid: 'string',
  created_at: 'string',
  flat_details: 'string',
  landmark: 'string',
  lat: 'string',
  lng: 'string',
  is_default: 'int',
})

export const order_detail_deletedSchema = embeddedType('order_detail_deleted', {
  user_id: 'string',
  user_name: 'string',
  user_type: 'string',
})

export const order_detail_delivery_notes_delyvaSchema = embeddedType('order_detail_delivery_notes_delyva', {
  customer: 'string',
  restaurant: 'string',
})
export const order_detail_delivery_notes_lalamoveSchema = embeddedType(
  'order_detail_delivery_notes_lalamove',
  order_detail_delivery_notes_delyvaSchema.fields,
)
export const order_detail_delivery_notes_mrspeedySchema = embeddedType(
  'order_detail_delivery_notes_mrspeedy',
  order_detail_delivery_notes_delyvaSchema.fields,
)
export const order_detail_delivery_notesSchema = embeddedType('order_detail_delivery_notes', {
  delyva: embedded(order_detail_delivery_notes_delyvaSchema),
  lalamove: embedded(order_detail_delivery_notes_lalamoveSchema),
  mrspeedy: embedded(order_detail_delivery_notes_mrspeedySchema),
})

export const order_detail_tasksSchema = embeddedType('order_detail_tasks', {
  delivery_assignment: 'int',
  is_placed: 'int',
  lalamove_watcher: 'int',
  notification: 'int',
})

export const order_detail_coupon_termsSchema = embeddedType('order_detail_coupon_terms', discountTerms)

const orderFields = {
  // identity and source
  order_id: 'string',
  order_no: 'string',
  order_seq: 'string',
  op_no: 'string', // the delivery platform's number
  restaurant_id: 'string',
  restaurant_name: 'string',
  user_id: 'string',
  device_uid: 'string',
  user_platform: 'string',
  order_by: 'string', // "user", "MM", "mPOS" or "auto"
  platform: 'string', // "corvana" or a delivery platform
  order_type: 'int', // 0 dine-in, 1 delivery, 2 takeaway
  discovery_page: 'int',
  rest_reach_min_time: 'int',
  referral_order: 'bool',

  // status and times
  order_status: 'int', // 1 new, 2 confirmed, 3 preparing, 4 served, 5 added to, 6 cancelled, 9 deleted, 11-12 scheduled
  created_at: 'int',
  created_mongodate: 'date',
  date: 'string', // local day, "YYYY-MM-DD"
  confirmed_at: 'int',
  mark_prepared_at: 'int',
  completed_at: 'int',
  finished_at: 'int',
  canceled_at: 'int',
  cancel_code: 'int', // 2: declined, or its last dish voided, by staff
  deleted_at: 'int',
  deleted: embedded(order_detail_deletedSchema),
  schedule_confirmed_at: 'int',
  scheduled: 'int',
  time_epoch: 'int', // the time it is scheduled for
  sch_time: 'string',
  is_reverted: 'int',
  revert_id: 'string', // of the last time; it names the dockets since then
  is_refunded: 'int',
  is_settled: 'int',
  pay_with_cash: 'int',

  // customer and place
  name: 'string',
  phone: 'string',
  dial_code: 'string',
  user_dob: 'string',
  address: 'string',
  pax: 'double',
  table_id: 'string', // "dl" for delivery, "takeaway" or "pickup" without a table
  table_no: 'string',
  floor_id: 'string',
  floor_name: 'string',
  table_changed_by: 'string',
  analytics: embedded(order_detail_analyticsSchema),

  // what the price depends on
  currency: embedded(order_detail_currencySchema),
  country_code: 'string',
  base_roundoff: 'double', // for servers: the price goes by the restaurant's own
  coupon_id: 'string', // a discount's id, or "mm_discount"
  coupon_name: 'string',
  coupon_terms: embedded(order_detail_coupon_termsSchema), // the discount as it was when the guest got it
  dtype: 'string', // "fixed" or "per"
  dvalue: 'double',
  reason: 'string',
  topup_id: 'string',
  topup_name: 'string',
  treason: 'string',
  ttype: 'string',
  tvalue: 'double',
  skip_service_charge_operation: 'int',
  skip_packaging_charge_operation: 'int',
  delivery_fee: 'double',
  distance: 'double',
  loyalty: embedded(order_detail_loyaltySchema),
  item_info: list(order_detail_item_infoSchema, null),

  // contents
  items: tally(order_detail_itemsSchema, 'order_item_id', 'item_quantity', 'void_items'),
  void_items: tally(order_detail_void_itemsSchema, 'order_item_id', 'item_quantity', 'items'),
  acceptances: list(order_detail_acceptancesSchema, 'id'), // of what guests have ordered, the earliest first
  dish_changes: list(order_detail_dish_changesSchema, 'id'),
  special_notes: list(order_detail_special_notesSchema, null),
  guests: list(order_detail_guestsSchema, 'guest_id'),
  allergic_items: embedded(order_detail_allergic_itemsSchema),
  foodcourt: 'string',
  fc_order_id: 'string',

  // carried
  bill_id: 'string',
  delete_code: 'int',
  deleted_reason: 'string',
  deliver_now: 'int',
  delivery_assign_at: 'int',
  delivery_assign_type: 'int',
  delivery_partner: 'string',
  estimated_time: 'int',
  fc_name: 'string',
  fc_orders: list(order_detail_fc_ordersSchema, null),
  no_enter: 'int',
  op_order_creation_time: 'string',
  primary_fc_order: 'int',
  time_zone: 'string',
  user_gender: 'string',
  vehicle_type: 'string',
  address_obj: embedded(order_detail_address_objSchema),
  delivery_notes: embedded(order_detail_delivery_notesSchema),
  tasks: embedded(order_detail_tasksSchema),
} as const

export const order_detail = collection('order_detail', orderFields, [
  ['name', 'phone', 'dial_code'],
  ['table_id', 'table_no', 'floor_id', 'floor_name'],
  ['coupon_id', 'coupon_name', 'coupon_terms', 'dtype', 'dvalue', 'reason'],
  ['topup_id', 'topup_name', 'ttype', 'tvalue', 'treason'],
])
