import { getLocaleNumber } from '../common/money'
import { useAppSelector } from '../store'
import { selectCountry } from '../store/selectors/restaurant'

/** Writes an amount whose sign stands apart from it: "1,250.00". */
export function useFigures(): (amount: number) => string {
  const country = useAppSelector(selectCountry)
  return (amount) => String(getLocaleNumber(country, amount))
}
