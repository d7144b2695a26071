import { Refusal } from '../common/orderEnding'
import { string } from '../i18n'
import { reportFailure } from './reportFailure'
import { showToast } from './toast'

/** For what staff asked for and didn't get: they read why it was refused or that it failed, the developers the cause. */
export function tellFailure(what: string, error: unknown): void {
  if (error instanceof Refusal) return showToast(error.message)
  reportFailure(what, error)
  showToast(string('somethingWentWrong'))
}
