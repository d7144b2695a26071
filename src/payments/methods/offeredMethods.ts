import { AppConstants } from '../../common/appConstants'
import type { PaymentMethod, Restaurant } from '../../database/schema'

export const PaymentMethodType = {
  DebitCard: 'debit_card',
  CreditCard: 'credit_card',
  NetBanking: 'net_banking',
  Wallet: 'wallet',
  EdcData: 'edc_data',
  Cash: 'Cash',
} as const

/** The configured methods that this restaurant takes at the counter, cards first. Cash has a box of its own. */
export function filterForPOS(methods: readonly PaymentMethod[], restaurant: Restaurant | null): PaymentMethod[] {
  if (!restaurant) return []
  const blocked = new Set<string | null | undefined>(restaurant.block_pmt.flatMap(({ channel_id }) => channel_id))
  return methods
    .filter(
      ({ payment_method, status, data, country_codes, show_for_all, restid, config_id }) =>
        payment_method === AppConstants.kOfflinePOS &&
        status === 1 &&
        !blocked.has(data?.channel_id) &&
        country_codes.some((country) => country === restaurant.country_code) &&
        (show_for_all || restid.some((id) => id === restaurant.id)) &&
        config_id !== 'pos_cash' &&
        config_id !== PaymentMethodType.Cash,
    )
    .toSorted((one, other) => Number(categoryOf(other) === 'card') - Number(categoryOf(one) === 'card'))
}

/** Each is also the key of its title. */
export type Category = 'card' | 'wallets' | 'edc' | 'others'

/** Where a method stands in a restaurant that lists them by category; net banking has no row there. */
export function categoryOf({ method_type, name }: PaymentMethod): Category | null {
  switch (method_type) {
    case PaymentMethodType.CreditCard:
    case PaymentMethodType.DebitCard:
      return 'card'
    case PaymentMethodType.Wallet:
      return 'wallets'
    case PaymentMethodType.EdcData:
      return 'edc'
    case PaymentMethodType.NetBanking:
      return null
    default:
      return name === PaymentMethodType.Cash ? null : 'others'
  }
}

/** Payments that the payment service collected can't be deleted at the counter. */
export const isOnlinePaymentEntry = (channel: string | null, methods: readonly PaymentMethod[]): boolean =>
  methods.find(({ data }) => data?.channel_id === channel)?.type === AppConstants.kPaymentTypeOnline
