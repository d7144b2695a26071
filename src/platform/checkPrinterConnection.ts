import { log } from '../common/log'
import { determineConnectionType } from '../common/printerAddress'
import { callHost } from './host'

/** Bluetooth printers count as reachable unasked; a network printer's host is pinged. */
export async function checkPrinterConnection(address: string): Promise<true | undefined> {
  if (determineConnectionType(address) === 'bluetooth') return true
  try {
    const answers = await callHost('ping', { host: address.split(':')[0], timeout: 1000 })
    return answers || undefined
  } catch (cause) {
    log(`Ping of ${address}`, cause)
    return undefined
  }
}
