import { string } from '../i18n'
import { getLocaleForCountry } from './countries'
import { log } from './log'
import { readTypedAmount } from './typedAmount'

/** "ID" writes 1.234,50; every other country, an unknown one included, writes 1,234.50. */
type CountryCode = string | null | undefined
type Amount = number | string | null | undefined
type SetText = (text: string) => void
type SetNumber = (value: number) => void
type SetError = (message: string | null) => void

const shownForm = {
  'ms-MY': new Intl.NumberFormat('ms-MY', { minimumFractionDigits: 2, maximumFractionDigits: 2 }),
  'id-ID': new Intl.NumberFormat('id-ID', { minimumFractionDigits: 2, maximumFractionDigits: 2 }),
}
const typedForm = {
  'ms-MY': new Intl.NumberFormat('en', { maximumFractionDigits: 2 }),
  'id-ID': new Intl.NumberFormat('id', { maximumFractionDigits: 2 }),
}
const decimalSeparator = (country: CountryCode) => (country === 'ID' ? ',' : '.')

/** The amount as guests and staff read it, with two decimals; no amount and nothing due are 0. */
export function getLocaleNumber(country: CountryCode, amount: Amount): string | number {
  return amount ? shownForm[getLocaleForCountry(country)].format(Number(amount)) : 0
}

/** The number that a typed amount stands for. Decimals past the second are cut; an empty input comes back as it is. */
export function convertToDecimal<T extends Amount>(input: T, country: CountryCode): T | number {
  if (!input) return input
  // What is a number already has its decimal point, which Indonesia would read as a grouping mark.
  const isIndonesian = country === 'ID' && typeof input === 'string'
  const text = trimToTwoDecimalPlaces(String(input), isIndonesian ? country : null)
  return parseFloat(isIndonesian ? text.replaceAll('.', '').replace(',', '.') : text.replaceAll(',', ''))
}

export function trimToTwoDecimalPlaces(text: string, country: CountryCode): string {
  const separator = text.indexOf(decimalSeparator(country))
  return separator < 0 ? text : text.slice(0, separator + 3)
}

/** A denomination such as "1000.00" as Indonesia reads it, "1.000"; Malaysia keeps the text. */
export function strToIdNumber(text: string, country?: CountryCode): string {
  if (country === 'MY') return text
  const whole = text.includes('.') ? text.split('.').slice(0, -1).join(',') : text
  return whole.replace(/\d(?=(\d{3})+(?!\d))/g, '$&.')
}

/** Live mask of an amount field: groups the digits while they are typed and refuses whatever is no amount. */
export function onChangeCashInput(
  typed: string,
  setText: SetText,
  setError?: SetError | null,
  country?: CountryCode,
): void {
  if (/^\D?$/.test(typed)) return setText('')
  if (!/[\d.,]$/.test(typed)) return
  const value = Number(convertToDecimal(typed, country))
  if (Number.isNaN(value)) return
  setText(typedForm[getLocaleForCountry(country)].format(value) + returnZeroes(typed, country))
  if (setError) decimalValidation(value, setError)
}

/** What a number loses of the text being typed: the final separator and zeros after it. */
export function returnZeroes(typed: string, country: CountryCode): string {
  const separator = decimalSeparator(country)
  const start = typed.indexOf(separator)
  if (start < 0) return ''
  // A second separator, from a thumb that bounced, must not take the first one with it.
  const decimals = typed
    .slice(start + 1)
    .replace(/\D/g, '')
    .slice(0, 2)
  if (/^0*$/.test(decimals)) return separator + decimals
  return decimals.endsWith('0') ? '0' : ''
}

const amountPattern = /^\d*(,\d+)?(\.\d+)?$/

export function decimalValidation(value: Amount, setError: SetError): void {
  setError(amountPattern.test(String(value ?? '')) ? null : string('invalidDecimal'))
}

/** Rounds half up. The epsilon lifts amounts such as 1.005, whose nearest double lies just below the half. */
export function roundUptoN(value: Amount, n = 2): number {
  if (!value) return 0
  const scale = 10 ** n
  return unsignedZero(Math.round((parseFloat(String(value)) + Number.EPSILON) * scale) / scale)
}

/** Rounds the stored double as it is, so 1.005 gives 1: balances put into the store and into amount fields. */
export function parseValueUptoNDigit(value: Amount, n = 2): number {
  if (value == null) return 0
  const number = typeof value === 'string' ? parseFloat(value) : value
  if (typeof value === 'string' && Number.isNaN(number)) log(`No number: "${value}"`)
  return number ? unsignedZero(Number(number.toFixed(n))) : 0
}

/** A negative zero, left of a tiny negative amount, would be shown as "-0.00". */
const unsignedZero = (amount: number) => amount + 0

/** Checks a discount or top-up while it is typed; `side` is "%" or the currency's sign. */
export function checkDiscountInputValidation(
  side: string,
  typed: string,
  setValue: SetNumber,
  setError: SetError,
  item?: { original_price?: Amount } | null,
  isItemFlow = false,
  country?: CountryCode,
): void {
  const isPercentage = side === '%'
  const isComplete = /^([\d.,]*\d)?$/.test(typed)
  const value = isPercentage || !typed ? Number(typed) : (readTypedAmount(typed, country) ?? NaN)
  setValue(value)
  setError(problem())

  function problem(): string | null {
    if (!isComplete || Number.isNaN(value)) return string('validInputErrorMsg')
    if (isPercentage) return value > 100 ? string('percentageExceedErrorMsg') : null
    return isItemFlow && item && value > Number(item.original_price) ? string('itemLevelDiscountValueError') : null
  }
}
