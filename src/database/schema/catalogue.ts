/**
 * What the restaurant sells, where it is cooked and where guests sit. The server writes it; a device adds only
 * open items. Order-type masks: 1 dine-in, 2 delivery, 4 takeaway. `next_available` is the unix second until which
 * something is sold out.
 */
import { collection, embedded, embeddedType, list, type RecordOf } from './kinds'

export type Category = RecordOf<typeof category>
export type SubCategory = RecordOf<typeof sub_category>
export type MenuItem = RecordOf<typeof menu_items>
export type OptionGroup = RecordOf<typeof mog_flat>
export type Option = RecordOf<typeof mog_flat_optionsSchema>
export type AddOn = RecordOf<typeof add_ons_flat>
export type ItemImage = RecordOf<typeof item_image>
export type KitchenCounter = RecordOf<typeof kitchen_counter>
export type FloorPlan = RecordOf<typeof table>
export type Floor = RecordOf<typeof table_floorsSchema>
export type Table = RecordOf<typeof table_tablesSchema>

export const category = collection('category', {
  id: 'string',
  name: 'string',
  priority: 'int',
  status: 'int', // 1 and 8 are listed
  restaurant_id: 'string',

  // carried
  cmm_id: 'string',
  description: 'string',
  hq_id: 'string',
  created_at: 'date',
  updated_at: 'date',
  visible: 'int',
})

/** Where the dockets of a sub-category print when a dish names no counter of its own. */
export const sub_category_kitchen_countersSchema = embeddedType('sub_category_kitchen_counters', {
  kitchen_counter_id: 'string',
  counter_name: 'string',
  printer_name: 'string',
  is_sticker_printer: 'int',
  status: 'int', // 1 active, 6 disabled, 9 deleted; 1 and 6 print

  // carried
  restaurant_id: 'string',
  subcat_id: 'string',
  created_at: 'date',
  updated_at: 'date',
})

export const sub_category = collection('sub_category', {
  id: 'string',
  status: 'int', // 1, 6 and 8 are available
  kitchen_counters: list(sub_category_kitchen_countersSchema, null),
  restaurant_id: 'string',

  // carried
  category_id: 'string',
  name: 'string',
  priority: 'int',
  kitchen_counter_id: 'string',
  cmm_id: 'string',
  description: 'string',
  hq_id: 'string',
  created_at: 'date',
  updated_at: 'date',
  visible: 'int',
})

export const menu_items_combo_itemsSchema = embeddedType('menu_items_combo_items', {
  mapped_item_id: 'string',
  quantity: 'int',
  kitchen_counter_id: 'string',
})

export const menu_items_variations_optionsSchema = embeddedType('menu_items_variations_options', {
  option_id: 'string',
  next_available: 'int',
  status: 'int',
  visible: 'int',
})

/** An option group that the dish offers, with what is sold out for this dish alone. */
export const menu_items_variationsSchema = embeddedType('menu_items_variations', {
  group_id: 'string',
  options: list(menu_items_variations_optionsSchema, null),
  next_available: 'int',
  status: 'int',
  visible: 'int',
})

export const menu_items_inventory_details_iproductsSchema = embeddedType('menu_items_inventory_details_iproducts', {
  default_usage: 'double',
  product_no: 'double',
})

export const menu_items_inventory_detailsSchema = embeddedType('menu_items_inventory_details', {
  iproducts: list(menu_items_inventory_details_iproductsSchema, null),
})

export const menu_items = collection('menu_items', {
  id: 'string',
  item_name: 'string',
  item_code: 'string',
  category_id: 'string',
  subcategory_id: 'string',
  status: 'int', // 1 and 8 on sale, 7 typed in at the counter
  order_type: 'int', // order-type mask
  next_available: 'double',
  priority: 'int',
  original_price: 'double', // for `base_qty` units
  di_dp: 'double', // percent off for dine-in, takeaway and delivery
  ta_dp: 'double',
  dl_dp: 'double',
  price: 'double',
  open_price: 'double', // 1: staff enter the price
  base_qty: 'int',
  unit: 'string', // "number", "gm", "ml" or another
  kitchen_counter_id: 'string', // ids joined by ","
  preparation_minutes: 'int',
  image: 'string',
  is_combo_item: 'int',
  combo_items: list(menu_items_combo_itemsSchema, null),
  variations: list(menu_items_variationsSchema, null),
  restaurant_id: 'string',

  // carried; a device fills them in for its open items
  hq_id: 'string',
  currency: 'string',
  visible: 'int',
  availability: 'int',
  availability_days: 'string',
  combo_discount_type: 'string',
  cmm_id: 'string',
  description: 'string',
  filters: 'string',
  parent_id: 'string',
  combo_discount: 'double',
  no_of_reviews: 'int',
  total_rating: 'int',
  created_at: 'date',
  updated_at: 'date',
  inventory_details: embedded(menu_items_inventory_detailsSchema),
  addons_list: list('string'),
  gvariations: 'string',
  grab_price: 'double',
  is_cv: 'int',
  is_grab: 'int',
})

