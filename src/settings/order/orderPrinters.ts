/*
 * Works out from the store which counters an order's rounds go to and which printer serves a
 * counter, the bill or the master list. An empty string stands for no printer, and callers have to
 * handle it.
 */
import type { Order } from '../../database/schema'
import { kitchenCountersOf } from '../../print/composeSlips'
import { generateOrderPrintPopUpResponse, getSettingVal, type OrderPrintPopUpResponse } from '../../slips'
import { receiptPrinterOf } from '../../slips/receiptPrinter'
import type { RootState } from '../../store'

/** The counters that each round of an order goes to. */
export function getPrintingPopUpKitchenCounterMapping(state: RootState, order: Order): OrderPrintPopUpResponse {
  const { menuItemsList, subCategoryList } = state.realmReducer
  return generateOrderPrintPopUpResponse(order.items, kitchenCountersOf(state), menuItemsList, subCategoryList)
}

/** Dishes without a counter print at the restaurant's own printer. */
export function getIpOfSpecificCounter(state: RootState, counterId: string): string {
  if (counterId === 'default') return state.realmReducer.restaurantDetail?.printer ?? ''
  // A counter that is unknown or has no printer name gives an empty string.
  return kitchenCountersOf(state).find(({ kitchen_counter_id }) => kitchen_counter_id === counterId)?.printer_name ?? ''
}

/** Where this device's bill or master list comes out. */
export function printerFor({ realmReducer, dashboard }: RootState, kind: 'finalBill' | 'masterOrderList'): string {
  const restaurant = realmReducer.restaurantDetail
  if (!restaurant) return ''
  // The master list prefers its own printer and falls back to the restaurant's. For a bill this is
  // false, so the restaurant's printer is used. Either way receiptPrinterOf decides last, knowing
  // the device.
  const ofLists = kind === 'masterOrderList' && getSettingVal(restaurant, 'master_docket_printer')
  return receiptPrinterOf(dashboard.deviceIdentifier, restaurant, ofLists || restaurant.printer || '')
}

export const isAllowToPrintMasterList = ({ realmReducer }: RootState): boolean =>
  Boolean(realmReducer.restaurantDetail?.settings?.print?.master_docket)
