import { Refusal } from '../common/orderEnding'
import { string } from '../i18n'
import { reportFailure } from './reportFailure'
import { showToast } from './toast'

/**
 * Tells staff that something they asked for was refused, and why, or that it failed. Developers get the cause of a
 * failure.
 */
export function tellFailure(what: string, error: unknown): void {
  if (error instanceof Refusal) return showToast(error.message)
  reportFailure(what, error)
  showToast(string('somethingWentWrong'))
}
