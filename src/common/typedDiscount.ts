import { string } from '../i18n'
import { readAmount, type Reading } from './typedAmount'

/** Checks a discount or top-up while it is typed; `side` is "%" or the currency's sign. */
export function checkDiscountInputValidation(
  side: string,
  typed: string,
  setValue: (value: number) => void,
  setError: (message: string | null) => void,
  item?: { original_price?: number | string | null } | null,
  isItemFlow = false,
  country?: string | null,
): void {
  const isPercentage = side === '%'
  const { amount, problem } = isPercentage ? readPercentage(typed) : readAmount(typed, country)
  const value = amount ?? (problem ? NaN : 0)
  setValue(value)
  setError(problem ?? objection())

  function objection(): string | null {
    if (/\D$/.test(typed)) return string('validInputErrorMsg')
    if (isPercentage) return value > 100 ? string('percentageExceedErrorMsg') : null
    return isItemFlow && item && value > Number(item.original_price) ? string('itemLevelDiscountValueError') : null
  }
}

/** A percentage has a point in every country, as on bills. */
function readPercentage(typed: string): Reading {
  const text = typed.trim()
  if (!text) return { amount: null, problem: null }
  return /^\d*\.?\d*$/.test(text) && /\d/.test(text)
    ? { amount: Number(text), problem: null }
    : { amount: null, problem: string('typePercentage') }
}
