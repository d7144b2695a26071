import { createContext, useContext, useState, type ReactNode } from 'react'
import { now } from '../common/clock'
import { useWhileShown } from '../platform/shownScreen'
import { every } from '../platform/timers'

const Time = createContext(0)

/** One timer for all below it; when it ticks, only those who ask for the time are drawn anew. */
export function MinuteClock({ children }: { children: ReactNode }) {
  return <Time value={useMinute()}>{children}</Time>
}

/** The start of the present minute in milliseconds, from the clock above. */
export const useTime = (): number => useContext(Time)

/** The same with a timer of its own. */
export function useMinute(): number {
  const [minute, setMinute] = useState(thisMinute)
  useWhileShown(() => {
    setMinute(thisMinute())
    return every(5000, () => setMinute(thisMinute()))
  })
  return minute
}

const thisMinute = () => Math.floor(now() / 60_000) * 60_000
