import { JITSU_EVENTS, jitsuFailure } from '../analytics'
import { log } from '../common/log'
import { device } from './device'
import { keychain } from './keychain'
import { reportFailure } from './reportFailure'

/** The user name of the keychain pair whose password identifies this device to the restaurant. */
const deviceIdentifierUser = 'gnxkupwdopektzspcw'

export async function fetchDeviceIdentifierFromKeychain(): Promise<string | undefined> {
  const pair = await keychain.get()
  return pair?.username === deviceIdentifierUser && pair.password ? pair.password : undefined
}

/** Taken once from the device and kept for good: it outlives log-outs, and with it the device keeps its code. */
export async function getOrCreateDeviceIdentifier(): Promise<string | null> {
  try {
    const known = await fetchDeviceIdentifierFromKeychain()
    if (known) return known
    await keychain.set(deviceIdentifierUser, device.uniqueId)
    log(`[UDID] first time uniqueId ${device.uniqueId}`)
    return device.uniqueId
  } catch (error) {
    reportFailure('The device has no identifier', error)
    jitsuFailure(JITSU_EVENTS.GET_DEVICE_UUID, error)
    return null
  }
}
