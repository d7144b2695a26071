export { ActionCreators, ActionTypes, type AppAction } from './actions'
export { configureStore, type AppDispatch, type AppStore, type RootState } from './configureStore'
export { useActions, useAppDispatch, useAppSelector } from './hooks'
export type * from './records'
