import { string } from '../i18n'
import { showAlert } from '../platform/alert'
import { wait } from '../platform/timers'
import { showToast } from '../platform/toast'
import type { AppStore } from '../store'
import { isBehind } from './restaurantRealm'

const patience = 10_000
const lookEvery = 50
const unnoticed = 1000

/**
 * Waits until the server has what was written here. What a guest is asked for by card or code it works out by itself, and
 * without a payment that this till has just taken it would ask for too much. Staff read what they wait for, and can take
 * another way to pay. If the line doesn't let that through, they are told, and nobody may be asked.
 */
export async function untilServerKnows(store: AppStore, isWanted = () => true): Promise<boolean> {
  let isGivenUp = false
  let close: (() => void) | undefined
  const giveUp = { text: string('cancel'), onPress: () => void (isGivenUp = true) }
  const isStillWanted = () => isWanted() && !isGivenUp
  for (let waited = 0; waited < patience && isBehind(store) && isStillWanted(); waited += lookEvery) {
    if (waited === unnoticed) close = showAlert(string('waitingForServer'), string('waitingForServerHint'), [giveUp])
    await wait(lookEvery)
  }
  close?.()
  if (isBehind(store) && isStillWanted()) showToast(string('checkInternetMsg'))
  return !isBehind(store) && isStillWanted()
}
