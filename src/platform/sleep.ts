import { every } from './timers'

const tick = 1000
const longestDelay = 5000

/**
 * Calls `listener` when the device wakes up, with the time that it has slept in milliseconds. While a device sleeps no
 * timer runs; all of them come late.
 */
export function watchSleep(listener: (slept: number) => void): () => void {
  let last = Date.now()
  return every(tick, () => {
    const passed = Date.now() - last
    last += passed
    if (passed > longestDelay) listener(passed)
  })
}
