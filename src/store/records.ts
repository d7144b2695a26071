import type { ToldTrouble } from '../common/hostCalls'
import type { CashEntry, Table } from '../database/schema'
import type { PrintDataRecord } from '../slips/printRecord'

/** Records that the store keeps and that no schema of the synced database declares. */

export type OpenRecord = { readonly [field: string]: unknown }

/** The table of the floor plan that an order is taken for. */
export type ChosenTable = Pick<Table, 'table_id' | 'table_no' | 'floor_id' | 'floor_name'>

/** An entry of the order-type chooser: one of the restaurant's own, or a delivery platform as it is stored. */
export interface OrderTypeEntry {
  order_type: number | null
  id?: number | string | null
  platform?: string | null
  name?: string | null
  img?: string | null
  [field: string]: unknown
}

/** One printer role: the bill printer, a kitchen counter's and so on. Several may share an address. */
export interface ActivePrinter {
  /** "master", "eod_printer", a kitchen counter's id, or the address itself. */
  id: string
  ip: string
  /** 1 active, 6 disabled counter. */
  status: number | null
  isConnected: boolean
  /** Why not, if the printer says so itself. */
  trouble?: ToldTrouble
  counter_name?: string
}

/** What is printed at one printer address, and whether it answers. */
export interface PrinterListEntry {
  counter_name: string[]
  disabled_counter_name: string[]
  isConnected: boolean
  trouble?: ToldTrouble
}

/** A print that the server has composed and that is due for one of the restaurant's printers. */
export interface PrintEvent {
  event_data: {
    printing_id: string
    order_id?: string
    itr?: number | null
    attempt_count?: number
    print_not_needed?: number
    is_printed?: boolean
    /** Nobody knows whether it is on paper already. */
    may_be_printed?: boolean
  }
  print_data?: PrintDataRecord[] | null
  reprint_data?: PrintDataRecord[] | null
}

/** An order with slips that the server sent and nobody printed in time, by round and counter. */
export interface DelayPrintOrder {
  order_id: string
  order_seq: string
  order_name?: string | null
  order_created_at: number
  order_delay_print_event_count: number
  itrData: { itr: number; itr_events: DelayPrintCounter[] }[]
}

export interface DelayPrintCounter {
  printer_id: string
  counter_name: string
  printer_events: PrintEvent[]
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
  /** What its orders owed when it was asked for; `amount` is what the service made of it. */
  due?: number
  /** The server may have lost it, and whether the guest has paid stands on the terminal alone. */
  isInDoubt?: boolean
}

/** How many of one note or coin were counted; `value` is its face value with two decimals. */
export interface DenominationCount {
  key: string
  value: string
  count: number
}

/** A count that didn't tally, until it is made again or a manager approves it. */
export interface CloseAttempt {
  cash_in_drawer_amount: number | null
  enter_closing_amount: number
  /** Above 0 there is too much in the drawer. */
  excess_or_Short_amount: number
  cash_mgt_realm_obj: CashEntry
  /** Cash has come or gone since the count. */
  hasMoved?: boolean
}

export type RefundKind = 'cash' | 'offline' | 'online'

/** In which ways the server lets one order be refunded. */
export type RefundOptions = { order_id: string } & {
  [Kind in RefundKind]?: { is_visible: number; disable: number; error_message?: string }
}

export type VoucherListEntry = OpenRecord & { title: string }
