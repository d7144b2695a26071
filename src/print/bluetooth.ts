import { isBluetoothPrinter } from '../common/printerAddress'
import { string } from '../i18n'
import { isBluetoothOn } from '../platform/printer'
import { showToast } from '../platform/toast'
import type { AppStore } from '../store'

/** Where the restaurant has Bluetooth printers, nothing prints while Bluetooth is off. Staff are told so. */
export async function isBluetoothReady({ getState }: AppStore): Promise<boolean> {
  if (!getState().dashboard.printerIdsListForV2.some(({ ip }) => isBluetoothPrinter(ip))) return true
  // If the host doesn't answer, the print goes ahead and its own failure tells staff.
  const isReady = await isBluetoothOn().catch(() => true)
  if (!isReady) showToast(string('turnOnBluetooth'))
  return isReady
}
