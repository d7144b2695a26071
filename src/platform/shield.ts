import { afterPaint } from './afterPaint'

// Whatever comes up under a finger, whoever caused it, counts no taps for 0.3 s, and all taps after that.

/** Nobody can mean what they have had in sight for less. */
const glance = 300
/** A busy device hears of a tap so late. */
const longestDelay = 2000
/** What comes up so near to a tap has come up under its finger. */
const reach = 40
/** So long after its last movement a list may still be rolling. */
const stillRolling = 60

/** All that could be pressed from one change of the page to the next. */
interface View {
  from: number
  until: number
  controls: { control: Element; meaning: string; area: DOMRect }[]
  /** The last tap before the page changed. */
  tap?: Tap
}

interface Tap {
  x: number
  y: number
  /** Until then the page answers to it, and its finger is still there. */
  until: number
}

/** The page as it was, and as it is. */
let views: View[] = []
let lastTap: Tap = { x: 0, y: 0, until: -Infinity }
/** The list that a finger has scrolled: what came by, the finger's owner has followed. */
let rolled = { list: null as Node | null, at: -Infinity }

function hasSeen(control: Element, { clientX: x, clientY: y, timeStamp: now }: PointerEvent): boolean {
  const isUnderFinger = ({ left, right, top, bottom }: DOMRect) => x >= left && x <= right && y >= top && y <= bottom
  // A part of the control may stand out from it.
  const isOnEdge = !isUnderFinger(control.getBoundingClientRect())
  const isRolled = rolled.list?.contains(control)
  const meaning = meaningOf(control)
  if (isRolled && now - rolled.at < stillRolling) return false

  return views.every(({ from, until, controls, tap = lastTap }) => {
    const wasElsewhere = Math.min(until, now) < tap.until && Math.hypot(x - tap.x, y - tap.y) > reach
    if (until < now - glance || wasElsewhere || (isRolled && from < rolled.at)) return true
    const here = controls.filter(({ area }) => isUnderFinger(area))
    const before = (isOnEdge ? controls : here).find((each) => each.control === control)
    return before?.meaning === meaning && here.every((each) => each.control.getClientRects().length > 0)
  })
}

export const pressable = '[data-press], input, textarea, button'

/**
 * What a control does, as staff read it. Its figures are counts and prices, which a tap changes; a mark that a tap sets
 * or takes away has no text.
 */
export function meaningOf(control: Element): string {
  const texts = [...control.children].map((part) => (part.ariaHidden === 'true' ? '' : part.textContent))
  const name = (control.ariaLabel ?? texts.join('')).replace(/[\d.,\s]+/g, '')
  return `${name} ${control.parentElement?.closest('[aria-label]')?.ariaLabel}`
}

let isLooking = false

/** Looks at the page after it has been drawn with its changes. */
async function look(): Promise<void> {
  if (isLooking) return
  isLooking = true
  changes.disconnect()
  await afterPaint()
  isLooking = false
  changes.observe(document.body, {
    subtree: true,
    childList: true,
    characterData: true,
    attributeFilter: ['class', 'style', 'inert', 'aria-label'],
  })

  const now = performance.now()
  const last = views.at(-1)
  if (last) Object.assign(last, { until: now, tap: lastTap })
  const controls = [...document.querySelectorAll(`:is(${pressable}):not([inert] *)`)].map((control) => ({
    control,
    meaning: meaningOf(control),
    area: control.getBoundingClientRect(),
  }))
  views = [
    ...views.filter(({ until }) => until > now - glance - longestDelay),
    { from: now, until: Infinity, controls },
  ]
}

function rememberTap({ clientX: x, clientY: y }: PointerEvent): void {
  const tap = { x, y, until: Infinity }
  lastTap = tap
  void afterPaint().then(() => (tap.until = performance.now() + glance))
}

const changes = globalThis.document && new MutationObserver(look)
let isCounted = true
let isScrolledByHand = false

if (globalThis.document) {
  const on = <Type extends keyof WindowEventMap>(type: Type, listener: (event: WindowEventMap[Type]) => void) =>
    window.addEventListener(type, listener, { capture: true })

  on('pointerdown', (down) => {
    isScrolledByHand = false
    const control = (down.target as Element).closest(pressable)
    isCounted = !control || hasSeen(control, down)
    rememberTap(down)
    if (isCounted) return
    // Nothing is pressed and no field gets the focus, but the finger may scroll.
    down.preventDefault()
    void look()
  })
  on('pointerup', rememberTap)
  // Buttons of the browser's own, as in an alert, know only clicks.
  on('click', (click) => {
    if (isCounted || click.detail === 0) return
    click.preventDefault()
    click.stopPropagation()
  })

  for (const type of ['pointercancel', 'wheel'] as const) on(type, () => (isScrolledByHand = true))
  on('scroll', ({ target, timeStamp }) => {
    if (isScrolledByHand) rolled = { list: target as Node, at: timeStamp }
    void look()
  })
  on('resize', look)
  void look()
}
