import { log } from '../common/log'
import { isNewerVersion } from '../common/versions'
import { appStore } from './appStore'

/** State of the popup that offers an update. */
export interface UpdatePopup {
  visible: boolean
  remindMeLater: boolean
  versionCode: string
}

/** Offers the latest published version when it is newer; staff may put it off. A host has one build for all countries. */
export async function versionCheck<Popup extends UpdatePopup>(
  _country: string,
  setPopup: (change: (popup: Popup) => Popup) => void,
): Promise<void> {
  try {
    const { installed, latest } = await appStore.lookUpVersions()
    if (!isNewerVersion(latest, installed)) return
    setPopup((popup) => ({ ...popup, versionCode: latest, remindMeLater: true, visible: true }))
  } catch (cause) {
    log('versionCheck', cause)
  }
}
