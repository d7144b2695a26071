import { string } from '../i18n'
import { showAlert } from './alert'
import { device } from './device'

/** One message with one button. iOS drops an alert that comes while a popup is still closing, so it waits there. */
export function showOptionsAlert(message: string): void {
  const show = () => showAlert('', message, [{ text: string('AlertOKBtn') }])
  if (device.platform === 'ios') setTimeout(show, 600)
  else show()
}
