import { AppConstants } from '../common/appConstants'
import { isNewerVersion } from '../common/versions'
import { apisRequestGet } from '../net'
import { clearPageCache, type PageFrame } from '../platform/pageFrame'
import { reportFailure } from '../platform/reportFailure'
import { storage } from '../platform/storage'

/** When the back office has had a release since the device last looked, its cached files go and the page reloads. */
export async function getPartnerFEVersion(frame: PageFrame): Promise<void> {
  try {
    const reply = await apisRequestGet<{ data: { version_no?: unknown } }>(AppConstants.partnerFEVersion, false)
    const version = reply.data?.data?.version_no
    if (typeof version !== 'string') return
    const known = await storage.get('partnerFEVersion')
    if (known !== null && !isNewerVersion(version, known)) return
    await storage.set('partnerFEVersion', version)
    if (known === null) return
    await clearPageCache()
    frame.reload()
  } catch (error) {
    reportFailure('Error in getPartnerFEVersion: ', error)
  }
}
