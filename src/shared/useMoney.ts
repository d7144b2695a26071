import { useCallback } from 'react'
import { getLocaleNumber, roundUptoN } from '../common/money'
import { useAppSelector } from '../store'
import { selectCountry, selectCurrency } from '../store/selectors/restaurant'

export type Money = (amount: number | null | undefined) => string

/** Writes an amount as the restaurant does: "RM 12.50", "Rp 1.250,00". */
export function useMoney(): Money {
  const symbol = useAppSelector(selectCurrency)
  const country = useAppSelector(selectCountry)
  return useCallback((amount) => `${symbol} ${getLocaleNumber(country, roundUptoN(amount))}`, [symbol, country])
}
