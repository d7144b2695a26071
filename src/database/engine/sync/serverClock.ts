import { now, setServerOffset } from '../../../common/clock'
import type { Notes } from '../disk'

type ClockNotes = Pick<Notes, 'clockOffset' | 'heardAt'>

/** The way here takes some time, and a clock that jumps to and fro helps nobody. */
const slack = 500
const jump = 2000

/** Holds `now()` to the service's clock, whatever happens to the device's own. */
export class ServerClock {
  private heardAt: number
  /** By the stopwatch, which nobody can set but which may rest while the device sleeps. */
  private heardAtTick = performance.now()

  constructor(kept: ClockNotes | null) {
    this.heardAt = kept?.heardAt ?? 0
    if (kept) setServerOffset(kept.clockOffset)
    this.keepUp()
  }

  get notes(): ClockNotes {
    return { clockOffset: now() - Date.now(), heardAt: this.heardAt }
  }

  /** The device has slept, or its clock was set forward: only the service can tell which. */
  get isInDoubt(): boolean {
    return now() > this.earliest + jump
  }

  hear(time: number): void {
    this.heardAt = time
    this.heardAtTick = performance.now()
    if (Math.abs(time - now()) > slack) setServerOffset(time - Date.now())
  }

  /** Somebody may set the clock back, or its battery is empty. Orders written then would be too old for any device. */
  keepUp(): void {
    if (now() < this.earliest - jump) setServerOffset(Math.round(this.earliest) - Date.now())
  }

  private get earliest(): number {
    return this.heardAt + performance.now() - this.heardAtTick
  }
}