export const mog_flat_options_inventory_usage_details_iproductsSchema = embeddedType(
  'mog_flat_options_inventory_usage_details_iproducts',
  { default_usage: 'double', product_no: 'int' },
)

export const mog_flat_options_inventory_usage_detailsSchema = embeddedType('mog_flat_options_inventory_usage_details', {
  iproducts: list(mog_flat_options_inventory_usage_details_iproductsSchema, null),
})

export const mog_flat_optionsSchema = embeddedType('mog_flat_options', {
  option_id: 'string',
  option_name: 'string',
  price: 'double',
  status: 'int',
  visible: 'int', // order-type mask
  next_available: 'double',
  inventory_usage_details: list(mog_flat_options_inventory_usage_detailsSchema, null),
})

/** The counters of one restaurant that also print the chosen options. */
export const mog_flat_kitchen_countersSchema = embeddedType('mog_flat_kitchen_counters', {
  rest_id: 'string',
  enable: 'int',
  kc_id_list: list('string'),
})

/** A group of options, such as sizes or spice levels. */
export const mog_flat = collection('mog_flat', {
  group_id: 'string',
  group_name: 'string',
  choice_type: 'int', // 3: optional
  min_choice: 'int',
  max_choice: 'int',
  options: list(mog_flat_optionsSchema, null),
  status: 'int',
  visible: 'int', // order-type mask
  next_available: 'double',
  kitchen_counters: list(mog_flat_kitchen_countersSchema, null),
  restaurant_id: 'string',

  // carried
  type: 'int',
  all_outlets: 'int',
  restaurant_ids: list('string'),
  hq_id: 'string',
  cmm_id: 'string',
  created_at: 'int',
  modified_at: 'int',
})

export const add_ons_flat_inventory_usage_details_iproductsSchema = embeddedType(
  'add_ons_flat_inventory_usage_details_iproducts',
  { default_usage: 'double', product_no: 'int' },
)

export const add_ons_flat_inventory_usage_detailsSchema = embeddedType('add_ons_flat_inventory_usage_details', {
  rest_id: 'string',
  iproducts: list(add_ons_flat_inventory_usage_details_iproductsSchema, null),
})

export const add_ons_flat = collection('add_ons_flat', {
  id: 'string',
  name: 'string',
  price: 'double',
  max_qty: 'int',
  itemids: list('string'), // the dishes that offer it
  status: 'int',
  printer: 'string',
  restaurant_id: 'string',

  // carried
  label: 'string',
  price_text: 'string',
  hq_id: 'string',
  cmm_id: 'string',
  cv_id: 'string',
  quantity: 'int',
  restaurant_ids: list('string'),
  created_at: 'int',
  modified_at: 'int',
  updated_at: 'int',
  inventory_usage_details: list(add_ons_flat_inventory_usage_detailsSchema, null),
})

export const item_image = collection('item_image', {
  item_id: 'string',
  thumb_path: 'string',
  rest_id: 'string',

  // carried
  image_path: list('string'),
  thumb_path_175x175: 'string',
  thumb_path_40x40: 'string',
})

/** A place in the kitchen with a docket or label printer. */
export const kitchen_counter = collection('kitchen_counter', {
  kitchen_counter_id: 'string',
  counter_name: 'string',
  printer_name: 'string',
  status: 'int', // 1 active, 6 disabled, 9 deleted; 1 and 6 print
  restaurant_id: 'string',
  is_sticker_printer: 'int',
  sticker_width: 'string',
  sticker_height: 'string',
  auto_cut_enabled: 'int',
  is_single_roll: 'int',

  // carried
  created_at: 'date',
  updated_at: 'date',
})

export const table_floorsSchema = embeddedType('table_floors', {
  floor_id: 'string', // "dlf" is no real floor: delivery
  floor_name: 'string',
  status: 'int',

  // carried
  columns: 'int',
  rows: 'int',
  createdAt: 'date',
  updatedAt: 'date',
})

export const table_tables_position_infoSchema = embeddedType('table_tables_position_info', {
  column: 'int',
  row: 'int',
})

export const table_tables_usersSchema = embeddedType('table_tables_users', {
  order_id: 'string',
  order_status: 'string',
  user_id: 'string',
  user_name: 'string',
  user_type: 'string',
  seated_at: 'int',
})

export const table_tablesSchema = embeddedType('table_tables', {
  table_id: 'string',
  table_no: 'string',
  floor_id: 'string',
  floor_name: 'string',
  status: 'int',

  // carried
  free_table: 'int',
  table_capacity: 'double',
  table_shape: 'string',
  position_info: embedded(table_tables_position_infoSchema),
  users: list(table_tables_usersSchema, null),
  createdAt: 'date',
  updatedAt: 'date',
})

/** The floor plan, one record for the restaurant. */
export const table = collection('table', {
  rest_id: 'string',
  floors: list(table_floorsSchema, null),
  tables: list(table_tablesSchema, null),

  // carried
  rest_name: 'string',
  foodcourt: 'string',
  mall: 'string',
})
