import { device } from './device'
import { callHost } from './host'

/** Where this device gets the app from: its host. */
export const appStore = {
  async lookUpVersions(): Promise<{ installed: string; latest: string }> {
    return { installed: device.appVersion, latest: await callHost('servedVersion', null) }
  },
  /** Would install new screens without a new app. There are never any here: a reload gets what the host serves. */
  async installRelease(): Promise<boolean> {
    return false
  },
}
