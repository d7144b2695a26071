import type { View } from 'react-native'

/** Scrolls no further than it takes to show a view; of one that is too high, its top. */
export function bringIntoSight(view: View | null): void {
  const element = view as Element | null
  for (const part of [element, element?.firstElementChild]) part?.scrollIntoView({ block: 'nearest' })
}
