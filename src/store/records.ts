import type { Bill, Order } from '../database/schema'

/** Records that the store keeps and that no schema of the synced database declares. */

export type OpenRecord = { readonly [field: string]: unknown }

/** The table of the floor plan that an order is taken for. */
export interface ChosenTable {
  table_id: string
  table_no: string
  floor_id: string
  floor_name: string
}

/** An entry of the order-type chooser. */
export interface OrderTypeEntry {
  order_type: number
  id?: number | string
  platform?: string
  name?: string
  [field: string]: unknown
}

export interface RunningOrder {
  orderDetailObj: Order
  orderBillObj: Bill
}

/** One printer role: the bill printer, a kitchen counter's and so on. Several may share an address. */
export interface ReachablePrinter {
  /** "master", "eod_printer", a kitchen counter's id, or the address itself. */
  id: string
  ip: string
  /** 1 active, 6 disabled counter. */
  status: number | null
  isConnected: boolean
  counter_name?: string
}

/** What is printed at one printer address, and whether it answers. */
export interface PrinterState {
  counter_name: string[]
  disabled_counter_name: string[]
  isConnected: boolean
}

/** The log-in reply's `user_details`; its `restaurant_settings` decide the device's mode. */
export interface UserDetails {
  restaurant_id?: string | number
  restaurant_name?: string
  user_id?: string | number
  user_name?: string
  user_type?: string
  logo?: string
  restaurant_settings?: { global?: OpenRecord; print?: OpenRecord; sounds?: OpenRecord; [part: string]: unknown }
  [field: string]: unknown
}

/** A payment that was started on the card terminal and that the server hasn't written into the bill yet. */
export interface PineLabPaymentInfo {
  amount: number
  isMergedObj: boolean
  deadlineTime: number
  startTime: number
  /** The merged orders after the first. */
  mergedOrderArr: string[]
  orderId: string
  transactionId: string
  ptrId: string | number
  merchantId: string | number
}
export type VoucherOffer = OpenRecord
