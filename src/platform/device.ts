import { version } from '../../package.json'
import { appleDeviceOf } from '../common/appleDevice'

type UserAgentHints = { getHighEntropyValues(names: string[]): Promise<{ model: string; platformVersion: string }> }

const {
  userAgent = '',
  maxTouchPoints = 0,
  userAgentData,
} = (globalThis.navigator ?? {}) as Partial<Navigator> & {
  userAgentData?: UserAgentHints
}
const apple = appleDeviceOf(userAgent, maxTouchPoints)
/** Chromium leaves the model out of its user agent and tells it only when asked. */
const hints = await userAgentData?.getHighEntropyValues(['model', 'platformVersion']).catch(() => null)
const model = apple ?? (hints?.model || 'Browser')

/** What this device is. A counter's computer counts as an Android tablet. */
export const device = {
  platform: apple ? ('ios' as const) : ('android' as const),
  appVersion: version,
  brand: apple ? 'Apple' : /^imin/i.test(model) ? 'iMin' : 'Android',
  model,
  osVersion: hints?.platformVersion ?? /OS ([\d_]+)/.exec(userAgent)?.[1].replaceAll('_', '.') ?? '',
  /** Stays for as long as the browser keeps the app's data. */
  get uniqueId(): string {
    const known = localStorage.getItem('uniqueId') ?? crypto.randomUUID()
    localStorage.setItem('uniqueId', known)
    return known
  },
}
