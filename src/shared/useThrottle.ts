import { useEffect, useLayoutEffect, useRef } from 'react'

/**
 * Runs at once, and then not again for `ms`. With `trailing`, presses during that time give one more run at its end,
 * unless the component has gone by then.
 */
export function useThrottle(run: () => void, ms: number, { trailing = false } = {}): () => void {
  const latest = useRef(run)
  const pause = useRef<{ timer: ReturnType<typeof setTimeout>; wasPressed: boolean } | null>(null)
  useLayoutEffect(() => {
    latest.current = run
  })
  useEffect(() => () => clearTimeout(pause.current?.timer), [])

  return function press() {
    if (pause.current) return void (pause.current.wasPressed = true)
    const end = () => {
      const isOwed = trailing && pause.current?.wasPressed
      pause.current = null
      if (isOwed) press()
    }
    pause.current = { timer: setTimeout(end, ms), wasPressed: false }
    latest.current()
  }
}
