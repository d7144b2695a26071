import { useState } from 'react'
import { now } from '../common/clock'
import { useWhileShown } from '../platform/shownScreen'
import { every } from '../platform/timers'

/** The current time in milliseconds, anew every second while the screen is shown. */
export function useClock(): number {
  const [time, setTime] = useState(now)
  useWhileShown(() => {
    setTime(now())
    return every(1000, () => setTime(now()))
  })
  return time
}
