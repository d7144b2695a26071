import { startTransition, useEffect, useState } from 'react'
import { afterPaint } from './afterPaint'

/**
 * Follows a value once the window has painted all else that changed with it; what depends on it is then drawn in
 * slices. React's own deferred values are mostly drawn before that paint, and make one long frame of it all.
 */
export function useAfterPaint<T>(value: T, first: T = value): T {
  const [shown, setShown] = useState(first)
  useEffect(() => {
    if (shown === value) return
    let isWanted = true
    void afterPaint().then(() => isWanted && startTransition(() => setShown(value)))
    return () => void (isWanted = false)
  }, [shown, value])
  return shown
}
