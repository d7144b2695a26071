import { useState } from 'react'
import { fetchOrderBillObj, fetchOrderDetailObj } from '../common/orderLookups'
import { useAppSelector, useAppStore } from '../store'
import type { PopupFlag } from '../store/popup'

/**
 * For a popup that is mounted while it is open: the order that it was opened for, and its bill, as they stand now.
 * Where the opener named none, it is the order that was selected at the opening. Both are missing once it is gone.
 */
export function usePopupOrder(flag: PopupFlag) {
  const store = useAppStore()
  const [orderId] = useState(() => {
    const { popupOrderIds, selectedOrderId } = store.getState().dashboard
    return popupOrderIds[flag] ?? selectedOrderId
  })
  return useOrder(orderId)
}

export function useOrder(orderId: string | null | undefined) {
  const order = useAppSelector(({ realmReducer }) => fetchOrderDetailObj(orderId, realmReducer.orderList))
  const bill = useAppSelector(({ realmReducer }) => fetchOrderBillObj(orderId, realmReducer.orderBillingList))
  return { order, bill }
}
