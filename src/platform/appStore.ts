import { device } from './device'
import { callHost } from './host'

/** Where this device gets the app from: its host. */
export const appStore = {
  async lookUpVersions(): Promise<{ installed: string; latest: string }> {
    return { installed: device.appVersion, latest: await callHost('servedVersion', null) }
  },
  /** Installs newer screens over the air, if there are any. There never are: a reload brings what the host serves. */
  async installRelease(): Promise<boolean> {
    return false
  },
}
