import type { DocketTag } from '../common/hostCalls'
import type { PrintDataRecord } from './printRecord'

/** A restaurant prints its slips in one of two formats. */
export type SlipRecord = PrintDataRecord | OldReceiptObject

export type Text = string | number | null

export interface OldItem {
  name?: Text
  qty?: Text
  price?: Text
  amount?: Text
  unit?: Text
  variant?: Text
  addon?: Text
  note?: Text
  strike?: number
  /** The parts of a set that this counter prepares. */
  combo_name?: Text
}

export interface OldBody {
  Order_seq?: Text
  PAX?: Text
  /** Dine-in, takeaway or the delivery platform. */
  Type?: Text
  Table?: Text
  Old_Table?: Text
  Invoice_No?: Text
  sname?: Text
  uname?: Text
  Date?: Text
  Time?: Text
  Payment_Type?: Text
}

/** A slip in the format from before print records, with a fixed layout: a bill, a docket or a cash slip. */
export interface OldReceiptObject {
  type?: string
  printerName?: string
  ptr_id?: string
  counter_id?: string
  dishes?: readonly string[]
  headline?: string
  slip_id?: string
  docket?: DocketTag
  counterName?: string | null
  logo?: string | null
  header?: readonly Text[]
  footer?: readonly Text[] | null
  body?: OldBody
  order?: { currency?: Text; items?: readonly OldItem[]; bill?: readonly { name?: Text; value?: Text }[] }
  items?: readonly OldItem[]
  allergic_items?: readonly Text[]
  note?: readonly Text[] | Text

  date?: Text
  time?: Text
  name?: Text
  amount?: Text
  opening_cash_float?: Text
  total_cash_in?: Text
  cash_in_sales?: Text
  cash_in_others?: Text
  total_cash_out?: Text
  net_cash_balance?: Text
  expected_cash_in_drawer?: Text
  reason?: Text
}
