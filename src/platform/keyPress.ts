import { useContext, useEffectEvent, useLayoutEffect } from 'react'
import { keyboard } from './keyboard'
import { ShownScreen } from './shownScreen'

/** The keys of a counter's computer reach the screen that staff see, from its first frame and wherever the focus is. */
export function useKeyPress(onKey: (key: string) => void, active = true): void {
  const isHeard = useContext(ShownScreen) && active
  const press = useEffectEvent(onKey)
  useLayoutEffect(() => (isHeard ? keyboard.onKey(press) : undefined), [isHeard])
}
