import { string } from '../i18n'
import { reportFailure } from './reportFailure'
import { showToast } from './toast'

/** For what staff asked for and didn't get: they read that it failed, the developers why. */
export function tellFailure(what: string, error: unknown): void {
  reportFailure(what, error)
  showToast(string('somethingWentWrong'))
}
