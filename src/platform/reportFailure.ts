import { log } from '../common/log'
import { crashReporter } from './crashReporter'

/** For the developers only; a crash reporter that fails itself stops nobody. */
export function reportFailure(what: string, error: unknown): void {
  log(what, error)
  try {
    crashReporter.capture(error)
  } catch (failure) {
    log('The crash reporter failed', failure)
  }
}
