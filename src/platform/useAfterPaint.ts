import { startTransition, useEffect, useState } from 'react'

/** A hidden window draws no frames but must keep up, so the value changes after this time anyway. */
const patience = 250

/**
 * Follows a value once the window has painted all else that changed with it; what depends on it is then drawn in
 * slices. React's own deferred values are mostly drawn before that paint, and make one long frame of it all.
 */
export function useAfterPaint<T>(value: T, first: T = value): T {
  const [shown, setShown] = useState(first)
  useEffect(() => {
    if (shown === value) return
    const follow = () => {
      stop()
      startTransition(() => setShown(value))
    }
    const frame = requestAnimationFrame(follow)
    const timer = setTimeout(follow, patience)
    const stop = () => {
      cancelAnimationFrame(frame)
      clearTimeout(timer)
    }
    return stop
  }, [shown, value])
  return shown
}
