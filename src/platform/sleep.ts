import { every } from './timers'

const tick = 1000
const longestDelay = 5000

/** Tells how long the device has slept, in milliseconds, when it wakes up: no timer runs meanwhile, all come late. */
export function watchSleep(listener: (slept: number) => void): () => void {
  let last = Date.now()
  return every(tick, () => {
    const passed = Date.now() - last
    last += passed
    if (passed > longestDelay) listener(passed)
  })
}
