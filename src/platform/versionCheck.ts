import { isNewerVersion } from '../common/versions'
import { appStore } from './appStore'
import { reportFailure } from './reportFailure'

/** State of the popup that asks for an update. */
export interface UpdatePopup {
  visible: boolean
  /** Whether staff may put the update off. */
  remindMeLater: boolean
  versionCode: string
  forceUpdate: boolean
}

/** Offers the latest version when it is newer; staff may put it off. A host has one build for all countries. */
export async function versionCheck(
  _country: string,
  setPopup: (change: (popup: UpdatePopup) => UpdatePopup) => void,
): Promise<void> {
  try {
    const { installed, latest } = await appStore.lookUpVersions()
    if (!isNewerVersion(latest, installed)) return
    setPopup((popup) => ({ ...popup, versionCode: latest, remindMeLater: true, visible: true }))
  } catch (cause) {
    reportFailure('versionCheck', cause)
  }
}
