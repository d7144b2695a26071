/** The countries that restaurants are served in; Malaysia stands in wherever none is known. */
export const CountryMapping = {
  MALAYSIA: {
    country: 'Malaysia',
    country_code: 'MY',
    currency_code: 'MYR',
    currency_symbol: 'RM',
    locale: 'ms-MY',
    language: 'en-US',
    base_roundoff: 0.05,
  },
  INDONESIA: {
    country: 'Indonesia',
    country_code: 'ID',
    currency_code: 'IDR',
    currency_symbol: 'Rp',
    locale: 'id-ID',
    language: 'id-ID',
    base_roundoff: 100,
  },
} as const

export type Country = (typeof CountryMapping)[keyof typeof CountryMapping]

const table: readonly Country[] = Object.values(CountryMapping)

// The app itself doesn't call these four.
export const countries = () => table.map((row) => row.country)
export const countryCodes = () => table.map((row) => row.country_code)
export const currencyCodes = () => table.map((row) => row.currency_code)
export const currencySymbols = () => table.map((row) => row.currency_symbol)

export function getCountryDetails(field: keyof Country, value: unknown): Partial<Country> {
  return table.find((row) => row[field] === value) ?? {}
}

/** Takes a country's code or its name. */
export function getLocaleForCountry(country: unknown): Country['locale'] {
  return country === 'ID' || country === 'Indonesia' ? 'id-ID' : 'ms-MY'
}

export function getCountryLanguage(countryCode: unknown): Country['language'] {
  return countryCode === 'ID' ? 'id-ID' : 'en-US'
}
