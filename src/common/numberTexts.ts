import { getCountryDetails, getLocaleForCountry } from './countries'

const amountForms = {
  'id-ID': new Intl.NumberFormat('id-ID'),
  'ms-MY': new Intl.NumberFormat('ms-MY', { minimumFractionDigits: 2, maximumFractionDigits: 2 }),
}
const plainForms = {
  'id-ID': new Intl.NumberFormat('id-ID'),
  'ms-MY': new Intl.NumberFormat('ms-MY'),
}

/** The text of an amount of money; what is no number comes back unchanged. */
export function getInternationalizedNumber<T>(value: T, country?: unknown): T | string {
  return textOf(value, amountForms[getLocaleForCountry(country)])
}

/** The text of a quantity or rate, with only the decimals it has. */
export function getInternationalizedQuantity<T>(value: T, country?: unknown): T | string {
  return textOf(value, plainForms[getLocaleForCountry(country)])
}

function textOf<T>(value: T, form: Intl.NumberFormat): T | string {
  const number = Number(value)
  return Number.isNaN(number) ? value : form.format(number)
}

/**
 * A copy of `data` in which numbers are joined by their texts: beside `value` stands `value_text`.
 * `amountKeys` are written with two decimals, `plainKeys` as they are; `otherThanKeys` chooses every key but those.
 * With no keys at all every number gets its text.
 */
export function getLocalizedData(
  data: unknown,
  locale: string | null = '',
  country: string | null = '',
  amountKeys: readonly string[] = [],
  plainKeys: readonly string[] = [],
  otherThanKeys: readonly string[] = [],
  suffix = '',
): unknown {
  const form = chosenLocale(locale, country) === 'id-ID' ? 'id-ID' : 'ms-MY'
  const everyKey = !amountKeys.length && !plainKeys.length && !otherThanKeys.length
  const isChosen = (key: string) =>
    everyKey ||
    amountKeys.includes(key) ||
    plainKeys.includes(key) ||
    (otherThanKeys.length > 0 && !otherThanKeys.includes(key))
  const write = (value: unknown, key: string) =>
    value === null ? null : (plainKeys.includes(key) ? plainForms : amountForms)[form].format(Number(value))

  const withTexts = (value: unknown): unknown => {
    if (Array.isArray(value)) return value.map(withTexts)
    if (typeof value !== 'object' || value === null) return value
    const copy: Record<string, unknown> = {}
    for (const [key, entry] of Object.entries(value)) {
      const textKey = key + (suffix || '_text')
      if (isChosen(key) && isListOfNumbers(entry)) {
        copy[key] = entry
        copy[textKey] = entry.map((element) => write(element, key))
      } else if (isChosen(key) && isNumeric(entry)) {
        copy[key] = Number(entry)
        copy[textKey] = write(entry, key)
      } else {
        copy[key] = withTexts(entry)
      }
    }
    return copy
  }

  const plain = plainCopy(data)
  return plain === undefined ? data : withTexts(plain)
}

function chosenLocale(locale: string | null, country: string | null): string | undefined {
  if (locale?.trim()) return locale.trim()
  if (country?.length === 2) return getCountryDetails('country_code', country).locale
  return getLocaleForCountry(country)
}

function plainCopy(data: unknown): unknown {
  try {
    return JSON.parse(JSON.stringify(data))
  } catch {
    return undefined
  }
}

function isNumeric(value: unknown): boolean {
  if (typeof value === 'string') return value.trim() !== '' && !Number.isNaN(Number(value))
  return typeof value === 'number' || typeof value === 'boolean'
}

function isListOfNumbers(value: unknown): value is unknown[] {
  return Array.isArray(value) && value.every((entry) => entry === null || isNumeric(entry))
}
