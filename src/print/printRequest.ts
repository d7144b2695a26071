import type { ToldTrouble } from '../common/hostCalls'
import type { PrintDataRecord } from '../slips/printRecord'

/** What a print is about; it travels with the records and comes back with the outcome. */
export interface PrintRequest {
  order_id?: string | null
  /** Kind of print, 0 to 9. */
  type?: number
  itr?: number | null
  /** Those of the batch that are meant; all of them unless it is said. */
  dishes?: readonly (string | null)[]
  counter_id?: string
  oid?: string
  qty?: number
  new_format?: number
  action?: string
  /** Id of a server print event; the app's own prints have none and are not acknowledged. */
  printing_id?: string
  print_data?: PrintDataRecord[]
  print_status?: number
  is_printed_manually?: boolean | number
  /** The server still waits for this event: printed by hand, it is the event's own slip and no repeat of it. */
  isOwed?: boolean
  print_not_needed?: number
  restaurant_id?: string | number | null
  txn_id?: string | null
  printReceipt?: 0 | 1
  EODPrintFormat?: 'OLD' | 'NEW'
  /** What staff call the printers of this print, by address. */
  counterNames?: Readonly<Record<string, string>>
  /** Who is named on the slips, if not whoever is on duty now. */
  staffName?: string | null
  /** When its dockets stop waiting for their printers, by `now()`. */
  until?: number
  /** Whether staff have told the kitchen themselves, before the host had the dockets. */
  isCalledOff?(): boolean
  /** Whether they may have done so, and it is to print all the same. */
  isTold?(): boolean
  /** A printer has said what it needs. */
  onTrouble?(address: string, trouble: ToldTrouble): void
  /** 1 printed, 0 failed. */
  printer_status?: 0 | 1
  error?: unknown
}

/** The id of a server event. Servers and pages may number their events, while the app knows them by text. */
export const printingIdOf = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? `${value}`.trim() : ''
