import { string } from '../i18n'

const octet = '(25[0-5]|2[0-4]\\d|1\\d\\d|[1-9]?\\d)'
const ipAddress = new RegExp(`^${octet}(\\.${octet}){3}$`)

/** Raises a printer field's error flag; an empty field has no error yet. */
export function validateIP(text: string, setInvalid: (isInvalid: boolean) => void): void {
  setInvalid(text !== '' && !ipAddress.test(text))
}

const word = '[^<>()[\\]\\\\.,;:\\s@"]+'
const email = new RegExp(
  `^(${word}(\\.${word})*|.".+")@(\\[\\d{1,3}(\\.\\d{1,3}){3}\\]|([a-z\\d-]+\\.)+[a-z]{2,})$`,
  'i',
)

export function emailValidation(text: string, setError: (message: string | null) => void): void {
  setError(email.test(text.trim()) ? null : string('invalidEmail'))
}

/**
 * The app itself doesn't call this: it shows a message in a screen's inline toast, or hides it. The count lets the same
 * message appear twice in a row.
 */
export function toastErrorHandler(
  setCount: (next: (count: number) => number) => void,
  setVisible: (isVisible: boolean) => void,
  setMessage: (message: string | null) => void,
  message?: string | null,
): void {
  setCount((count) => count + 1)
  setMessage(message || null)
  setVisible(Boolean(message))
}
