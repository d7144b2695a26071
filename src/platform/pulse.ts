import type { View } from 'react-native'

/**
 * Lets a view shrink and grow every two seconds until the returned function is called. The browser runs it by itself,
 * however busy the app is, and all that pulse keep in step. An animation of the stylesheet would wake the app's thread
 * at each round of each of them.
 */
export function pulse(view: View): () => void {
  const element = view as unknown as HTMLElement
  // One animation for good: if one is cancelled on a covered screen, Chromium leaves the view invisible under the next.
  const animation = element.getAnimations()[0] ?? element.animate(keyframes, { duration: 2000, iterations: Infinity })
  animation.startTime = 0
  return () => animation.pause()
}

const keyframes = [
  { offset: 0.25, transform: 'scale(1)', easing: 'ease-in-out' },
  { offset: 0.75, transform: 'scale(0.5)', easing: 'ease-in' },
  { offset: 1, transform: 'scale(1)' },
]
