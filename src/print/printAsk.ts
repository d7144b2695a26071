import type { Bill, CashDrawer, CashEntry, Order } from '../database/schema'
import type { PrintEvent } from '../store'

/** What a screen can ask to have on paper. */
export type PrintAsk =
  | (OfOrder & ByStaff)
  /** The entry's slip if the restaurant wants one; but for the close of a shift, the drawer opens either way. */
  | { kind: 'cashEntry'; drawer?: CashDrawer; entry: CashEntry }
  | { kind: 'cashier-report'; shift: ClosedShift; drawer?: CashDrawer; entries: readonly CashEntry[] }
  | { kind: 'openDrawerOnly' }
  /** `expiry` in epoch seconds. */
  | { kind: 'tableQr'; table: { table_id: string | null; table_no: string | null }; expiry: number }
  | { kind: 'delayEventPrintManually'; events: readonly PrintEvent[] }

type OfOrder =
  /** Several orders make one merged bill; a guest's id makes the bill of that share. */
  | { kind: 'finalBill'; order: OrderToPrint | readonly Order[]; guestId?: string | null }
  /** Where nobody pressed a button (`isAutomatic`), only the restaurant's default printing device prints. */
  | ({ kind: 'acceptOrderPrint' | 'declineOrderPrint'; itr: number; isAutomatic?: boolean } & OfBatch)
  | { kind: 'counterReceipt'; order: OrderToPrint; itr: number; counterId: string }
  | ({ kind: 'voidItem' | 'unvoidItem'; orderItemId: string; quantity: number } & OfChange)
  | { kind: 'tableChangePrint' | 'masterOrderList'; order: OrderToPrint }

export type Ask<Kind extends PrintAsk['kind']> = Extract<PrintAsk, { kind: Kind }>
export type OrderAsk = Extract<PrintAsk, { order: unknown }>

interface OfBatch {
  order: OrderToPrint
  /** Guests and a till without a network may each have added a batch with this number: only these are meant. */
  dishes?: readonly (string | null)[]
}

interface OfChange {
  order: OrderToPrint
  /** The kitchen may know of it by a docket. */
  change?: { id: string }
}

/** The slip names whoever is on duty, unless it is said who did it: after a restart nobody is on duty yet. */
interface ByStaff {
  staffName?: string | null
}

/** An order as it is to be printed, or the id of one in the store. */
export type OrderToPrint = Order | string

export interface ClosedShift {
  order_details_list?: readonly Order[]
  order_billing_list?: readonly Bill[]
  open_cashier_data: CashEntry
  close_cashier_data: CashEntry
}

/** `nothingDue`: the restaurant's settings ask for no slip here, or it is another device's to print. */
export type PrintResult = 'printed' | 'failed' | 'nothingDue'
