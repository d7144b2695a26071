import { log } from '../common/log'
import { crashReporter } from './crashReporter'

/** Reports a failure to the developers only. Never throws, even if the crash reporter fails. */
export function reportFailure(what: string, error: unknown): void {
  log(what, error)
  try {
    crashReporter.capture(error)
  } catch (failure) {
    log('The crash reporter failed', failure)
  }
}
