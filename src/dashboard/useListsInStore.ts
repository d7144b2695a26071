import { useLayoutEffect } from 'react'
import { ActionTypes, useActions, useAppSelector, useAppStore } from '../store'
import type { OrderLists } from './orderLists'
import { selectIsPaying } from './selectors'

/** What follows from the lists in the store: the running orders, the counts, and which ticks still hold. */
export function useListsInStore({ running, past, scheduled, paidRunning, unpaidRunning }: OrderLists): void {
  const store = useAppStore()
  const { setSpecificOrdersCount, deleteMergeBillId } = useActions()
  const isPaying = useAppSelector(selectIsPaying)

  useLayoutEffect(() => {
    store.dispatch({ type: ActionTypes.SET_SORTED_RUNNING_OREDR_LIST, payload: running })
  }, [store, running])

  useLayoutEffect(() => {
    setSpecificOrdersCount(running.length, past.length, scheduled.length, paidRunning.length, unpaidRunning.length)
  }, [setSpecificOrdersCount, running.length, past.length, scheduled.length, paidRunning.length, unpaidRunning.length])

  // The payment screen goes on showing a merged bill after it is paid.
  useLayoutEffect(() => {
    if (isPaying) return
    const ticked = () => store.getState().dashboard.mergeBillIds
    const isDue = (id: string) => unpaidRunning.some(({ orderDetailObj }) => orderDetailObj.order_id === id)
    for (const id of ticked()) if (!isDue(id)) deleteMergeBillId(ticked(), id)
  }, [store, deleteMergeBillId, unpaidRunning, isPaying])
}
