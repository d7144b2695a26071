import { failureText, JITSU_EVENTS, jitsuEvent } from '../analytics'
import { Config } from '../common/config'
import { protectedStore } from '../platform/protectedStore'
import { reportFailure } from '../platform/reportFailure'
import { openSyncSocket } from '../platform/syncSocket'
import { after } from '../platform/timers'
import type { DeviceMessage, ServerMessage } from './engine/sync/protocol'

/**
 * The account that this device syncs for. It is stored, so that it is known at the start without a network, until the
 * log-out.
 */
export interface SyncUser {
  token: string
  profile: { restaurant_id: string; user_id: string; hq_id: string }
}

export type LoginOutcome = 'loggedIn' | 'unreachable' | 'refused'

const loginPatience = 60_000
const logoutPatience = 2000
const userKey = () => `syncUser/${Config.realmProjectKey}` as const

export async function currentSyncUser(): Promise<SyncUser | null> {
  const token = await protectedStore.get(userKey())
  return token ? { token, profile: profileOf(token) } : null
}

/** Logs in at the sync server with the token from the log-in's reply. Reports its own failures. */
export async function realmLogin(token: string): Promise<LoginOutcome> {
  try {
    await protectedStore.remove(userKey())
    const outcome = await askService('logIn', token, loginPatience)
    if (outcome === 'loggedIn') await protectedStore.set(userKey(), token)
    else reportLogin(new Error(`The device-sync log-in was ${outcome}`))
    return outcome
  } catch (error) {
    reportLogin(error)
    return 'refused'
  }
}

/** Ends this device's tokens, where the server can be reached. Data and unsent writes stay on the device. */
export function realmLogout(): Promise<void> {
  return (leaving ??= endTokens().finally(() => (leaving = null)))
}

/**
 * Both the database and the clean-up after a log-out call this; they share one request, and the clean-up waits for it.
 */
let leaving: Promise<void> | null = null

async function endTokens(): Promise<void> {
  try {
    const token = await protectedStore.get(userKey())
    await protectedStore.remove(userKey())
    if (token) await askService('logOut', token, logoutPatience)
  } catch (error) {
    reportFailure('Failed to log out', error)
    jitsuEvent(JITSU_EVENTS.REALM_LOGOUT_ERROR, { error: failureText(error) })
  }
}

function askService(kind: 'logIn' | 'logOut', token: string, patience: number): Promise<LoginOutcome> {
  return new Promise((resolve) => {
    const socket = openSyncSocket(Config.syncUrl, {
      onOpen: () => socket.send(JSON.stringify({ kind, token } satisfies DeviceMessage)),
      onMessage(text) {
        const message = JSON.parse(text) as ServerMessage
        if (message.kind === 'clock') return
        resolve(message.kind === 'done' ? 'loggedIn' : 'refused')
        socket.close()
      },
      onClose: () => resolve('unreachable'),
    })
    after(patience, () => socket.close())
  })
}

/** Only reads the token: the server has already checked its signature. */
function profileOf(token: string): SyncUser['profile'] {
  const claims = token.split('.')[1].replaceAll('-', '+').replaceAll('_', '/')
  const bytes = Uint8Array.from(atob(claims), (character) => character.charCodeAt(0))
  const { restaurant_id, user_id, hq_id } = JSON.parse(new TextDecoder().decode(bytes))
  return { restaurant_id: String(restaurant_id), user_id: String(user_id), hq_id: String(hq_id) }
}

function reportLogin(error: unknown): void {
  reportFailure('Failed to log in', error)
  jitsuEvent(JITSU_EVENTS.REALM_LOGIN_ERROR, { error: failureText(error) })
}
