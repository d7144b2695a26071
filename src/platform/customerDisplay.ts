import { AppConstants } from '../common/appConstants'
import { device } from './device'

/** What the shell of a till with a second display offers. */
interface DisplayModule {
  sendLCDCommand(command: number): void
  sendLCDDoubleString(top: string, bottom: string): void
  sendLCDQRBitmap(content: string): void
}

const display =
  device.brand === AppConstants.IMIN ? (globalThis as { CustomerDisplay?: DisplayModule }).CustomerDisplay : undefined

/** The small display that faces the guest; on a device without one these do nothing. */
export const customerDisplay = {
  clear: (): void => display?.sendLCDCommand(AppConstants.CLEAR_SCREEN),
  showLines: (top: string, bottom: string): void => display?.sendLCDDoubleString(top, bottom),
  showQr: (content: string): void => display?.sendLCDQRBitmap(content),
}
