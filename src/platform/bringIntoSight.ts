import type { ScrollView, View } from 'react-native'

/** Scrolls just far enough to show the whole view, or the top of one that is too high. */
export function bringIntoSight(view: View | null): void {
  const element = view as Element | null
  for (const part of [element, element?.firstElementChild]) part?.scrollIntoView({ block: 'nearest' })
}

/** The same for the last part of a list. */
export function bringLastIntoSight(list: View | null): void {
  bringIntoSight((list as Element | null)?.lastElementChild as View | null)
}

/** The same for a part of a list that may not have been drawn yet, told by where it lies in the whole. */
export function bringPartIntoSight(list: ScrollView | null, top: number, height: number): void {
  const frame: HTMLElement | undefined = list?.getScrollableNode()
  if (frame) frame.scrollTop = Math.min(top, Math.max(frame.scrollTop, top + height - frame.clientHeight))
}
