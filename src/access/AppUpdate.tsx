import { useEffect, useState } from 'react'
import { isNewerVersion } from '../common/versions'
import { device } from '../platform/device'
import { reportFailure } from '../platform/reportFailure'
import { versionCheck, type UpdatePopup } from '../platform/versionCheck'
import { readCountryLng } from '../store'
import { fetchVersion, ForceAppUpdatePopup } from './ForceAppUpdatePopup'

const upToDate: UpdatePopup = { versionCode: '', remindMeLater: false, visible: false, forceUpdate: false }

/** Asks once for a newer version, and shows the popup when there is one. */
export function AppUpdate() {
  const [appUpdateData, setAppUpdateData] = useState(upToDate)
  useEffect(() => {
    getAppForceVersion(setAppUpdateData).catch((error: unknown) => reportFailure('getAppForceVersion', error))
  }, [])
  return (
    <ForceAppUpdatePopup internalApiCall={false} appUpdateData={appUpdateData} setAppUpdateData={setAppUpdateData} />
  )
}

/** What the server names has to be installed; what only the store has can be put off. */
async function getAppForceVersion(set: Parameters<typeof versionCheck>[1]): Promise<void> {
  const versionCode = await fetchVersion()
  if (versionCode === null) return
  if (isNewerVersion(versionCode, device.appVersion)) set(() => ({ ...upToDate, versionCode, visible: true }))
  else await versionCheck((await readCountryLng()).country, set)
}
