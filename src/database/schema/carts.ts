/** The cart that staff fill before they place an order. */
import { collection, embedded, embeddedType, list, type RecordOf } from './kinds'
import {
  order_detail_items_addonsSchema,
  order_detail_items_item_discountSchema,
  order_detail_items_item_discount_given_bySchema,
  order_detail_items_variant_printerSchema,
} from './orders'

/**
 * These types are derived from the schema constants further down, so a field is added or retyped
 * there alone. Naming a constant before its declaration works here because `typeof` in a type
 * reads no value at run time.
 */
export type Cart = RecordOf<typeof oc>
export type CartItem = RecordOf<typeof oc_cart_itmSchema>
export type CartComboItem = RecordOf<typeof oc_cart_itm_combo_itemsSchema>
export type ChosenAddOn = RecordOf<typeof oc_cart_itm_addonsSchema>

/**
 * Takes the field map of the order's add-on as it is: a field added there appears in the cart too,
 * under this type's own name.
 */
export const oc_cart_itm_addonsSchema = embeddedType('oc_cart_itm_addons', order_detail_items_addonsSchema.fields)

/**
 * Has to be declared before the discount type below, which reads this constant while the module
 * loads.
 */
export const oc_cart_itm_item_discount_given_bySchema = embeddedType(
  'oc_cart_itm_item_discount_given_by',
  order_detail_items_item_discount_given_bySchema.fields,
)
/**
 * `given_by` must follow the spread, since the later key wins; the other way round, the order's
 * own embedded type would take its place.
 */
export const oc_cart_itm_item_discountSchema = embeddedType('oc_cart_itm_item_discount', {
  ...order_detail_items_item_discountSchema.fields,
  given_by: embedded(oc_cart_itm_item_discount_given_bySchema),
})

/**
 * `quantity` counts for a single combo and has to be turned into a number before any sum: with "2"
 * here and 3 combos in the cart line, 6 units are needed, while "2" + 1 would give "21".
 */
export const oc_cart_itm_combo_itemsSchema = embeddedType('oc_cart_itm_combo_items', {
  mapped_item_id: 'string',
  kitchen_counter_id: 'string',
  quantity: 'string', // units in one combo, as text
  item_name: 'string',
  price: 'double',
  di_price: 'double',
  ta_price: 'double',
  dl_price: 'double',
})

/**
 * Shares its field map with the order's variant printers, so a change to those fields changes
 * both.
 */
export const oc_cart_itm_var_ptrSchema = embeddedType(
  'oc_cart_itm_var_ptr',
  order_detail_items_variant_printerSchema.fields,
)

/**
 * The cart keys these lines by `cart_item_id`, so `difference` can patch one line and leave the
 * others alone. That needs ids that are unique and not null; otherwise the whole list is sent.
 * `quantity` is a plain value and no running total: if two devices start from 2 and set 3 and 4,
 * the patch merged last wins, and the result isn't 5. The add-ons, combo items and printers have
 * no key, so a change to one of them replaces its entire list.
 */
export const oc_cart_itmSchema = embeddedType('oc_cart_itm', {
  cart_item_id: 'string',
  item_id: 'string',
  item_name: 'string',
  category_id: 'string',
  subcategory_id: 'string',
  unit: 'string',
  item_code: 'string',
  base_qty: 'string',
  quantity: 'double', // open items may be sold in fractions
  original_price: 'double', // a unit with its options and add-ons, before the dish's own discount

  // the unit price of each order type, and the dish's own discount in percent behind it
  price: 'double',
  delivery_price: 'double',
  takeaway_price: 'double',
  discount: 'double',
  price_pricecut: 'double',
  price_slash: 'double',
  delivery_discount: 'double',
  delivery_pricecut: 'double',
  takeaway_discount: 'double',
  takeaway_pricecut: 'double',

  new_variation: 'string', // the chosen options as JSON
  variation_name: 'string',
  new_variation_name: 'string',
  gvariation_name: 'string',
  variation_ids: 'string',
  addons: list(oc_cart_itm_addonsSchema, null),
  addon_ids: 'string',
  addon_quantity: 'string',
  addons_name: 'string',
  new_addons_name: 'string',
  item_discount: embedded(oc_cart_itm_item_discountSchema),
  is_combo_item: 'int',
  combo_items: list(oc_cart_itm_combo_itemsSchema, null),
  special_note: 'string',
  variant_printer: list(oc_cart_itm_var_ptrSchema, null),
})

// Carried: a cart of several restaurants, which the point of sale never fills

export const oc_rest_itm_cart_bill_feeSchema = embeddedType('oc_rest_itm_cart_bill_fee', {
  fee: 'string',
  fee_name: 'string',
  id: 'string',
})

/**
 * Amounts are text here and in the fees, unlike the numeric `item_total` and `bill_total` of the
 * cart itself.
 */
export const oc_rest_itm_cart_billSchema = embeddedType('oc_rest_itm_cart_bill', {
  fees: list(oc_rest_itm_cart_bill_feeSchema, null),
  sub_total: 'string',
})

/**
 * `visible` is a list of numbers, whereas the catalogue's options keep a single order-type mask
 * under the same name; the two can't be copied across unconverted.
 */
export const oc_rest_itm_cart_itm_dtl_nvar_optSchema = embeddedType('oc_rest_itm_cart_itm_dtl_nvar_opt', {
  next_available: 'int',
  status: 'int',
  option_id: 'string',
  option_name: 'string',
  price_text: 'string',
  price: 'double',
  selected: 'bool',
  visible: list('int'),
})

