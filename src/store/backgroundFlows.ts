import type { Middleware, MiddlewareAPI } from '@reduxjs/toolkit'
import type { AppAction } from './actions'
import type { AppDispatch, RootState } from './rootReducer'

export type ActionNamed<Type> = Extract<AppAction, { type: Type }>
type Run<Action> = (action: Action, store: MiddlewareAPI<AppDispatch, RootState>) => unknown

/** Work that an action starts once every slice has applied it; each action is a run of its own. */
export interface BackgroundFlows {
  middleware: Middleware
  start<Type extends AppAction['type']>(type: Type, run: Run<ActionNamed<Type>>): void
}

export function createBackgroundFlows(): BackgroundFlows {
  const runs = new Map<unknown, Run<never>[]>()
  return {
    middleware: (store) => (next) => (action) => {
      const result = next(action)
      for (const run of runs.get((action as AppAction).type) ?? []) run(action as never, store)
      return result
    },
    start: (type, run) => void runs.set(type, [...(runs.get(type) ?? []), run]),
  }
}
