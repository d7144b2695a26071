/**
 * The one clock of the simulated year. Days are skipped; in between, timers and the time of day run so much faster
 * than outside.
 */
export const speed = 20

const Real = Date
let start = Real.now()
let since = performance.now()

export const now = (): number => Math.floor(start + (performance.now() - since) * speed)

export function setTime(time: number): void {
  start = time
  since = performance.now()
}

/** By how many milliseconds the server's clock is behind. */
let lost = 0

/** A power cut sets the server's computer back by years, until somebody sets its clock or the network does. */
export const setServerBack = (milliseconds: number): void => void (lost = milliseconds)

/** A `Date` that tells another time. */
export const dateOf = (tell: () => number): DateConstructor =>
  class extends Real {
    constructor(...parts: []) {
      super(...(parts.length ? parts : ([tell()] as unknown as [])))
    }
    static override now = tell
  } as DateConstructor

/** For the server, which runs beside the tests; each device has a `Date` of its own. */
export function takeOverDate(): () => void {
  globalThis.Date = dateOf(() => now() - lost)
  return () => void (globalThis.Date = Real)
}