/**
 * The option groups of a cart line, with `selected` on the options and `totalSelected` on the
 * group. The groups in the dish's details have neither.
 */
export const oc_rest_itm_cart_itm_dtl_nvarSchema = embeddedType('oc_rest_itm_cart_itm_dtl_nvar', {
  choice_type: 'int',
  max_choice: 'int',
  min_choice: 'int',
  next_available: 'int',
  status: 'int',
  totalSelected: 'int',
  type: 'int',
  group_id: 'string',
  group_name: 'string',
  options: list(oc_rest_itm_cart_itm_dtl_nvar_optSchema, null),
  visible: list('int'),
})

/**
 * Close to the option type above but not interchangeable: it has `is_available` in place of
 * `selected`, and `next_available` is a double instead of an int.
 */
export const oc_rest_itm_cart_itm_dtl_var_optSchema = embeddedType('oc_rest_itm_cart_itm_dtl_var_opt', {
  is_available: 'int',
  status: 'int',
  next_available: 'double',
  price: 'double',
  option_id: 'string',
  option_name: 'string',
  price_text: 'string',
  visible: list('int'),
})

export const oc_rest_itm_cart_itm_dtl_varSchema = embeddedType('oc_rest_itm_cart_itm_dtl_var', {
  choice_type: 'int',
  is_available: 'int',
  max_choice: 'int',
  min_choice: 'int',
  next_available: 'int',
  status: 'int',
  type: 'int',
  group_id: 'string',
  group_name: 'string',
  options: list(oc_rest_itm_cart_itm_dtl_var_optSchema, null),
  visible: list('int'),
})

/**
 * The dish as nested in a cart line. Several types differ from `menu_items`: `is_combo_item` is a
 * double rather than an int, `open_price` an int rather than a double, and `filters` a list rather
 * than one string.
 */
export const oc_rest_itm_cart_itm_dtlSchema = embeddedType('oc_rest_itm_cart_itm_dtl', {
  availability: 'int',
  base_qty: 'int',
  combo_discount: 'int',
  image_type: 'int',
  next_available: 'int',
  no_of_reviews: 'int',
  open_price: 'int',
  preparation_minutes: 'int',
  priority: 'int',
  sr: 'int',
  status: 'int',
  total_rating: 'int',
  visible: 'int',
  availability_days: 'string',
  category_id: 'string',
  combo_discount_type: 'string',
  currency: 'string',
  delivery_price_text: 'string',
  description: 'string',
  id: 'string',
  image: 'string',
  item_name: 'string',
  original_price_text: 'string',
  parent_id: 'string',
  price_text: 'string',
  restaurant_id: 'string',
  subcategory_id: 'string',
  takeaway_price_text: 'string',
  unit: 'string',
  delivery_price: 'double',
  di_dp: 'double',
  dl_dp: 'double',
  is_combo_item: 'double',
  original_price: 'double',
  price: 'double',
  ta_dp: 'double',
  takeaway_price: 'double',
  filters: list('string'),
  ot_list: list('int'),
  variations: list(oc_rest_itm_cart_itm_dtl_varSchema, null),
})

/**
 * Here `new_variation` holds structured groups, while the cart line further up keeps the chosen
 * options as JSON text in a field of the same name. `base_qty` differs as well: an int here, text
 * there.
 */
export const oc_rest_itm_cart_itmSchema = embeddedType('oc_rest_itm_cart_itm', {
  addon_ids: 'string',
  addon_quantity: 'string',
  addons_name: 'string',
  cart_item_id: 'string',
  category_id: 'string',
  gvariation_name: 'string',
  item_id: 'string',
  item_image: 'string',
  item_name: 'string',
  subcategory_id: 'string',
  unit: 'string',
  variation_ids: 'string',
  variation_name: 'string',
  base_qty: 'int',
  is_available: 'int',
  is_new_variation: 'int',
  delivery_discount: 'double',
  delivery_price: 'double',
  discount: 'double',
  original_price: 'double',
  price: 'double',
  price_slash: 'double',
  quantity: 'double',
  takeaway_discount: 'double',
  takeaway_price: 'double',
  item_details: embedded(oc_rest_itm_cart_itm_dtlSchema),
  new_variation: list(oc_rest_itm_cart_itm_dtl_nvarSchema, null),
})

/**
 * Neither the list of restaurants nor the lists inside have a key. A change to one nested price
 * therefore makes `difference` send all restaurants anew, and of two devices' edits the one merged
 * last replaces the other.
 */
export const oc_rest_itmSchema = embeddedType('oc_rest_itm', {
  cart_bill: embedded(oc_rest_itm_cart_billSchema),
  cart_items: list(oc_rest_itm_cart_itmSchema, null),
  currency: 'string',
  name: 'string',
  restaurant_id: 'string',
})

/** The cart of an order that is being taken. */
export const oc = collection('oc', {
  token: 'string',
  current_restaurant_id: 'string',
  user_id: 'string',
  cart_created_at: 'string', // unix seconds as text
  currency: 'string',
  order_type: 'int',
  table_id: 'string',
  cart_items: list(oc_cart_itmSchema, 'cart_item_id'),
  coupon_id: 'string',
  coupon_name: 'string',
  dtype: 'string',
  dvalue: 'double',
  reason: 'string',
  topup_id: 'string',
  topup_name: 'string',
  treason: 'string',
  ttype: 'string',
  tvalue: 'double',

  // carried
  item_total: 'double',
  bill_total: 'double',
  is_preapplied: 'double',
  foodcourt: 'string',
  special_note: 'string',
  restaurants: list(oc_rest_itmSchema, null),
})
