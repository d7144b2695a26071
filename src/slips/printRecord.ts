import type { DocketTag } from '../common/hostCalls'
import type { FontAlign, FontSize, FontType } from './constants'

/**
 * One slip for one printer. The app composes these records and the server hands out the same ones,
 * so a reader takes every field as optional.
 */
export interface PrintDataRecord {
  /** "receipt", "counter", "sticker_printer", "cash-in" or "dynamicQR". */
  type?: string
  /** Address of the printer, or a name that no printer answers when none is set up. */
  ptr_name?: string
  /** 48 for 58 mm paper, 72 for 80 mm paper; on a label the label's width. */
  p_width?: number | string
  /** Stands in place of `p_width` on cash slips. */
  pr_width?: number | string
  /** The counter that the slip is for, or "master". */
  ptr_id?: string
  /** On a round's dockets and labels: the counter by which they can be asked for again. */
  counter_id?: string
  /** The `order_item_id` of each dish on them. */
  dishes?: readonly string[]
  /** What the cook must not miss, in large letters above the slip: that dishes are off, or for when they are wanted. */
  headline?: string
  /** The id under which the host prints it once. Set where this device has composed it. */
  slip_id?: string
  /** Set on what the kitchen must hear of, and this device alone has composed. */
  docket?: DocketTag
  data?: PrintLine[]
  /** Paper feed, code page and language code as the restaurant has set them for its printers. */
  fp?: number | string
  char_page_code?: number
  language_code?: number | string
  /** Labels only. */
  p_height?: number | string
  auto_cut_enabled?: number
  is_single_roll?: number
}

/** One row of a slip: a text, or cells side by side. Without a style it is small, normal and left. */
export interface PrintLine {
  /** Empty for a text row; "_line_", "_img_" and the like name the special rows. */
  key?: string
  value?: string | PrintCell[]
  fs?: FontSize
  ft?: FontType
  fa?: FontAlign
}

export interface PrintCell {
  name: string
  /** Width in characters; a cell without one takes what the others leave. */
  fw?: number | string
  fa?: FontAlign
  ft?: FontType
  /** 1 strikes a voided or cancelled dish through. */
  strike?: 0 | 1
  qrsize?: number
}
