import { string } from '../i18n'
import { wait } from '../platform/timers'
import { showToast } from '../platform/toast'
import type { AppStore } from '../store'
import { openFor } from './restaurantRealm'

const patience = 10_000
const lookEvery = 50

/**
 * Waits until the server has what was written here. What a guest is asked for by card or code it works out by itself, and
 * without a payment that this till has just taken it would ask for too much. If the line doesn't let that through, staff
 * are told, and nobody may be asked.
 */
export async function untilServerKnows(store: AppStore): Promise<boolean> {
  const isBehind = () => openFor.get(store)?.realm.isSent === false
  for (let waited = 0; waited < patience && isBehind(); waited += lookEvery) await wait(lookEvery)
  if (isBehind()) showToast(string('checkInternetMsg'))
  return !isBehind()
}
