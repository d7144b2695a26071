import type { AppStore, RootState } from './rootReducer'

/**
 * Calls `onRise` for each command flag that has turned true. A handler dispatches a command's data and flags one
 * after the other, so the store is looked at once per turn, in a microtask after the handler: never inside a
 * dispatch, and before the next tap can reach the same flag.
 */
export function watchFlags<Name extends string>(
  store: Pick<AppStore, 'getState' | 'subscribe'>,
  flags: Readonly<Record<Name, (state: RootState) => boolean>>,
  onRise: (name: Name) => void,
): () => void {
  const names = Object.keys(flags) as Name[]
  const isUp = (name: Name) => flags[name](store.getState())
  const known = new Set<Name>()
  let isWaiting = false
  let isOver = false

  const look = () => {
    isWaiting = false
    for (const name of names) {
      if (isOver) return
      if (isUp(name) && !known.has(name)) {
        known.add(name)
        onRise(name)
      }
      // Read again: a command that has lowered its flag by now may be asked for anew in the same turn.
      if (!isUp(name)) known.delete(name)
    }
  }
  const lookAfterwards = () => {
    if (isWaiting) return
    isWaiting = true
    queueMicrotask(look)
  }

  const unsubscribe = store.subscribe(lookAfterwards)
  lookAfterwards()
  return () => {
    isOver = true
    unsubscribe()
  }
}
