import { string } from '../i18n'
import { getLocaleForCountry } from './countries'
import { log } from './log'

/** "ID" writes 1.234,50; every other country, an unknown one included, writes 1,234.50. */
type CountryCode = string | null | undefined
type Amount = number | string | null | undefined
type SetError = (message: string | null) => void

const shownForm = {
  'ms-MY': new Intl.NumberFormat('ms-MY', { minimumFractionDigits: 2, maximumFractionDigits: 2 }),
  'id-ID': new Intl.NumberFormat('id-ID', { minimumFractionDigits: 2, maximumFractionDigits: 2 }),
}

/** The amount as guests and staff read it, with two decimals; no amount and nothing due are 0. */
export function getLocaleNumber(country: CountryCode, amount: Amount): string | number {
  return amount ? shownForm[getLocaleForCountry(country)].format(Number(amount)) : 0
}

/** A denomination such as "1000.00" as Indonesia reads it, "1.000"; Malaysia keeps the text. */
export function strToIdNumber(text: string, country?: CountryCode): string {
  if (country === 'MY') return text
  const whole = text.includes('.') ? text.split('.').slice(0, -1).join(',') : text
  return whole.replace(/\d(?=(\d{3})+(?!\d))/g, '$&.')
}

const amountPattern = /^\d*(,\d+)?(\.\d+)?$/

export function decimalValidation(value: Amount, setError: SetError): void {
  setError(amountPattern.test(String(value ?? '')) ? null : string('invalidDecimal'))
}

/**
 * For sums of whole cents, which doubles miss by a hair, for what staff type, and for guests' shares. The lines of a bill
 * have `billAmount`. Rounds half up; the epsilon lifts amounts such as 1.005, whose double lies just below the half.
 */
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
