import { useContext, useEffect, useEffectEvent } from 'react'
import { ShownScreen } from './shownScreen'

/** Returns true if it has used the press; false passes it on to the handler registered before. */
type BackPressHandler = () => boolean

const handlers: BackPressHandler[] = []

/** Handles the device's back key. The handler registered last goes first, and those of covered screens are left out. */
export function useBackPress(handler: BackPressHandler, active = true): void {
  const shown = useContext(ShownScreen)
  const handle = useEffectEvent(() => shown && handler())
  useEffect(() => {
    if (!active) return
    const registered = () => handle()
    handlers.push(registered)
    return () => void handlers.splice(handlers.indexOf(registered), 1)
  }, [active])
}

/** Whether somebody has dealt with the press. */
export function pressBack(): boolean {
  return handlers.toReversed().some((handle) => handle())
}
