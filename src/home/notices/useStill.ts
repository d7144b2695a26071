import { useContext, useState } from 'react'
import { ShownScreen } from '../../platform/shownScreen'

/**
 * A banner that comes or goes moves the desk under it, and a tap would land on another order. So this gives `value`
 * as it was when the screen was last covered or `mayChange`; its setter is for what staff do themselves.
 */
export function useStill<T>(value: T, mayChange: boolean) {
  const isShown = useContext(ShownScreen)
  const [still, setStill] = useState(value)
  if ((mayChange || !isShown) && still !== value) setStill(value)
  return [still, setStill] as const
}
