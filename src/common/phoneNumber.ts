type DialCode = string | null | undefined

const digitsOf = (text: DialCode) => (text ?? '').replace(/\D/g, '')

/** A dial code as orders keep it, typed with its "+" or without. */
export function withPlus(dialCode: string): string {
  const digits = digitsOf(dialCode).replace(/^00/, '')
  return digits && `+${digits}`
}

/** A number as orders keep it, next to its dial code: the digits alone. Only one of another country keeps its "+". */
export function phoneDigits(dialCode: DialCode, typed: string): string {
  const isAbroad = /^\s*(\+|00)/.test(typed)
  const digits = digitsOf(typed).replace(/^00/, '')
  const code = digitsOf(dialCode)
  const hasCode = isAbroad || digits.length >= (shortestWithCode[code] ?? 10)
  if (code && hasCode && digits.startsWith(code)) return digits.slice(code.length)
  return isAbroad && digits ? `+${digits}` : digits
}

/**
 * What is shorter has no code in front, but begins with the same digits, as Singapore's 6532 1234 does. Kazakhstan,
 * Italy, Brazil and India have long numbers of that kind.
 */
const shortestWithCode: Partial<Record<string, number>> = { 7: 11, 39: 11, 55: 12, 91: 12 }

/** A number as any phone dials it. The 0 in front is for calls within the country. */
export function dialledNumber(dialCode: DialCode, phone: string): string {
  const digits = phoneDigits(dialCode, phone)
  const code = digitsOf(dialCode)
  return !digits || !code || digits.startsWith('+') ? digits : `+${code}${digits.replace(/^0/, '')}`
}

export const shownNumber = (dialCode: DialCode, phone: string): string =>
  phone.startsWith('+') || !dialCode ? phone : `${dialCode}-${phone}`

/** Whether staff who type some of its digits mean this number: "012-345", "+60 12" and "12345" are all in one. */
export function isInNumber(typed: string, dialCode: DialCode, phone: string): boolean {
  const wanted = digitsOf(typed).replace(/^00/, '')
  const digits = digitsOf(dialledNumber(dialCode, phone))
  const atHome = `0${digits.slice(digitsOf(dialCode).length)}`
  return wanted !== '' && (digits.includes(wanted) || atHome.includes(wanted))
}
