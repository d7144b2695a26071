import { cart, CartActions } from './cart'
import { dashboard, DashboardActions } from './dashboard'
import type { ActionsOf } from './defineSlice'
import { init } from './init'
import { payments } from './payments'
import { popup } from './popup'
import { sideMenu, SideMenuActions } from './sideMenu'
import { syncedData, SyncedDataActions } from './syncedData'
import { user, UserActions } from './user'

/** The name of every action; code names an entry, never its value. */
export const ActionTypes = {
  ...cart.types,
  ...dashboard.types,
  ...popup.types,
  ...syncedData.types,
  ...sideMenu.types,
  ...user.types,
  ...init.types,
  ...payments.types,
  /** A screen key, the payload of `SET_NAVIGATION`. */
  PAYMENT_SCREEN: 'PAYMENT_SCREEN',
} as const

export const ActionCreators = {
  ...CartActions,
  ...UserActions,
  ...SideMenuActions,
  ...DashboardActions,
  ...SyncedDataActions,
}

/** Any action that the store handles, with the data it carries. */
export type AppAction = ActionsOf<
  | typeof cart
  | typeof dashboard
  | typeof popup
  | typeof syncedData
  | typeof sideMenu
  | typeof user
  | typeof init
  | typeof payments
>
