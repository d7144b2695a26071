import { createContext, useContext, useEffect, useEffectEvent } from 'react'

/** False inside a screen that another one covers. */
export const ShownScreen = createContext(true)

/** Runs each time the screen appears; what it returns runs when the screen is covered or left. */
export function useWhileShown(onAppear: () => void | (() => void)): void {
  const shown = useContext(ShownScreen)
  const appear = useEffectEvent(onAppear)
  useEffect(() => (shown ? appear() : undefined), [shown])
}
