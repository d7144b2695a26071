/*
 * Writes amounts with the restaurant's currency symbol and its country's number format; the hook
 * and writeMoney differ only in where they read these two.
 */
import { useCallback } from 'react'
import { billAmount } from '../billing/amounts'
import { getLocaleNumber } from '../common/money'
import { useAppSelector, type RootState } from '../store'
import { selectCountry, selectCurrency } from '../store/selectors/restaurant'

export type Money = (amount: number | null | undefined) => string

/** Writes an amount as the restaurant does: "RM 12.50", "Rp 1.250,00". */
export function useMoney(): Money {
  const symbol = useAppSelector(selectCurrency)
  const country = useAppSelector(selectCountry)
  // The function stays the same one until symbol or country changes, so it can stand in dependency
  // lists.
  return useCallback((amount) => written(amount, symbol, country), [symbol, country])
}

/** The same outside React. */
export const writeMoney =
  (state: RootState): Money =>
  (amount) =>
    written(amount, selectCurrency(state), selectCountry(state))

/**
 * A missing amount is written as zero.
 */
const written = (amount: number | null | undefined, symbol: string, country: string | undefined) =>
  `${symbol} ${getLocaleNumber(country, billAmount(amount || 0))}`
