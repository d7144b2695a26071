import {
  useLayoutEffect,
  useRef,
  type KeyboardEvent,
  type MouseEvent,
  type PointerEvent as ReactPointerEvent,
} from 'react'
import { afterPaint } from './afterPaint'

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

/** Nobody can mean what has come up under their finger before they have seen it. */
const tooSoon = 300
/** So long after a tap something may come up because of it. */
const longestAnswer = 600

/** The page around the last tap. */
let watch = { look() {}, stop() {} }

/**
 * Staff often tap one spot several times. Each tap counts for what they tapped first. If something else has come to lie
 * there meanwhile, they can't have meant it, so a shield covers it for a moment.
 */
function guardSpot(tapped: Meaning, x: number, y: number): void {
  let shown = tapped
  let lowering = 0
  const shield = document.createElement('div')
  shield.className = shieldClass
  Object.assign(shield.style, { left: `${x}px`, top: `${y}px` })
  const raise = () => {
    clearTimeout(lowering)
    lowering = window.setTimeout(() => shield.remove(), tooSoon)
    // An alert lies over the whole page.
    if (!shield.isConnected) (document.querySelector('dialog[open]') ?? document.body).append(shield)
  }
  // Further taps keep the shield up.
  shield.onpointerdown = raise
  // The field that has just got the focus keeps it.
  shield.onmousedown = (event) => event.preventDefault()

  watch.stop()
  watch = watchPage(() => {
    const element = document.elementsFromPoint(x, y).find((each) => each !== shield)
    const now = meaningOf(element?.closest(pressable))
    if (isSame(now, shown)) return
    shown = now
    if (isSame(now, tapped)) shield.remove()
    else raise()
  })
}

/** Calls after each frame that differs from the last, for as long as a tap may be the reason. */
function watchPage(onFrame: () => void): typeof watch {
  let hasChanged = false
  const look = () => {
    if (!hasChanged) return
    hasChanged = false
    onFrame()
  }
  const observer = new MutationObserver(() => {
    if (hasChanged) return
    hasChanged = true
    // The answer to the tap is drawn first.
    void afterPaint().then(look)
  })
  observer.observe(document.body, { subtree: true, childList: true, characterData: true, attributes: true })
  const stop = () => {
    clearTimeout(end)
    observer.disconnect()
    hasChanged = false
  }
  const end = setTimeout(stop, longestAnswer)
  return { look, stop }
}

/** A finger may be faster than the look that would have put the shield under it. */
function isShielded({ clientX, clientY }: ReactPointerEvent): boolean {
  watch.look()
  return document.elementFromPoint(clientX, clientY)?.className === shieldClass
}

interface Meaning {
  control?: Element | null
  name?: string
}

/** An element may get another meaning in place: that of the next step, or of another order. */
function meaningOf(control: Element | null | undefined): Meaning {
  if (!control) return {}
  const texts = [...control.children].map((part) => (part.ariaHidden === 'true' ? '' : part.textContent))
  // Figures are counts and prices, which a tap changes; a mark that it sets or takes away has no text.
  const name = (control.ariaLabel ?? texts.join('')).replace(/[\d.,\s]+/g, '')
  return { control, name: `${name} ${control.parentElement?.closest('[aria-label]')?.ariaLabel}` }
}

const isSame = (one: Meaning, other: Meaning) => one.control === other.control && one.name === other.name

const pressable = '[data-press], input, textarea'
const shieldClass = 'second-tap'

// Buttons of the browser's own, as in an alert, know only clicks.
globalThis.addEventListener?.(
  'click',
  ({ detail, target, clientX, clientY }) => {
    const control = (target as Element).closest(pressable)
    if (detail > 0 && !control?.matches('[data-press]')) guardSpot(meaningOf(control), clientX, clientY)
  },
  true,
)

let lastGlide = { list: null as EventTarget | null, at: -Infinity }
let isGliding = false

// A list that rolls on after a flick: the finger that stops it presses nothing.
globalThis.addEventListener?.('touchmove', () => (isGliding = true), { capture: true, passive: true })
globalThis.addEventListener?.('scrollend', () => (isGliding = false), true)
globalThis.addEventListener?.(
  'scroll',
  ({ target }) => {
    if (!isGliding) return
    lastGlide = { list: target, at: performance.now() }
    watch.stop()
  },
  true,
)

const stopsGlide = (control: HTMLElement) =>
  performance.now() - lastGlide.at < 60 && lastGlide.list instanceof Node && lastGlide.list.contains(control)

/** A control or a field inside this one answers by itself. */
function isOwn({ target, currentTarget }: MouseEvent<HTMLElement>): boolean {
  return (target as Element).closest(pressable) === currentTarget
}

function follow(down: ReactPointerEvent<HTMLElement>, options: Press, act: () => void): void {
  const { onPressIn, onPressOut, instant, repeats } = options
  const { currentTarget: control, target, pointerId, pointerType, clientX: x, clientY: y } = down
  if (stopsGlide(control) || isShielded(down)) return
  dropStrayCaret()
  const over = new AbortController()
  const { signal } = over
  const meant = meaningOf(control)
  const press = () => {
    if (!control.isConnected || control.closest('[inert]') || !isSame(meaningOf(control), meant)) return
    // This finger may have slid a little, and has flicked no list.
    isGliding = false
    guardSpot(meant, x, y)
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
