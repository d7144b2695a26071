import { getLocaleNumber } from '../common/money'
import { useAppSelector } from '../store'

/** For where an amount and its sign stand apart: `figures` gives "1,250.00", and `currency` is "RM". */
export function useCurrency() {
  const country = useAppSelector(({ realmReducer }) => realmReducer.restaurantDetail?.country_code)
  const currency = useAppSelector(({ realmReducer }) => realmReducer.restaurantDetail?.curr_sym ?? '')
  return { country, currency, figures: (amount: number) => String(getLocaleNumber(country, amount)) }
}
