import { useContext, useEffect, useEffectEvent } from 'react'
import { ShownScreen } from './shownScreen'

/** Answers true when it has dealt with the press; false hands it on to whoever registered before. */
type BackPressHandler = () => boolean

const handlers: BackPressHandler[] = []

/** The device's back key reaches what staff see: who registered last goes first, a covered screen never. */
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
