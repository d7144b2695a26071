export { ActionCreators, ActionTypes, type AppAction } from './actions'
export { configureStore, type AppDispatch, type AppStore, type RootState } from './configureStore'
export { follow } from './follow'
export { useActions, useAppDispatch, useAppSelector, useAppStore } from './hooks'
export type * from './records'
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
