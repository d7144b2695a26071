import { Config } from '../common/config'
import { patienceOf, serviceAnswers } from './host'
import { after } from './timers'

export type NetworkState = { isConnected: boolean; isInternetReachable: boolean }

/** Staff wait for some ways to pay until the device knows that the server is back. */
const checkedAfter = { online: 10_000, offline: 2000 }
/** A line that was cut stays silent when it is back: only another try finds it so. A slow server has one longer. */
const patience = [1500, 3000, 1500]

/**
 * Tells at once and at every change whether the device has a network and whether the restaurant's server answers
 * over it. The server is asked, because a browser calls any connected cable "online".
 */
export function watchNetwork(listener: (state: NetworkState) => void): () => void {
  let told = ''
  let latest = 0
  let callOff = () => {}
  const check = async () => {
    callOff()
    const turn = ++latest
    const isInternetReachable = await answersSoon()
    if (turn !== latest) return
    callOff = after(checkedAfter[isInternetReachable ? 'online' : 'offline'], check)
    const state = { isConnected: navigator.onLine || isInternetReachable, isInternetReachable }
    if (JSON.stringify(state) === told) return
    told = JSON.stringify(state)
    listener(state)
  }
  window.addEventListener('online', check)
  window.addEventListener('offline', check)
  void check()
  return () => {
    latest = 0
    callOff()
    window.removeEventListener('online', check)
    window.removeEventListener('offline', check)
  }
}

/**
 * Asks anew for somebody who logs in: what the watch told last may be some seconds old. And the watch waits too short a time
 * to learn that a line is slow, which on other screens the device sync does.
 */
export async function serverAnswers(): Promise<boolean> {
  const atLast = serviceAnswers(Config.baseUrlNest, AbortSignal.timeout(10_000))
  return !!((await Promise.race([atLast, answersSoon()])) || (await atLast))
}

async function answersSoon(): Promise<boolean> {
  for (const limit of patience) {
    const isThere = await serviceAnswers(Config.baseUrlNest, AbortSignal.timeout(patienceOf(limit)))
    if (isThere !== null) return isThere
  }
  return false
}
