import { AppConstants } from '../common/appConstants'
import type { OrderListEntry, OrderLists, Tab } from './orderLists'

/** Everything that has a say in which order is open. */
export interface Desk {
  lists: OrderLists
  tab: Tab
  /** What the search leaves of the tab's list. */
  found: readonly OrderListEntry[]
  /** What was selected so far, or tapped just now. */
  selectedOrderId: string | null
  /** Staff have just turned to this tab, or a single new order has just come in with its bill. */
  event: 'tabOpened' | 'newOrder' | null
  /** Somebody works on the selected order in a popup, or has it open on a phone. */
  isInUse: boolean
  isPaying: boolean
}

export interface Selection {
  selectedOrderId: string | null
  /** The greeting stands in place of list and order. */
  isEmptyView: boolean
}

export function decideSelection(desk: Desk): Selection {
  const { lists, tab, event } = desk
  const isArchive = tab === AppConstants.PAST_TAB || tab === AppConstants.SCHEDULED_TAB
  return {
    selectedOrderId: selectedOrder(desk),
    isEmptyView: lists[tab].length === 0 && (!isArchive || event === 'tabOpened'),
  }
}

function selectedOrder({ lists, tab, found, selectedOrderId, event, isInUse, isPaying }: Desk): string | null {
  if (isPaying) return selectedOrderId
  const holdsSelected = (entries: readonly OrderListEntry[]) =>
    entries.some(({ orderDetailObj }) => orderDetailObj.order_id === selectedOrderId)

  // A search that finds nothing takes no order away.
  const candidates = found.length ? found : lists[tab]
  if (candidates.length === 0) return event === 'tabOpened' || holdsSelected(lists.running) ? selectedOrderId : null

  const beginsAtTop = event === 'tabOpened' || (event === 'newOrder' && !isInUse)
  return !beginsAtTop && holdsSelected(candidates) ? selectedOrderId : candidates[0].orderDetailObj.order_id
}
