import { useCallback } from 'react'
import { getLocaleNumber, roundUptoN } from '../common/money'
import { useAppSelector } from '../store'

export type Money = (amount: number | null | undefined) => string

/** Writes an amount as the restaurant does: "RM 12.50", "Rp 1.250,00". */
export function useMoney(): Money {
  const symbol = useAppSelector(({ realmReducer }) => realmReducer.restaurantDetail?.curr_sym ?? '')
  const country = useAppSelector(({ realmReducer }) => realmReducer.restaurantDetail?.country_code)
  return useCallback((amount) => `${symbol} ${getLocaleNumber(country, roundUptoN(amount))}`, [symbol, country])
}
