import { log } from '../common/log'

/** Nobody who prints has to expect an error: what can't be composed leaves a line in the log. */
export function attempt<T, U>(compose: () => T, otherwise: U): T | U {
  try {
    return compose()
  } catch (error) {
    log('Slip not composed', error)
    return otherwise
  }
}
