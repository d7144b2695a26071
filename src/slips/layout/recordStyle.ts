import { FontSize } from '../constants'
import type { PrintDataRecord, PrintLine } from '../printRecord'
import { getSettingVal, type SlipRestaurant } from '../printSettings'

interface LaidOutSlip {
  readonly type: string
  readonly printerName: string
  readonly ptr_id: string
}

/** The record of a slip whose rows are laid out, with all that its printer needs to know. */
export function recordOf(slip: LaidOutSlip, restaurant: SlipRestaurant, data: PrintLine[]): PrintDataRecord {
  const record = plainRecordOf(slip, restaurant, data)
  insertFpAndThaiLanguageSupport(record, restaurant)
  return record
}

export function plainRecordOf(slip: LaidOutSlip, restaurant: SlipRestaurant, data: PrintLine[]): PrintDataRecord {
  const { type, printerName, ptr_id } = slip
  return {
    type,
    ptr_name: printerName,
    p_width: getPaperWidth(restaurant),
    ptr_id: ptr_id || printerName,
    data,
  }
}

/** 48 for 58 mm paper, 72 for 80 mm paper. */
export function getPaperWidth(restaurant: SlipRestaurant): number | string {
  return restaurant.settings?.print?.p_width || '72'
}

/** Sets what the restaurant's printers need to know: paper feed, code page, language. */
export function insertFpAndThaiLanguageSupport(record: PrintDataRecord, restaurant: SlipRestaurant): void {
  const feedPoint = getSettingVal(restaurant, 'feed_point')
  const codePage = getSettingVal(restaurant, 'char_page_code')
  const languageCode = getSettingVal(restaurant, 'language_code')
  if (feedPoint) record.fp = feedPoint
  if (codePage) record.char_page_code = codePage
  if (languageCode) record.language_code = languageCode
}

/** Enlarges the rows as the restaurant asks for this kind of slip: "m" by one size, "l" to the largest. */
export function changeFontSize(
  record: PrintDataRecord,
  options?: { readonly slip_font?: string | null },
): PrintDataRecord {
  const scale = options?.slip_font
  if (scale !== FontSize.MEDIUM && scale !== FontSize.LARGE) return record
  for (const row of record.data ?? []) {
    // One size above small is medium; from there on both scales end at large.
    if (row.fs) row.fs = row.fs === FontSize.SMALL ? scale : FontSize.LARGE
  }
  return record
}
