import { configureStore as createStore, type Dispatch } from '@reduxjs/toolkit'
import type { AppAction } from './actions'
import { rootReducer, type RootState } from './rootReducer'

export type { RootState }
export type AppDispatch = Dispatch<AppAction>
export type AppStore = ReturnType<typeof configureStore>

export function configureStore(preloadedState: Partial<RootState> = {}) {
  return createStore({ reducer: rootReducer, preloadedState, devTools: false })
}
