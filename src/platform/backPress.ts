import { createContext, useContext, useEffect, useRef } from 'react'

/** False inside a screen that another one covers. */
export const ShownScreen = createContext(true)

/** Answers true when it has dealt with the press; false hands it on to whoever registered before. */
export type BackPressHandler = () => boolean

interface Registration {
  handle: BackPressHandler
  isShown(): boolean
}

const registrations: Registration[] = []

/** The device's back key reaches what the staff see: the last one that registered goes first, covered screens never. */
export function useBackPress(handler: BackPressHandler, active = true): void {
  const latest = useRef({ handler, isShown: true })
  latest.current = { handler, isShown: useContext(ShownScreen) }
  useEffect(() => {
    if (!active) return
    const registration: Registration = {
      handle: () => latest.current.handler(),
      isShown: () => latest.current.isShown,
    }
    registrations.push(registration)
    return () => void registrations.splice(registrations.indexOf(registration), 1)
  }, [active])
}

/** Whether somebody has dealt with the press. */
export function pressBack(): boolean {
  return registrations.filter(({ isShown }) => isShown()).reverse().some(({ handle }) => handle())
}
