import { useLayoutEffect, useRef, useState } from 'react'
import { ActionTypes, isOpen, useAppSelector, useAppStore, type AppStore, type RootState } from '../store'
import type { Tab } from './orderLists'
import { decideSelection, type Desk } from './selection'
import { selectHasNewOrder, selectIsPaying, selectOrderBook, selectOrderLists } from './selectors'

type Shown = Pick<Desk, 'tab' | 'found'> & { isOpenOverList: boolean }

/** Keeps the store's selection what `decideSelection` says, before a frame shows another. Answers its empty view. */
export function useSelection({ tab, found, isOpenOverList }: Shown): boolean {
  const store = useAppStore()
  const selectedOrderId = useAppSelector(({ dashboard }) => dashboard.selectedOrderId)
  // The selected order may be on another tab, or beyond the search.
  const order = useAppSelector((state) => selectOrderBook(state).orders.get(selectedOrderId))
  const bill = useAppSelector((state) => selectOrderBook(state).bills.get(selectedOrderId))
  // An empty archive gives up its greeting at the next change of any list.
  const otherLists = useAppSelector((state) => (found.length ? null : selectOrderLists(state)))
  const isPaying = useAppSelector(selectIsPaying)
  const hasNewOrder = useAppSelector(selectHasNewOrder)
  const [isEmptyView, setEmptyView] = useState(false)
  const lastTab = useRef<Tab>(null)

  useLayoutEffect(() => {
    const state = store.getState()
    // The store may have moved on since this was drawn; then another round follows.
    if (state.dashboard.selectedOrderId !== selectedOrderId) return
    const event = lastTab.current !== tab ? 'tabOpened' : hasNewOrder ? 'newOrder' : null
    lastTab.current = tab
    const { lists } = selectOrderBook(state)
    const isInUse = isOpenOverList || hasOpenPopup(state)
    const decided = decideSelection({ lists, tab, found, selectedOrderId, event, isInUse, isPaying })
    // oxlint-disable-next-line react/set-state-in-effect
    setEmptyView(decided.isEmptyView)
    if (hasNewOrder) {
      const payload = { isNewOrderPlaced: false, newCreatedOrderId: null }
      store.dispatch({ type: ActionTypes.SET_NEW_ORDER_PLACED, payload })
    }
    // The payment screen keeps the selected records up to date itself.
    if (!isOpen('PaymentScreen')) selectOrder(store, decided.selectedOrderId)
  }, [store, tab, found, otherLists, selectedOrderId, order, bill, isPaying, hasNewOrder, isOpenOverList])

  return isEmptyView
}

/** Selects an order with its records as they stand now; what is so already isn't dispatched again. */
export function selectOrder({ dispatch, getState }: AppStore, orderId: string | null): void {
  const state = getState()
  const { selectedOrderId, selectedOrderDetail, selectedOrderBill } = state.dashboard
  const { orders, bills } = selectOrderBook(state)
  const [orderDetail, orderBill] = [orders.get(orderId), bills.get(orderId)]
  if (orderId !== selectedOrderId) dispatch({ type: ActionTypes.SET_SELECTED_ORDER_ID, payload: orderId })
  if (orderDetail !== selectedOrderDetail || orderBill !== selectedOrderBill) {
    dispatch({ type: ActionTypes.SET_SELECTED_ORDER, payload: { orderDetail, orderBill } })
  }
}

const hasOpenPopup = ({ popup }: RootState) => Object.values(popup).includes(true)
