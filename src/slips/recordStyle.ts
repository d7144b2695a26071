import { FontSize } from './constants'
import type { PrintDataRecord } from './printRecord'
import { getSettingVal, type SlipRestaurant } from './printSettings'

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
