import { startPrinting } from '../print'
import type { AppStore } from '../store'
import type { Settlement } from './settlement'

/** The bill of the order, of the guest, or one for all merged orders. */
export function printFinalBill(store: AppStore, { kind, orders, guestId }: Settlement): void {
  const order = kind === 'merged' ? orders : orders[0]?.order_id
  if (order) void startPrinting(store, { kind: 'finalBill', order, guestId })
}

export function printAfterSettling(store: AppStore, settlement: Settlement): void {
  if (store.getState().realmReducer.restaurantDetail?.settings?.print?.post_settle) printFinalBill(store, settlement)
}
