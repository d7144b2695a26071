/*
 * Turns two tables of payment methods into `payment_config` records: those taken at the counter,
 * marked `OFFLINE-POS`, and those collected online. The online table is partly derived from
 * `recordedAs`, so it follows the charges without a second list. `nameOfChannel` searches the same
 * two tables, which keeps the names on sample bills equal to those in the records.
 */
import { payment_config } from '../../src/database/schema'
import { recordedAs } from '../payments/charges'
import type { Records } from './records'

type Country = 'MY' | 'ID'

/** Name, channel, kind and countries of what guests pay with at the counter. */
const methods: [name: string, channel: string, kind: string, countries: Country[]][] = [
  ['Cash', 'cash', 'cash', ['MY', 'ID']],
  ['Credit Card', 'offline_credit_card', 'credit_card', ['MY', 'ID']],
  ['MyDebit', 'my_debit', 'debit_card', ['MY']],
  ["Touch 'n Go eWallet", 'offline_tng-ewallet', 'wallet', ['MY']],
  ['GrabPay', 'offline_grabpay', 'wallet', ['MY']],
  ['ShopeePay', 'offline_shopee_pay', 'wallet', ['MY', 'ID']],
  ['DuitNow QR', 'offline_duitnow', 'qr', ['MY']],
  ['Bank Transfer', 'offline_bank_transfer', 'net_banking', ['MY', 'ID']],
  ['Foodpanda Settlement', 'offline_fpanda_settle', 'settlement', ['MY']],
  ['Grab Settlement', 'offline_grab_settle', 'settlement', ['MY', 'ID']],
  ['GoFood Settlement', 'go_food', 'settlement', ['ID']],
  ['EDC BCA Debit', 'edc_bca_debit', 'debit_card', ['ID']],
  ['QRIS', 'offline_qris', 'qr', ['ID']],
  ['GoPay', 'offline_gopay', 'wallet', ['ID']],
  ['OVO', 'offline_ovo', 'wallet', ['ID']],
  ['DANA', 'offline_dana', 'wallet', ['ID']],
]

/** The channel of a guest who paid by card on their own phone. */
export const inGuestApp = 'credit-card'

/** What the payment service collects is no tile, and can't be deleted at the counter. */
const onlineMethods = [
  ['Credit Card', inGuestApp],
  ...Object.values(recordedAs).map(({ payment_method, payment_channel }) => [payment_method, payment_channel]),
]

/**
 * Keyed by the kind in `methods`; each value is also the name of a sign in pictures.ts. A new kind
 * needs an entry here, because the type lets a missing one pass and the icon would become
 * `undefined.svg`.
 */
const icons: Record<string, string> = {
  cash: 'cash',
  credit_card: 'card',
  debit_card: 'card',
  wallet: 'wallet',
  qr: 'qr',
  net_banking: 'bank',
  settlement: 'settlement',
}

export function addPaymentMethods(records: Records, at: number): void {
  // The order of the table counts: its index gives the priority, from 1 for Cash and 2 for Credit
  // Card.
  for (const [index, [name, channel_id, method_type, country_codes]] of methods.entries()) {
    records.add(payment_config, at, {
      name,
      payment_method: 'OFFLINE-POS',
      status: 1,
      country_codes,
      show_for_all: true,
      data: { channel_id },
      method_type,
      config_id: channel_id === 'cash' ? 'Cash' : channel_id,
      icon: `${icons[method_type]}.svg`,
      priority: index + 1,
    })
  }
  for (const [name, channel_id] of onlineMethods) {
    records.add(payment_config, at, {
      name,
      payment_method: 'ONLINE',
      type: 'online',
      status: 1,
      data: { channel_id },
      method_type_text: name,
      config_id: channel_id,
    })
  }
}

/**
 * Matches the exact spelling: `credit-card` is the online channel and `offline_credit_card` the
 * one at the counter, though both are named Credit Card. A channel that is in neither table
 * throws.
 */
export const nameOfChannel = (channel: string) => [...methods, ...onlineMethods].find(([, one]) => one === channel)![0]
