export { ActionCreators, ActionTypes, type AppAction } from './actions'
export { configureStore } from './configureStore'
export { follow } from './follow'
export { useActions, useAppDispatch, useAppSelector, useAppStore } from './hooks'
export type * from './records'
export type { AppDispatch, AppStore, RootState } from './rootReducer'
export * from './screens'
export {
  isDatabaseMode,
  readCountryLng,
  saveCountryLng,
  storedSession,
  type CountryLng,
  type StoredSession,
} from './session'
export { viewOf } from './views'
export { watchFlags } from './watchFlags'
