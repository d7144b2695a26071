import { ActionCreators, follow, type AppStore } from '../store'
import { selectIsPaying, selectOrderLists } from './selectors'

/** Keeps up in the store what follows from the lists: the tabs' counts, and which ticks still hold. */
export function followLists(store: AppStore): () => void {
  const stops = [followCounts(store), followTicks(store)]
  return () => stops.forEach((stop) => stop())
}

function followCounts(store: AppStore): () => void {
  return follow(
    store,
    (state) => {
      const { running, past, scheduled, paidRunning, unpaidRunning } = selectOrderLists(state)
      return [running.length, past.length, scheduled.length, paidRunning.length, unpaidRunning.length]
    },
    (counts) => void store.dispatch(ActionCreators.setSpecificOrdersCount(...counts)),
  )
}

function followTicks(store: AppStore): () => void {
  return follow(
    store,
    (state) => [selectOrderLists(state).unpaidRunning, selectIsPaying(state)],
    ([due, isPaying]) => {
      // The payment screen goes on showing a merged bill after it is paid.
      if (isPaying) return
      const ticked = () => store.getState().dashboard.mergeBillIds
      for (const id of ticked()) {
        const isDue = due.some(({ orderDetailObj }) => orderDetailObj.order_id === id)
        if (!isDue) store.dispatch(ActionCreators.deleteMergeBillId(ticked(), id))
      }
    },
  )
}
