import type { View } from 'react-native'

/** Scrolls just far enough to show the whole view, or the top of one that is too high. */
export function bringIntoSight(view: View | null): void {
  const element = view as Element | null
  for (const part of [element, element?.firstElementChild]) part?.scrollIntoView({ block: 'nearest' })
}
