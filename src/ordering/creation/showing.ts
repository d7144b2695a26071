import { AppConstants } from '../../common/appConstants'
import { ActionTypes, follow, type AppStore, type PropsOf } from '../../store'
import { chooseOrderType } from '../../store/commands'
import { setPopupVisible, type PopupFlag } from '../../store/popup'
import { selectGlobalSettings } from '../../store/selectors/restaurant'
import { beginCart } from './leftCart'
import type { OrderTaking } from './OrderTaking'
import { forOrderType } from './particulars'

/** Whichever of them is open goes with the screen, or it would come up again over the order desk. */
const ownPopups: readonly PopupFlag[] = [
  'selectOrderTypeVisible',
  'tableSelectionModalVisible',
  'addInstructionsVisible',
  'authenticationVisible',
  'discountOnBillVisible',
  'topupOnBillVisible',
  'discountOnItemVisible',
  'foodPandaSyncVisible',
  'grabSyncVisible',
  'foodPandaLoading',
  'fpOrderSelectionVisible',
]

/**
 * Begins a showing of the order-taking screen, with an empty cart or one that was left. Returns what ends it, however the
 * screen goes.
 */
export function beginShowing(store: AppStore, taking: OrderTaking, left?: PropsOf<'MenuScreen'>['left']): () => void {
  const { dispatch } = store
  const hasUnpaidTab = selectGlobalSettings(store.getState())?.separate_unpaid_paid_tab
  const tab = hasUnpaidTab ? AppConstants.UNPAID_RUNNING_TAB : AppConstants.RUNNING_TAB
  dispatch({ type: ActionTypes.SET_ORDER_TAB, payload: tab })
  // An order that gets more dishes keeps its type, and has its table and guests.
  const stopFollowing = taking.isAddItemFlow ? undefined : followOrderType(store, taking)
  const endCart = beginCart(store, taking, left)

  return () => {
    stopFollowing?.()
    endCart()
    taking.close()
    chooseOrderType(dispatch, { entry: null })
    for (const flag of ownPopups) if (store.getState().popup[flag]) dispatch(setPopupVisible(flag, false))
  }
}

function followOrderType(store: AppStore, taking: OrderTaking): () => void {
  return follow(
    store,
    ({ dashboard }) => [dashboard.selectOrderTypeObject],
    ([entry]) => {
      const tables = store.getState().realmReducer.restTableObject?.tables ?? []
      taking.enter(forOrderType(entry?.order_type ?? null, tables))
    },
  )
}
