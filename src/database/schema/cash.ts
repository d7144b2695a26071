/** The cash drawer, its journal and the reports of closed shifts. Times are unix seconds. */
import { collection, embeddedType, list, total, type RecordOf } from './kinds'

export type CashDrawer = RecordOf<typeof cash_mgt>
export type CashEntry = RecordOf<typeof cash_mgt_entry>
export type CashReport = RecordOf<typeof cash_report>

/** One drawer for the restaurant, or one for each billing counter; a closed one has no `active_epoch`. */
export const cash_mgt = collection('cash_mgt', {
  active_epoch: 'int',
  cash_in_drawer: total('double'),
  restaurant_id: 'string',
  counter_name: 'string',
  device_id: 'string',
})

export const cash_mgt_entry = collection('cash_mgt_entry', {
  type: 'string', // "open-cashier", "close-cashier", "cash-in", "cash-out" or "drawer-kick"
  amount: 'double',
  reason: 'string',
  staff_name: 'string',
  txn_id: 'string', // of a cash payment: its `payment_id`
  returned_txn: 'string', // of a cash payment that goes back: its `txn_id`
  created_at: 'int',
  open_cashier_epoch: 'int', // when the shift was opened that its till took for running
  previous_epoch: 'int', // of an opening: the last shift before it that its till knew
  restaurant_id: 'string',
  counter_name: 'string',
  device_id: 'string',
})

export const cash_report_denominationsSchema = embeddedType('cash_report_denominations', {
  key: 'string',
  value: 'string',
  count: 'int',
})

/** Amounts are plain decimal numbers as text. */
export const cash_report = collection('cash_report', {
  open_cashier_epoch: 'int',
  close_cashier_epoch: 'int',
  open_cashier_date_time: 'string',
  close_cashier_date_time: 'string',
  date: 'string', // opening day, "YYYY-MM-DD"
  close_cashier_txn_id: 'string',
  opening_cash_float: 'string',
  total_cash_in: 'string',
  cash_in_sales: 'string',
  cash_in_others: 'string',
  total_cash_out: 'string',
  net_cash_balance: 'string',
  expected_cash_in_drawer: 'string',
  actual_cash_in_drawer: 'string',
  excess_short_cash: 'string',
  close_cashier: 'string',
  staff_name: 'string',
  cash_count_enabled: 'int',
  denominations: list(cash_report_denominationsSchema, null),
  created_at: 'int',
  restaurant_id: 'string',
  counter_name: 'string',
  device_id: 'string',
})
