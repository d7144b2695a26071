import { useEffect, useEffectEvent } from 'react'

/** Runs once, `ms` after they were given. Null calls it off, and so does the end of the component. */
export function useDelay(ms: number | null, run: () => void): void {
  const runLatest = useEffectEvent(run)
  useEffect(() => {
    if (ms === null) return
    const timer = setTimeout(() => runLatest(), ms)
    return () => clearTimeout(timer)
  }, [ms])
}
