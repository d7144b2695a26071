type CountryCode = string | null | undefined

const forms = {
  MY: { group: ',', decimal: '.', pattern: /^(\d*|[1-9]\d{0,2}(,\d{3})+)(\.\d*)?$/ },
  ID: { group: '.', decimal: ',', pattern: /^(\d*|[1-9]\d{0,2}(\.\d{3})+)(,\d*)?$/ },
}
const formOf = (country: CountryCode) => (country === 'ID' ? forms.ID : forms.MY)

/**
 * The number that staff mean by a typed amount, null when it is none: "15.000" is fifteen thousand in Indonesia.
 * A grouping sign needs three digits behind it, so a slip between point and comma is never read as another amount.
 */
export function readTypedAmount(typed: string, country: CountryCode): number | null {
  const { group, decimal, pattern } = formOf(country)
  const text = typed.trim()
  if (!/\d/.test(text) || !pattern.test(text)) return null
  return Number(text.replaceAll(group, '').replace(decimal, '.'))
}

/** An amount as staff would have typed it, to fill a field with. */
export function asTypedAmount(amount: number, country: CountryCode): string {
  const { group, decimal } = formOf(country)
  const [whole, decimals] = String(amount).split('.')
  return whole.replace(/\B(?=(\d{3})+$)/g, group) + (decimals ? decimal + decimals : '')
}

export const decimalSign = (country: CountryCode): string => formOf(country).decimal
