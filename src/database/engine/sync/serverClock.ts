import { now, setServerOffset } from '../../../common/clock'
import type { Notes } from '../disk'

type ClockNotes = Pick<Notes, 'clockOffset' | 'heardAt'>

/**
 * Smaller differences are ignored: the message took some time to get here, and a clock that jumps back and forth would
 * mix up the order of events.
 */
const slack = 500
const jump = 2000

/** Keeps `now()` at the server's time, whatever happens to the device's own clock. */
export class ServerClock {
  private heardAt: number
  /** The browser's stopwatch: nobody can set it, but it may stand still while the device sleeps. */
  private heardAtTick = performance.now()

  constructor(kept: ClockNotes | null) {
    this.heardAt = kept?.heardAt ?? 0
    if (kept) setServerOffset(kept.clockOffset)
    this.keepUp()
  }

  get notes(): ClockNotes {
    return { clockOffset: now() - Date.now(), heardAt: this.heardAt }
  }

  /**
   * True if the clock has run ahead of the stopwatch: the device has slept, or somebody has set its clock forward. Only
   * the server can tell which.
   */
  get isInDoubt(): boolean {
    return now() > this.earliest + jump
  }

  hear(time: number): void {
    this.heardAt = time
    this.heardAtTick = performance.now()
    if (Math.abs(time - now()) > slack) setServerOffset(time - Date.now())
  }

  /**
   * Somebody may set the device's clock back, or its battery was empty. `now()` still never falls behind the time that
   * the server told last: orders dated earlier would be too old for any device to show.
   */
  keepUp(): void {
    if (now() < this.earliest - jump) setServerOffset(Math.round(this.earliest) - Date.now())
  }

  private get earliest(): number {
    return this.heardAt + performance.now() - this.heardAtTick
  }
}
