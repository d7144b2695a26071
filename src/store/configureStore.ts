import { configureStore as createStore, Tuple } from '@reduxjs/toolkit'
import { createBackgroundFlows, type BackgroundFlows } from './backgroundFlows'
import * as orderNumberFlows from './orderNumberFlows'
import { rootReducer, type AppStore, type RootState } from './rootReducer'
import * as sessionFlows from './sessionFlows'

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

export function initSagas(flows: BackgroundFlows): void {
  sessionFlows.authSagaWatcher(flows)
  orderNumberFlows.authSagaWatcher(flows)
}
