/*
 * Joins the slices into one state, whose keys are the names that readers use: syncedData is found
 * under realmReducer and cart under cartReducer.
 */
import { combineReducers, type Dispatch, type Store } from '@reduxjs/toolkit'
import type { AppAction } from './actions'
import { cart } from './cart'
import { dashboard } from './dashboard'
import { init } from './init'
import { payments } from './payments'
import { popup } from './popup'
import { sideMenu } from './sideMenu'
import { syncedData } from './syncedData'
import { user } from './user'

export const rootReducer = combineReducers({
  cartReducer: cart.reducer,
  dashboard: dashboard.reducer,
  popup: popup.reducer,
  realmReducer: syncedData.reducer,
  sideMenu: sideMenu.reducer,
  user: user.reducer,
  init: init.reducer,
  payments: payments.reducer,
})

/**
 * Inferred from the reducer, so a slice added above appears here by itself.
 */
export type RootState = ReturnType<typeof rootReducer>
export type AppDispatch = Dispatch<AppAction>
export type AppStore = Store<RootState, AppAction>
