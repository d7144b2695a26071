import { createContext, useContext, useState, type ReactNode } from 'react'
import { now } from '../common/clock'
import { useWhileShown } from '../platform/shownScreen'
import { every } from '../platform/timers'

const Time = createContext(0)

/** One timer for all below it; when it ticks, only those who ask for the time are drawn anew. */
export function MinuteClock({ children }: { children: ReactNode }) {
  const [time, setTime] = useState(now)
  useWhileShown(() => {
    setTime(now())
    return every(60_000, () => setTime(now()))
  })
  return <Time value={time}>{children}</Time>
}

/** In milliseconds, as of the last tick. */
export const useTime = (): number => useContext(Time)
