import { failureText, JITSU_EVENTS, jitsuEvent } from '../analytics'
import { AppConstants } from '../common/appConstants'
import { now } from '../common/clock'
import { log } from '../common/log'
import { fetchService } from '../platform/host'
import { clearPageCache } from '../platform/pageFrame'
import { copyRecordFile, deleteRecordFile } from '../platform/recordFiles'
import { reportFailure } from '../platform/reportFailure'
import { storage } from '../platform/storage'
import { showToast } from '../platform/toast'
import { restartApp } from '../platform/window'
import { storedSession } from '../store'
import type { Realm } from './engine/realm'
import type { SyncEvents } from './engine/sync/link'
import type { Change } from './engine/sync/protocol'
import { isEqual } from './schema/changes'
import { currentSyncUser, realmLogout } from './syncUser'
import { noteLoss, warn } from './troubles'

const uploadLimit = 5 * 60_000

/** The database that is being reset. */
let keptRealm: Realm | null = null
let hasReset = false

/** What the app does when device sync fails or asks the device to begin anew. */
export const recoveryOf = (realm: Realm): Omit<SyncEvents, 'onProgress'> => ({
  onError: (error) => handleSyncError(realm, error),
  onLoggedOut: () => void warnOfLogout(),
  onDiskFailure: (error) => warn('deviceFull', error),
  onBeforeReset() {
    keptRealm = realm
    log(`Beginning client reset for ${realm.path}`)
  },
  onAfterReset(setBack) {
    keptRealm = null
    log(`Finished client reset for ${realm.path}`)
    void noteLoss(setBack.filter(isOfOffice).length)
  },
  onResetFailed() {
    log('Client Reset Fallback')
    void handleReset(realm.path)
  },
})

/** Of what devices don't give back, only their heartbeat is their own. */
const isOfOffice = ({ patch }: Change) => !isEqual(Object.keys(patch ?? {}), ['last_active_time'])

/** Staff who have just logged out themselves need no warning. */
async function warnOfLogout(): Promise<void> {
  if (!(await currentSyncUser())) return
  warn('deviceLoggedOut', new Error('The server does not accept the log-in of this device'))
}

export function handleSyncError(session: Realm, error: Error): void {
  if (keptRealm) void handleReset(keptRealm.path)
  reportFailure(`Device sync of ${session.path} failed`, error)
  jitsuEvent(JITSU_EVENTS.REALM_SYNC_ERROR, { name: error.name, message: error.message })
}

/** Saves what the server could not take over by sending it the whole file, and begins with an empty device. */
export async function handleReset(path: string): Promise<void> {
  if (hasReset) return
  hasReset = true
  keptRealm?.close()
  if (await sendRealmToBackend(path)) await realmDeleteFile({ path })
  await removeAsyncAndRestart()
}

export async function sendRealmToBackend(path: string): Promise<boolean> {
  try {
    const session = JSON.parse((await storedSession.read()) ?? 'null')
    const form = new FormData()
    form.append('file', await copyRecordFile(path), `realmBackupFile_${now()}.realm`)
    const response = await fetchService(AppConstants.upload_realm_s3, {
      method: 'POST',
      headers: { Authorization: `Bearer ${session?.loggedInToken ?? null}` },
      body: form,
      signal: AbortSignal.timeout(uploadLimit),
    })
    return response.ok && !reportsFailure(await response.text())
  } catch (error) {
    showToast((error as Error).message)
    reportFailure('The database could not be sent', error)
    jitsuEvent(JITSU_EVENTS.API_ERROR, { error: failureText(error) })
    return false
  }
}

/** Services may answer "200 OK" and say in the body that it went wrong. */
function reportsFailure(body: string): boolean {
  try {
    const { status, statusCode } = JSON.parse(body)
    return status === 0 || statusCode >= 400
  } catch {
    return false
  }
}

export async function realmDeleteFile({ path }: { path: string }): Promise<void> {
  try {
    await deleteRecordFile(path)
    log('sucessfully delete file')
  } catch (error) {
    reportFailure('Failed to delete file', error)
    jitsuEvent(JITSU_EVENTS.REALM_DELETE_FILE_ERROR, { error: failureText(error) })
  }
}

/** Everything that was written here stays, and is sent once the same user is back. */
export async function logOutDevice(): Promise<void> {
  await Promise.allSettled([realmLogout(), clearPageCache(true), storage.remove('pineLabPaymentInfo')])
  await removeAsyncAndRestart()
}

/** Ends the session on this device; without one the app starts at the log-in screen. */
export async function removeAsyncAndRestart(): Promise<void> {
  const keys = ['avgServeTime', 'lastSavedOrderSeq'] as const
  await Promise.allSettled([storedSession.remove(), ...keys.map((key) => storage.remove(key))])
  restartApp()
}
