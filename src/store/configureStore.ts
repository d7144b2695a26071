import { configureStore as createStore, Tuple, type Dispatch, type Store } from '@reduxjs/toolkit'
import type { AppAction } from './actions'
import { createBackgroundFlows, initSagas } from './backgroundFlows'
import { rootReducer, type RootState } from './rootReducer'

export type { RootState }
export type AppDispatch = Dispatch<AppAction>
export type AppStore = Store<RootState, AppAction>

/** The one store of the process; its background flows listen before the first action. */
export function configureStore(preloadedState: Partial<RootState> = {}): AppStore {
  const flows = createBackgroundFlows()
  const store = createStore({
    reducer: rootReducer,
    preloadedState,
    // The toolkit's own checks would walk through a day's orders at every dispatch.
    middleware: () => new Tuple(flows.middleware),
    devTools: false,
  })
  initSagas(flows)
  return store as AppStore
}
