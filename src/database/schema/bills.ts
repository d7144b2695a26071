/** One bill for each order, joined by `order_id`. Times are unix seconds, money is in the order's currency. */
import { collection, embedded, embeddedType, list, type RecordOf } from './kinds'
import { order_detail_guestsSchema } from './orders'

export type Bill = RecordOf<typeof order_billing>
export type BillFeeLine = RecordOf<typeof order_billing_feesSchema>
export type Payment = RecordOf<typeof order_billing_paymentsSchema>
export type BillGuest = RecordOf<typeof order_billing_guestsSchema>

export const order_billing_fees_dataSchema = embeddedType('order_billing_fees_data', {
  id: 'string',
  reason: 'string',
  value: 'double',
})

export const order_billing_feesSchema = embeddedType('order_billing_fees', {
  id: 'string',
  fee_name: 'string',
  fee: 'double', // discounts are negative
  tax: 'double',
  reason: 'string',

  // carried
  data: embedded(order_billing_fees_dataSchema),
  distance: 'double',
  partner_fee: 'double',
  partner_name: 'string',
  rest_add: 'string',
  user_add: 'string',
})

export const order_billing_guests_fees_dataSchema = embeddedType(
  'order_billing_guests_fees_data',
  order_billing_fees_dataSchema.fields,
)
export const order_billing_guests_feesSchema = embeddedType('order_billing_guests_fees', {
  ...order_billing_feesSchema.fields,
  data: embedded(order_billing_guests_fees_dataSchema),
})

/** What one guest of a split bill owes and has paid. */
export const order_billing_guestsSchema = embeddedType('order_billing_guests', {
  guest_id: 'string',
  item_total: 'double',
  bill_total: 'double',
  balance: 'double',
  paid: 'double',
  payment_ids: list('string'),
  tax: 'double',
  savings: 'double',
  earnings: 'double',
  fees: list(order_billing_guests_feesSchema, null),
})

/**
 * What a guest's payment was for, or what a refund has left them with. It stays when another till splits the order anew
 * without knowing of it.
 */
export const order_billing_paid_guestsSchema = embeddedType('order_billing_paid_guests', {
  payment_id: 'string',
  guest: embedded(order_detail_guestsSchema),
  share: embedded(order_billing_guestsSchema),
})

export const order_billing_payments_guest_amountsSchema = embeddedType('order_billing_payments_guest_amounts', {
  guest_id: 'string',
  amount: 'double',
})

/** Money that guests have got back. Tills that say the same of the same money say it once. */
export const order_billing_given_backSchema = embeddedType('order_billing_given_back', {
  id: 'string', // in the cash journal its `txn_id`
  amount: 'double',
  kind: 'string', // "cash", "offline" or "online"
  epoch: 'int',
  staff_name: 'string',
  guest_amounts: list(order_billing_payments_guest_amountsSchema, null), // whose it was; what is left was the table's
})

export const order_billing_paymentsSchema = embeddedType('order_billing_payments', {
  payment_id: 'string',
  status: 'int', // 1 successful, 2 failed, 4 deleted, 9 hidden
  amount: 'double', // what it settles of the bill
  collected_amt: 'double', // what was handed over
  returned_amt: 'double', // the change
  config_id: 'string',
  payment_method: 'string',
  payment_channel: 'string',
  transaction_id: 'string',
  epoch: 'int',
  counter_name: 'string',
  device_id: 'string',
  merged_with: 'string', // the first order of a payment for several
  merged_along: list('string'), // the other orders
  guest_amounts: list(order_billing_payments_guest_amountsSchema, null),
  code: 'string',
  title: 'string',
  error_desc: 'string',

  // carried
  error_code: 'string',
  issuer_name: 'string',
  paid_amount_list: list('double'),
  paid_channel_id_list: list('string'),
  paid_order_list: list('string'),
  paid_paymentid_list: list('string'),
  paid_total: 'double',
  updated_at: 'int',
  user_id: 'string',
})

export const order_billing_settlements_pg_chargeSchema = embeddedType('order_billing_settlements_pg_charge', {
  charge: 'double',
  charge_type: 'string',
  payment_channel: 'string',
  payment_method: 'string',
  payment_type: 'string',
})

/** The server's settlement with the restaurant; an order with one can no longer be changed. */
export const order_billing_settlementsSchema = embeddedType('order_billing_settlements', {
  adj_amt: 'double',
  balance: 'double',
  bill_total: 'double',
  created_at: 'int',
  daily_balance_id: 'string',
  delivery_fee: 'double',
  cv_credits: 'int',
  cv_refund_amt: 'double',
  last_settled_amt: 'double',
  offline_amt: 'double',
  online_amt: 'double',
  paid: 'double',
  pg_charge: list(order_billing_settlements_pg_chargeSchema, null),
  pg_charge_amt: 'double',
  refund_ticket_amt: 'double',
  rest_credits: 'double',
  rest_refund_amt: 'double',
  settled_amt: 'double',
  status: 'int',
  tech_charge: 'double',
  tech_charge_amt: 'double',
  tech_charge_type: 'string',
})

/**
 * Paid amount and balance follow from the payments and from what was given back, so they travel as results and are
 * computed again where two devices' payments meet.
 */
export const order_billing = collection('order_billing', {
  bill_id: 'string',
  order_id: 'string',
  restaurant_id: 'string',
  user_id: 'string',
  curr_code: 'string',
  date: 'string',
  timestamp: 'int',
  fees: list(order_billing_feesSchema, null),
  item_total: 'double',
  bill_total: 'double',
  paid: 'double',
  balance: 'double',
  payments: list(order_billing_paymentsSchema, 'payment_id'),
  guests: list(order_billing_guestsSchema, 'guest_id'),
  paid_guests: list(order_billing_paid_guestsSchema, 'payment_id'),
  given_back: list(order_billing_given_backSchema, 'id'),
  put_off: 'double', // what staff know that they owe, and will give back later
  subtotal: 'double', // a delivery platform's own total, which then is the bill's
  tax: 'double',
  savings: 'double',
  earnings: 'double',
  settlements: list(order_billing_settlementsSchema, null),

  // carried
  earning: 'int',
  is_pc_applied: 'int',
  lock_epoch: 'int',
  lock_id: 'string',
  loyalty_cashback_used: 'bool',
})
