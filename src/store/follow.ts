import { shallowEqual } from 'react-redux'
import type { AppStore, RootState } from './rootReducer'

/** An effect outside React: it starts with the values as they are, and is ended and started anew when one changes. */
export function follow<const Values extends readonly unknown[]>(
  store: AppStore,
  select: (state: RootState) => Values,
  start: (values: Values) => (() => void) | void,
): () => void {
  let known: Values | undefined
  let stop: (() => void) | void
  const look = () => {
    const values = select(store.getState())
    if (shallowEqual(values, known)) return
    known = values
    stop?.()
    stop = start(values)
  }
  const unsubscribe = store.subscribe(look)
  look()
  return () => {
    unsubscribe()
    stop?.()
  }
}
