/** What a bill is made from. Stored records hold null for what is unset, carts and fixtures leave it out. */
type Loose<Fields> = { readonly [Field in keyof Fields]?: Fields[Field] | null }

/** One such value. */
export type Maybe<Value> = Value | null | undefined

type Flag = boolean | number

export type LineDiscount = Loose<{ type: string; value: number; qty: number; reason: string }>

export type CartLine = Loose<{
  cart_item_id: string
  item_id: string
  category_id: string
  subcategory_id: string
  unit: string
  quantity: number
  price: number
  delivery_price: number
  takeaway_price: number
  original_price: number
  item_discount: LineDiscount
}>

export type OrderLine = Loose<{
  order_item_id: string
  item_id: string
  category_id: string
  subcategory_id: string
  unit: string
  item_quantity: number
  item_price: number
  item_status: number
  item_discount: LineDiscount
}>

/** What a cart and an order have in common. */
export type Sale = Loose<{
  user_id: string
  order_type: number
  order_by: string
  delivery_fee: number
  coupon_id: string
  dtype: string
  dvalue: number
  reason: string
  topup_id: string
  topup_name: string
  treason: string
  tvalue: number
  skip_service_charge_operation: Flag
  skip_packaging_charge_operation: Flag
}>

export type Cart = Sale & Loose<{ token: string; current_restaurant_id: string; cart_items: readonly CartLine[] }>

export type Order = Sale &
  Loose<{
    order_id: string
    restaurant_id: string
    items: readonly OrderLine[]
    platform: string
    country_code: string
    distance: number
    loyalty: Loose<{ amount: number }>
  }>

/** The bill as it is stored; the next one takes the delivery fee, cash-back and payments from it. */
export type StoredBill = Loose<{
  fees: readonly Loose<{ id: string; fee_name: string; fee: number }>[]
  payments: readonly Payment[]
  subtotal: number
}>

export type Payment = Loose<{ amount: number; status: number }>

export type Restaurant = Loose<{
  language: string
  country_code: string
  fees: readonly RestaurantFee[]
  offline_platforms: readonly DeliveryPlatform[]
  base_roundoff: number
  roundup: Flag
  rounddown: Flag
  round_off_close: number
  settings: { readonly global?: { readonly [setting: string]: unknown } | null }
}>

export type RestaurantFee = Loose<{
  id: string
  class: string
  status: Flag
  order_type: readonly number[]
  type: string
  data: Loose<{ fixed_amount: number; percentage_amount: number }>
  applicable_on: readonly string[]
  applicable_subcat: readonly string[]
  sub_name: string
}>

export type DeliveryPlatform = Loose<{
  id: string
  name: string
  pkg_applicable: Flag
  comm_typ: string
  comm_amt: number
}>

export type Coupon = Loose<{
  coupon_id: string
  code: string
  discount_type: string
  order_type: readonly number[]
  value: number
  value_ranges: readonly number[]
  values: readonly number[]
  min_amount: number
  max_amount: number
  applicable_type: number
  applicable_on: readonly string[]
  applicable_qty: number
  applicable_dtype: string
  applicable_dvalue: number
  required_list: readonly Loose<{ type: number; on: readonly string[]; qty: number }>[]
  free_del_limit: number
}>
