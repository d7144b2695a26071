import { getCountryDetails, getLocaleForCountry } from './countries'

type Form = Pick<Intl.NumberFormat, 'format'>

const indonesian = new Intl.NumberFormat('id-ID')
const malaysianAmount = new Intl.NumberFormat('ms-MY', { minimumFractionDigits: 2, maximumFractionDigits: 2 })
const malaysianQuantity = new Intl.NumberFormat('ms-MY')

export const getNumberFormatter = (locale: string): Form => (locale === 'id-ID' ? indonesian : malaysianAmount)

/** For quantities and rates, which show only the decimals they have. */
export const getQuantityFormatter = (locale: string): Form => (locale === 'id-ID' ? indonesian : malaysianQuantity)

/** The text of an amount of money; what is no number comes back unchanged. */
export function getInternationalizedNumber<T>(value: T, country?: unknown): T | string {
  return textOf(value, getNumberFormatter(getLocaleForCountry(country)))
}

/** The app itself doesn't call this: a quantity or rate, with only the decimals it has. */
export function getInternationalizedQuantity<T>(value: T, country?: unknown): T | string {
  return textOf(value, getQuantityFormatter(getLocaleForCountry(country)))
}

function textOf<T>(value: T, form: Form): T | string {
  const number = Number(value)
  return Number.isNaN(number) ? value : form.format(number)
}

/**
 * A copy of `data` in which numbers are joined by their texts: beside `value` stands `value_text`. Fields in `include`
 * are written as amounts, those in `quantity` as quantities; `exclude` chooses all fields but those it names. With
 * three empty lists every number gets its text.
 */
export function getLocalizedData(
  data: unknown,
  locale: string | null = '',
  country: string | null = '',
  include: readonly string[] = [],
  quantity: readonly string[] = [],
  exclude: readonly string[] = [],
  suffix = '',
): unknown {
  const plain = plainCopy(data)
  if (plain === undefined) return data
  return localizeData(plain, getCurrentLocale(locale, 'en-US', country), '', include, quantity, exclude, suffix)
}

export function localizeData(
  data: unknown,
  locale: string,
  parentField = '',
  include: readonly string[] = [],
  quantity: readonly string[] = [],
  exclude: readonly string[] = [],
  suffix = '',
): unknown {
  const isChosen = (field: string) => isLocalizable(field, include, quantity, exclude)
  const localized = (value: unknown, field: string) =>
    localizeData(value, locale, field, include, quantity, exclude, suffix)

  if (Array.isArray(data)) {
    if (isListOfNumbers(data)) return isChosen(parentField) ? data.map((entry) => localized(entry, parentField)) : data
    return data.map((entry) => (typeof entry === 'object' ? localized(entry, parentField) : entry))
  }
  if (typeof data === 'object' && data !== null) {
    const copy: Record<string, unknown> = {}
    for (const [field, value] of Object.entries(data)) {
      const hasText = (isListOfNumbers(value) || isNumeric(value)) && isChosen(field)
      if (hasText) copy[field] = Array.isArray(value) ? value : Number(value)
      copy[hasText ? field + (suffix || '_text') : field] = localized(value, field)
    }
    return copy
  }
  if (!isNumeric(data) || !isChosen(parentField)) return data
  const formatter = quantity.includes(parentField) ? getQuantityFormatter : getNumberFormatter
  return formatter(locale).format(Number(data))
}

export function isLocalizable(
  field: string,
  include: readonly string[],
  quantity: readonly string[],
  exclude: readonly string[],
): boolean {
  if (include.includes(field) || quantity.includes(field)) return true
  return exclude.length ? !exclude.includes(field) : !include.length && !quantity.length
}

/** The one asked for, or else the country's, which is given by its name or its two-letter code. */
export function getCurrentLocale(locale: string | null, fallback: string, country: string | null): string {
  if (locale?.trim()) return locale.trim()
  if (!country?.trim()) return fallback
  if (country.length === 2) return getCountryDetails('country_code', country).locale ?? fallback
  return getLocaleForCountry(country.trim())
}

function plainCopy(data: unknown): unknown {
  try {
    return JSON.parse(JSON.stringify(data))
  } catch {
    return undefined
  }
}

const isNumeric = (value: unknown): boolean =>
  typeof value === 'number' || (typeof value === 'string' && value.trim() !== '' && !Number.isNaN(Number(value)))

const isListOfNumbers = (value: unknown): value is unknown[] =>
  Array.isArray(value) && value.every((entry) => entry === null || entry === '' || isNumeric(entry))
