import type { PointerEvent as ReactPointerEvent } from 'react'
import { slack } from './press'

export interface Swipe {
  /** Pixels from where the finger came down; to the right and downwards are positive. */
  dx: number
  dy: number
  /** Sideways, in pixels a millisecond. */
  speed: number
}

interface SwipeListener {
  onMove?(dx: number): void
  /** Gets null if the browser has taken the finger's movement for scrolling. */
  onEnd(swipe: Swipe | null): void
}

/**
 * The properties of a view that follows a finger sideways, once it has gone too far to mean a tap. Upwards and
 * downwards the list around it scrolls as ever.
 */
export function swipeable({ onMove, onEnd }: SwipeListener): object {
  const onPointerDown = (down: ReactPointerEvent) => {
    const over = new AbortController()
    const on = (type: 'pointermove' | 'pointerup' | 'pointercancel', listener: (swipe: Swipe) => void) =>
      window.addEventListener(
        type,
        ({ pointerId, clientX, clientY, timeStamp }) => {
          const dx = clientX - down.clientX
          const speed = Math.abs(dx) / (timeStamp - down.timeStamp)
          if (pointerId === down.pointerId) listener({ dx, dy: clientY - down.clientY, speed })
        },
        { signal: over.signal },
      )

    let isSwipe = false
    const end = (swipe: Swipe | null) => {
      over.abort()
      if (isSwipe) onEnd(swipe)
    }
    on('pointermove', ({ dx, dy }) => {
      isSwipe ||= Math.abs(dx) > Math.max(slack, Math.abs(dy))
      if (isSwipe) onMove?.(dx)
    })
    on('pointerup', end)
    on('pointercancel', () => end(null))
  }
  return { onPointerDown, dataSet: { swipe: '' } }
}
