import { string } from '../i18n'
import { roundUptoN } from './money'

/** "ID" writes 1.234,50; every other country, an unknown one included, writes 1,234.50. */
type CountryCode = string | null | undefined

interface Form {
  readonly group: string
  readonly decimal: string
  readonly pattern: RegExp
  /** More than any restaurant's drawer holds; barcodes and phone numbers are above it. */
  readonly most: number
  readonly example: string
}

const forms = {
  MY: {
    group: ',',
    decimal: '.',
    pattern: /^(\d*|[1-9]\d{0,2}(,\d{3})+)(\.\d{0,2})?$/,
    most: 9_999_999.99,
    example: '1,234.50',
  },
  ID: {
    group: '.',
    decimal: ',',
    pattern: /^(\d*|[1-9]\d{0,2}(\.\d{3})+)(,\d{0,2})?$/,
    most: 999_999_999.99,
    example: '15.000',
  },
} satisfies Record<string, Form>

const formOf = (country: CountryCode): Form => (country === 'ID' ? forms.ID : forms.MY)

/** No amount has three decimals, so in Indonesia too "15,000" can only be fifteen thousand. */
const thousands = /^[1-9]\d{0,2}(,\d{3})+$/

/** Either the amount, or a sentence on what to type in its place; neither where nothing is typed. */
export interface Reading {
  readonly amount: number | null
  readonly problem: string | null
}

/** What staff mean by a typed amount. A text that could be read in two ways, or in none, is refused. */
export function readAmount(
  typed: string,
  country: CountryCode,
  { most, example }: Pick<Form, 'most' | 'example'> = formOf(country),
): Reading {
  const text = typed.trim()
  const plain = plainDigits(text, country)
  if (!text) return { amount: null, problem: null }
  if (plain === null) return refusal('typeAmountLike', { example })
  return Number(plain) > most
    ? refusal('typeAmountUpTo', { most: asTypedAmount(most, country) })
    : { amount: Number(plain), problem: null }
}

const refusal = (...text: Parameters<typeof string>): Reading => ({ amount: null, problem: string(...text) })

/** The text without grouping signs and with a decimal point, null for what is no amount. */
function plainDigits(text: string, country: CountryCode): string | null {
  const { group, decimal, pattern } = formOf(country)
  if (thousands.test(text)) return text.replaceAll(',', '')
  return /\d/.test(text) && pattern.test(text) ? text.replaceAll(group, '').replace(decimal, '.') : null
}

/** An amount as staff would have typed it, to fill a field with. */
export const asTypedAmount = (amount: number, country: CountryCode): string =>
  grouped(String(roundUptoN(amount)), country)

function grouped(plain: string, country: CountryCode): string {
  const { group, decimal } = formOf(country)
  const [whole, decimals] = plain.split('.')
  const digits = whole.replace(/^0+(?=\d)/, '') || '0'
  return digits.replace(/\B(?=(\d{3})+$)/g, group) + (decimals === undefined ? '' : decimal + decimals)
}

export const decimalSign = (country: CountryCode): string => formOf(country).decimal

/**
 * Live mask of an amount field, with all that was typed so far: groups the digits, and leaves out decimals past the
 * second and a sign that nothing follows yet. What else can't be read stays as it is, for staff to mend.
 */
export function onChangeCashInput(
  typed: string,
  setText: (text: string) => void,
  setError?: ((message: string | null) => void) | null,
  country?: CountryCode,
): void {
  if (typed.length > 1 && !/[\d.,]$/.test(typed)) return
  const text = masked(typed, country)
  setText(text)
  setError?.(readAmount(text, country).problem)
}

function masked(typed: string, country: CountryCode): string {
  const { decimal } = formOf(country)
  if (typed === decimal) return `0${decimal}`
  if (/^\D?$/.test(typed)) return ''
  // A thumb that bounces types a sign twice.
  const text = typed.replace(/([.,])\1+/g, '$1')
  const [whole, ...decimals] = text.split(decimal)
  const cut = /^\d+$/.test(decimals.join(decimal)) ? whole + decimal + decimals[0].slice(0, 2) : text
  const plain = [text, text.replace(/\D$/, ''), cut].map((part) => plainDigits(part, country)).find(Boolean)
  return plain ? grouped(plain, country) : typed
}

/** The text of an amount field without the signs that its mask has put in. */
export function withoutGroups(text: string, country: CountryCode): string {
  return text.replaceAll(formOf(country).group, '')
}

/** The number of an amount in the country's form, as a field or a slip shows it. An empty input comes back as it is. */
export function convertToDecimal<T extends number | string | null | undefined>(
  input: T,
  country: CountryCode,
): T | number {
  if (!input || typeof input !== 'string') return input
  const isNegative = input.startsWith('-')
  const amount = Number(plainDigits(isNegative ? input.slice(1) : input, country) ?? NaN)
  return isNegative ? -amount : amount
}
