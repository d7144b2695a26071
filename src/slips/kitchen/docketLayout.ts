/*
 * Turns the data of a docket into the rows of its printout, with looks and places taken from the
 * restaurant's field table. `convertCounterObj` first hands on what is laid out elsewhere, the old
 * format and labels, and then lists the rows from top to bottom. Its inner helpers share the
 * table, the language and the bit of the order type. `typeRows` and `numberRows` are asked once
 * for the header and once for the footer, and return an empty list where their field isn't shown.
 */
import { KeyName, PrintSection, type SlipField } from '../constants'
import { DefaultConfigurablePrintSettings, type FieldTable } from '../layout/fieldTables'
import { addItems } from '../layout/itemRows'
import { convertToOldCounterObj } from '../layout/oldFormat'
import { recordOf } from '../layout/recordStyle'
import {
  centred,
  formatv2,
  insertCustomHeaderAndFooter,
  insertOrderSequence,
  insertSpaceInReceipt,
  isShownIn,
  line_break,
  styleOf,
  titled,
  type RowStyle,
} from '../layout/rows'
import type { SlipRecord } from '../oldRecord'
import type { PrintLine } from '../printRecord'
import { getPrintLanguage, getSettingVal, usesOldFormat, type SlipRestaurant } from '../printSettings'
import { localize } from '../texts/localize'
import { getOrderTypeBinaryPlace } from '../texts/orderTexts'
import type { CounterSlip } from './counterSlip'
import { convertStickerObj } from './labelLayout'
import type { StickerSlip } from './labels'

/** A docket in the look that the restaurant gave it, or a label. */
export function convertCounterObj(
  slip: CounterSlip | StickerSlip,
  restaurant: SlipRestaurant,
  orderType: number | null | undefined,
): SlipRecord {
  // This has to come before the check for labels: in the old format they go through the same
  // conversion as dockets.
  if (usesOldFormat(restaurant)) return convertToOldCounterObj(slip)
  if (slip.type === 'sticker_printer') return convertStickerObj(slip, restaurant)

  const table = fieldTableOf(restaurant)
  const typeBit = getOrderTypeBinaryPlace(orderType)
  const language = getPrintLanguage(restaurant)
  const fieldsIn = (section: PrintSection) => insertCustomHeaderAndFooter(table, section, slip, typeBit, language)
  const typeRows = (section: PrintSection) => {
    const setting = table.order_type
    if (!setting || !isShownIn(section, setting)) return []
    return [line_break(), centred(slip.order_type.toUpperCase(), styleOf(setting))]
  }
  const numberRows = (section: PrintSection) => {
    const setting = table.order_seq
    if (!slip.order_seq || !setting || !isShownIn(section, setting)) return []
    return [insertOrderSequence(slip.order_seq, setting, language), line_break()]
  }
  // Blank texts are dropped first, so an order without allergies, whose joined list is '', adds no
  // line under the title.
  const free = (field: 'notes' | 'allergies', texts: readonly string[]) => {
    const style = styleOf(table[field])
    const lines = texts.filter((text) => text.trim()).map((text) => textRow(text, style))
    return titled(localize(field, language), lines, style)
  }

  // Built ahead of the other rows because its length decides whether a last line break follows it.
  const footer = fieldsIn(PrintSection.FOOTER)
  return recordOf(slip, restaurant, [
    ...insertSpaceInReceipt(table.header_space),
    centred(slip.counter_name.toUpperCase(), styleOf(table.counter_name)),
    ...typeRows(PrintSection.HEADER),
    line_break(),
    ...numberRows(PrintSection.HEADER),
    ...fieldsIn(PrintSection.HEADER),
    line_break(),
    ...addItems(slip.items, restaurant, table, language, true),
    ...typeRows(PrintSection.FOOTER),
    ...free(KeyName.NOTES, slip.note),
    ...free(KeyName.ALLERGIES, [slip.allergic_items.join(', ')]),
    line_break(),
    ...numberRows(PrintSection.FOOTER),
    ...footer,
    ...(footer.length ? [line_break()] : []),
  ])
}

function textRow(text: string, { fs, ft }: RowStyle): PrintLine {
  return formatv2('', [{ name: text.toUpperCase() }], fs, ft)
}

/**
 * `as const` keeps the literal names, so that `fieldTableOf` can look each one up in both tables,
 * while `satisfies` still checks that they are slip fields.
 */
const standardParts = [
  KeyName.COUNTER_NAME,
  KeyName.ORDERTYPE,
  KeyName.ORDER_SEQ,
  KeyName.ITEM_NAME,
  KeyName.VARIANT,
  KeyName.ADDON,
  KeyName.NOTES,
  KeyName.ALLERGIES,
] as const satisfies readonly SlipField[]

/** Every docket has these parts; one that the restaurant's table leaves out keeps its standard look. */
function fieldTableOf(restaurant: SlipRestaurant): FieldTable {
  // A restaurant without a table for dockets gets the whole standard one. Otherwise only the parts
  // above are filled in: a table that lacks just `addon` gets the standard `addon`, and any field
  // outside that list stays left out. The spread can't overwrite a chosen look, as it holds only
  // missing parts.
  const standard = DefaultConfigurablePrintSettings.counter_receipt
  const table = getSettingVal(restaurant, 'configurable_settings').counter_receipt ?? standard
  const missing = standardParts.filter((part) => !table[part])
  return { ...table, ...Object.fromEntries(missing.map((part) => [part, standard[part]])) }
}
