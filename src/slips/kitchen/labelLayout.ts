/*
 * Lays out a label: first whose order it is or which unit, then the dish, then a row for each
 * wish. `convertStickerObj` picks the top rows by the restaurant's `label_format_v2` setting and
 * passes the label's size and cutting settings on with the rows.
 */
import { FontAlign, FontSize, FontType, KeyName } from '../constants'
import { convertEnglishToUppercase, formatv2 } from '../layout/rows'
import type { PrintDataRecord, PrintLine } from '../printRecord'
import { getPrintLanguage, type SlipRestaurant } from '../printSettings'
import { localize } from '../texts/localize'
import type { StickerSlip } from './labels'

/** A label for one cup or box. */
export function convertStickerObj(slip: StickerSlip, restaurant: SlipRestaurant): PrintDataRecord {
  const [{ name, addon, variant, note }] = slip.items
  const allergies = slip.allergic_items.join(', ')
  // Without allergies this is '', which the filter below removes together with blank add-ons,
  // options and notes.
  const warning = allergies && `${localize(KeyName.ALLERGIES, getPrintLanguage(restaurant))}: ${allergies}`
  const wishes = [addon, variant, note, ...slip.note, warning].filter((text) => text.trim())
  return {
    type: slip.type,
    ptr_name: slip.printerName,
    ptr_id: slip.ptr_id || slip.printerName,
    p_width: slip.sticker_width,
    p_height: slip.sticker_height,
    auto_cut_enabled: slip.auto_cut_enabled,
    is_single_roll: slip.is_single_roll,
    data: [
      ...(restaurant.settings?.print?.label_format_v2 ? [customerRow(slip)] : unitRows(slip)),
      formatv2('', [{ name: convertEnglishToUppercase(name) }]),
      ...wishes.map((text) => formatv2('', [{ name: text.toUpperCase() }])),
    ],
  }
}

/**
 * The number's column is just as wide as its text: an `order_seq` of 12 gives "#12" and a width of
 * 3.
 */
function customerRow({ body }: StickerSlip): PrintLine {
  const orderNumber = `#${body.order_seq}`
  return formatv2('', [
    { name: body.customer_name, fa: FontAlign.LEFT },
    { name: orderNumber, fw: orderNumber.length, fa: FontAlign.RIGHT },
  ])
}

function unitRows({ body, counterName }: StickerSlip): PrintLine[] {
  const unit = [
    { name: body.no_of_items, fw: 7, fa: FontAlign.LEFT },
    { name: body.order_seq, fa: FontAlign.RIGHT },
  ]
  const place = [
    { name: body.date_time, fw: 22, fa: FontAlign.LEFT },
    { name: counterName.toUpperCase(), fa: FontAlign.RIGHT },
  ]
  // The unit, such as "2/3", shares its row with the order number and is printed only if there is
  // one; time and counter are printed either way.
  return [...(body.order_seq ? [formatv2('', unit, FontSize.SMALL, FontType.BOLD)] : []), formatv2('', place)]
}
