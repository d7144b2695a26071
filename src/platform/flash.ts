import type { View } from 'react-native'

/** Has a view go out and come back twice within a second; then it stands still. */
export function flash(view: View): void {
  const element = view as unknown as HTMLElement
  element.animate([{ opacity: 1 }, { opacity: 0.1 }, { opacity: 1 }], { duration: 450, iterations: 2 })
}
