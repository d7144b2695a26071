import { getLocaleNumber } from '../common/money'
import { useAppSelector } from '../store'
import { selectCountry, selectCurrency } from '../store/selectors/restaurant'

/** For where an amount and its sign stand apart: `figures` gives "1,250.00", and `currency` is "RM". */
export function useCurrency() {
  const country = useAppSelector(selectCountry)
  const currency = useAppSelector(selectCurrency)
  return { country, currency, figures: (amount: number) => String(getLocaleNumber(country, amount)) }
}
