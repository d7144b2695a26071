import { useEffect, useEffectEvent } from 'react'
import { after } from '../platform/timers'

/** Runs once, `ms` after they were given. Null calls it off, and so does the end of the component. */
export function useDelay(ms: number | null, run: () => void): void {
  const runLatest = useEffectEvent(run)
  useEffect(() => (ms === null ? undefined : after(ms, () => runLatest())), [ms])
}
