/** The payment methods, shared by all restaurants. */
import { collection, embedded, embeddedType, list, type RecordOf } from './kinds'

export type PaymentMethod = RecordOf<typeof payment_config>

export const payment_config_dataSchema = embeddedType('payment_config_data', {
  channel_id: 'string',
  mp_channel_id: 'string',
  res_channel_id: 'string',
})

export const payment_config_local_nameSchema = embeddedType('payment_config_local_name', { ID: 'string' })

export const payment_config = collection('payment_config', {
  name: 'string',
  payment_method: 'string', // the counter offers "OFFLINE-POS"
  status: 'int',
  country_codes: list('string'),
  show_for_all: 'bool',
  restid: list('string'), // the restaurants that have it when it isn't for all
  data: embedded(payment_config_dataSchema),
  method_type: 'string', // "credit_card", "debit_card", "net_banking", "wallet", "edc_data" or another
  method_type_text: 'string',
  type: 'string',
  config_id: 'string',
  icon: 'string',

  // carried
  local_name: embedded(payment_config_local_nameSchema),
  payment_gateway: 'string',
  res_channel_id: 'string',
  priority: 'int',
  health: 'int',
  created_at: 'int',
  modified_at: 'int',
})
