import { Config } from '../common/config'
import { fetchService } from './host'
import { every } from './timers'

export type NetworkState = { isConnected: boolean; isInternetReachable: boolean }

const checkedEvery = 10_000
const patience = 5000

/**
 * Tells at once and at every change whether the device has a network and whether the restaurant's server answers
 * over it. The server is asked, because a browser calls any connected cable "online".
 */
export function watchNetwork(listener: (state: NetworkState) => void): () => void {
  let told = ''
  let latest = 0
  const check = async () => {
    const turn = ++latest
    const isInternetReachable = await serverAnswers()
    const state = { isConnected: navigator.onLine || isInternetReachable, isInternetReachable }
    if (turn !== latest || JSON.stringify(state) === told) return
    told = JSON.stringify(state)
    listener(state)
  }
  const stopChecks = every(checkedEvery, check)
  window.addEventListener('online', check)
  window.addEventListener('offline', check)
  void check()
  return () => {
    latest = 0
    stopChecks()
    window.removeEventListener('online', check)
    window.removeEventListener('offline', check)
  }
}

/** Asks anew: what the watch told last may be some seconds old. */
export async function serverAnswers(): Promise<boolean> {
  try {
    const signal = AbortSignal.timeout(patience)
    const reply = await fetchService(Config.baseUrlNest, { method: 'HEAD', cache: 'no-store', signal })
    return !reply.headers.has('x-service-unreachable')
  } catch {
    return false
  }
}
