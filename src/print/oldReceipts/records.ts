import type { OldReceiptObject, Text } from '../../slips/oldRecord'
import type { PrintUserDetails } from '../markupTags'

/** The restaurant's print settings as the old layouts read them. */
export interface OldPrintSettings {
  font_size?: string
  inst_font?: string
  item_align?: string
  table_no_position?: string
  p_width?: number | string
  print_delay?: number
  print_method?: unknown
}

export interface OldUserDetails extends PrintUserDetails {
  restaurant_id?: string | number
  restaurant_settings?: { print?: OldPrintSettings | null; reports?: object; logo?: object } | null
}

/** What the old layouts print: the app's own slips and the end-of-day report of the server. */
export interface OldRecord extends OldReceiptObject, EodReportRecord {}

export interface EodReportRecord {
  rest_name?: Text
  report_title?: Text
  date?: Text
  keys?: readonly EodSection[]
  welcome?: Text
  query?: Text
  email?: Text
}

export interface EodSection {
  name?: Text
  unit?: Text
  key?: readonly EodEntry[]
}

export interface EodEntry {
  name?: Text
  message?: Text
  order_qyt?: Text
  amount?: Text
}
