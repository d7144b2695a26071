import {
  useLayoutEffect,
  useRef,
  type KeyboardEvent,
  type MouseEvent,
  type PointerEvent as ReactPointerEvent,
} from 'react'
import { meaningOf, pressable } from './shield'

export interface Press {
  onPress?(): void
  /** A finger has come down, and may yet go away or scroll. */
  onPressIn?(): void
  /** It has lifted, slid away or begun to scroll. A tap's `onPress` follows in the same turn. */
  onPressOut?(): void
  disabled?: boolean
  /** Acts when touched, as a key does; otherwise on release, because the finger may have come to scroll. */
  instant?: boolean
  /** A key that goes on acting while it is held. */
  repeats?: boolean
}

/** So many pixels may a thumb slide and still mean a tap. */
export const slack = 24
const repeatAfter = 400
const repeatEvery = 80

/**
 * The event handlers of something that can be pressed. Every finger is followed by itself, which a browser's click
 * doesn't do: it drops taps that overlap or slide. The press shows without anything being drawn anew.
 */
export function usePress(press: Press) {
  // A finger may lift after the control has been drawn anew.
  const latest = useRef(press)
  useLayoutEffect(() => {
    latest.current = press
  })
  const act = () => void (latest.current.disabled || latest.current.onPress?.())
  return {
    onPointerDown(event: ReactPointerEvent<HTMLElement>) {
      if (event.button === 0 && isOwn(event) && !press.disabled) follow(event, press, act)
    },
    // A mouse leaves the focus where it is, as a finger does: a scanner ends each code with Enter.
    onMouseDown(event: MouseEvent<HTMLElement>) {
      if (isOwn(event)) event.preventDefault()
    },
    // A click that no pointer made comes from the keyboard or a screen reader.
    onClick(event: MouseEvent<HTMLElement>) {
      if (event.detail === 0 && isOwn(event)) act()
    },
    onKeyDown(event: KeyboardEvent<HTMLElement>) {
      const { key, repeat, target, currentTarget } = event
      if (target !== currentTarget || (key !== 'Enter' && key !== ' ')) return
      // A browser's own button would be pressed again and again while Enter is held.
      if (currentTarget.tagName === 'BUTTON' && !(repeat && key === 'Enter')) return
      event.preventDefault()
      if (!repeat) act()
    },
  }
}

/** A control or a field inside this one answers by itself. */
function isOwn({ target, currentTarget }: MouseEvent<HTMLElement>): boolean {
  return (target as Element).closest(pressable) === currentTarget
}

function follow(down: ReactPointerEvent<HTMLElement>, options: Press, act: () => void): void {
  const { onPressIn, onPressOut, instant, repeats } = options
  const { currentTarget: control, target, pointerId, pointerType, clientX: x, clientY: y } = down
  if (down.isDefaultPrevented()) return
  dropStrayCaret()
  const over = new AbortController()
  const { signal } = over
  const meant = meaningOf(control)
  const press = () => {
    if (!control.isConnected || control.closest('[inert]') || meaningOf(control) !== meant) return
    act()
  }
  const isNear = ({ clientX, clientY }: PointerEvent | Touch) => Math.hypot(clientX - x, clientY - y) <= slack
  const on = (type: 'pointermove' | 'pointerup' | 'pointercancel', listener: (event: PointerEvent) => void) =>
    window.addEventListener(type, (event) => event.pointerId === pointerId && listener(event), { signal })

  control.dataset.pressed = ''
  signal.addEventListener('abort', () => {
    delete control.dataset.pressed
    onPressOut?.()
  })
  on('pointermove', (event) => instant || isNear(event) || over.abort())
  on('pointerup', () => {
    over.abort()
    if (!instant) press()
  })

  let isScrolling = false
  on('pointercancel', () => {
    over.abort()
    isScrolling = true
  })
  if (pointerType === 'touch') followTouch(target as HTMLElement, isNear, () => isScrolling && !instant && press())

  onPressIn?.()
  if (instant) press()
  if (repeats) {
    const again = () => {
      press()
      timer = setTimeout(again, repeatEvery)
    }
    let timer = setTimeout(again, repeatAfter)
    signal.addEventListener('abort', () => clearTimeout(timer))
  }
}

/** A field that has gone leaves its caret behind, whose place the browser then searches for after every layout. */
function dropStrayCaret(): void {
  const selection = getSelection()
  if (selection?.rangeCount && !document.activeElement?.matches('input, textarea')) selection.removeAllRanges()
}

/** Once the browser takes a finger for scrolling, only its touch events tell whether it has really gone anywhere. */
function followTouch(target: HTMLElement, isNear: (touch: Touch) => boolean, onStayed: () => void): void {
  const over = new AbortController()
  const { signal } = over
  let hasLeft = false
  const look = ({ changedTouches }: TouchEvent) => {
    hasLeft ||= [...changedTouches].some((touch) => touch.target === target && !isNear(touch))
  }
  target.addEventListener('touchmove', look, { signal, passive: true })
  target.addEventListener('touchcancel', () => over.abort(), { signal })
  target.addEventListener(
    'touchend',
    (event) => {
      over.abort()
      // No click follows, which would land on whatever the press has brought up.
      if (event.cancelable) event.preventDefault()
      look(event)
      if (!hasLeft) onStayed()
    },
    { signal },
  )
}
