/*
 * Formats amounts by the country code and currency sign of the restaurant in the store.
 */
import { getLocaleNumber, roundUptoN } from '../common/money'
import { useAppSelector } from '../store'

/** Amounts as the restaurant writes them: `figures` gives "1,250.00", `money` "RM 1,250.00". */
export function useMoney() {
  const country = useAppSelector(({ realmReducer }) => realmReducer.restaurantDetail?.country_code)
  // Without restaurant details the sign is empty, and `money` then starts with a blank.
  const currency = useAppSelector(({ realmReducer }) => realmReducer.restaurantDetail?.curr_sym ?? '')
  const figures = (amount: number | null) => String(getLocaleNumber(country, roundUptoN(amount)))
  return { country, currency, figures, money: (amount: number | null) => `${currency} ${figures(amount)}` }
}
