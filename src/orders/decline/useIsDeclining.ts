import { useEffect } from 'react'
import type { Order } from '../../database/schema'
import { useAppDispatch, useAppSelector } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { declinableDishes } from './declineDishes'

/**
 * Whether the panel asks why this order is declined. The question ends with the panel, and is never put about
 * another order or about one that somebody else has answered meanwhile.
 */
export function useIsDeclining(order: Order): boolean {
  const dispatch = useAppDispatch()
  const isAsked = useAppSelector(({ popup }) => popup.declineVisible)
  const isOurs = useAppSelector(({ dashboard }) => dashboard.popupOrderIds.declineVisible === order.order_id)
  const isDeclining = isAsked && isOurs && declinableDishes(order).length > 0
  useEffect(() => {
    if (!isAsked) return
    const close = () => void dispatch(setPopupVisible('declineVisible', false))
    return isDeclining ? close : close()
  }, [dispatch, isAsked, isDeclining])
  return isDeclining
}
