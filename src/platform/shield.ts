import { afterPaint } from './afterPaint'

// Whatever comes up under a finger counts no taps for 0.3 s. What staff's own tap brings up elsewhere counts at once, as
// they know by heart where it comes up, unless something else came up there in between.
//
// So the page is looked at after each change, and a tap counts if what it meets has lain there in every view of the last
// 0.3 s, or has come up in answer to the tap before.

/** Nobody can mean what they have had in sight for less. */
const glance = 300
/** So late may a busy device hear of a tap. */
const longestDelay = 2000
/** What comes up no farther from a tap has come up under its finger. */
const reach = 40
/** A list whose last movement is so recent may still be rolling. */
const stillRolling = 60

/** All that could be pressed from one change of the page to the next. */
interface View {
  from: number
  until: number
  controls: { control: Element; meaning: string; area: DOMRect }[]
  /** The last tap before that next change. */
  tap?: Tap
}

interface Tap {
  x: number
  y: number
  at: number
  /** The page has answered. */
  until: number
}

/** The page as it was, and at the end as it is. */
let views: View[] = []
let lastTap: Tap = { x: 0, y: 0, at: -Infinity, until: -Infinity }
/** The list that a finger has scrolled last. Whoever did it has followed what came by. */
let rolled = { list: null as Node | null, at: -Infinity }

function hasSeen(control: Element, { clientX: x, clientY: y, timeStamp: now }: PointerEvent): boolean {
  const isRolled = rolled.list?.contains(control) === true
  if (isRolled && now - rolled.at < stillRolling) return false

  const gapTo = ({ left, right, top, bottom }: DOMRect) => Math.max(left - x, x - right, top - y, y - bottom, 0)
  const lyingIn = ({ controls }: View) => controls.filter(({ area }) => gapTo(area) === 0)
  // A part of the control may stand out from it, and browsers let a finger press what lies close by.
  const gap = gapTo(control.getBoundingClientRect())
  const meaning = meaningOf(control)
  const isAsBefore = (view: View) => {
    const same = view.controls.find((each) => each.control === control && gapTo(each.area) <= gap)
    return same?.meaning === meaning && !lyingIn(view).some((each) => isGone(each.control))
  }
  // It came up when the last view without it ended.
  const before = views.findLast((view) => view.until >= now - glance && !isAsBefore(view))
  if (!before || (isRolled && before.from < rolled.at)) return true

  const { tap = lastTap } = before
  const isAnswer = Math.min(before.until, now) <= tap.until
  const isElsewhere = Math.hypot(x - tap.x, y - tap.y) > reach
  const replacesAnother = before.from > tap.at && lyingIn(before).length > 0
  return isAnswer && isElsewhere && !replacesAnother
}

/** What lay over something else has uncovered it. */
const isGone = (control: Element) => control.getClientRects().length === 0

export const pressable = '[data-press], input, textarea, button'

/**
 * What a control does, as staff read it. Its figures are counts and prices, which a tap changes; a mark that a tap sets
 * or takes away has no text.
 */
export function meaningOf(control: Element): string {
  let name = control.ariaLabel ?? ''
  if (!name) for (const part of control.children) if (part.ariaHidden !== 'true') name += part.textContent
  return `${name.replace(/[\d.,\s]+/g, '')} ${control.parentElement?.closest('[aria-label]')?.ariaLabel}`
}

const changes = globalThis.document && new MutationObserver(look)
let isLooking = false

/** Looks at the page once its changes are on the screen, so that no tap waits for it. */
async function look(): Promise<void> {
  if (isLooking) return
  isLooking = true
  changes.disconnect()
  const now = await afterPaint()
  isLooking = false
  changes.observe(document.body, {
    subtree: true,
    childList: true,
    characterData: true,
    attributeFilter: ['class', 'style', 'inert', 'aria-label'],
  })

  const last = views.at(-1)
  if (last) Object.assign(last, { until: now, tap: lastTap })
  const controls = [...document.querySelectorAll(`:is(${pressable}):not([inert] *)`)].map((control) => ({
    control,
    meaning: meaningOf(control),
    area: control.getBoundingClientRect(),
  }))
  views = views.filter(({ until }) => until > now - glance - longestDelay)
  views.push({ from: now, until: Infinity, controls })
}

/** Parts of the page's answer may follow a frame later, or two on a busy device. */
function rememberTap({ clientX: x, clientY: y, timeStamp: at }: PointerEvent): void {
  const tap = { x, y, at, until: Infinity }
  lastTap = tap
  void afterPaint()
    .then(afterPaint)
    .then(afterPaint)
    .then((answered) => (tap.until = answered))
}

let isCounted = true
let isScrolledByHand = false

if (globalThis.document) {
  const on = <Type extends keyof WindowEventMap>(type: Type, listener: (event: WindowEventMap[Type]) => void) =>
    window.addEventListener(type, listener, { capture: true, passive: type === 'wheel' })

  on('pointerdown', (down) => {
    isScrolledByHand = false
    const control = (down.target as Element).closest(pressable)
    isCounted = !control || hasSeen(control, down)
    if (isCounted) return rememberTap(down)
    // Nothing is pressed and no field gets the focus, but the finger may scroll.
    down.preventDefault()
    // If something has moved unnoticed, the next tap counts.
    void look()
  })
  on('pointerup', (up) => isCounted && rememberTap(up))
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
