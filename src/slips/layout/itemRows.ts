/*
 * Turns the dishes of an order into print rows: a heading, then for each dish its name and
 * quantity, what a set holds, add-ons, options and note. `addItems` reads the restaurant's
 * settings once and hands them on to `splitAddonVariantByLine`, which builds the add-on and option
 * rows and also knows a receipt layout. Both take size and type from the field table through
 * `styleOf` and make their cells with the small helpers at the end. Blank or missing texts give no
 * row.
 */
import {
  AddonVariantBitEnum,
  AddonVariantNameEnum,
  AddonVariantReceiptEnum,
  FontAlign,
  KeyName,
  type AddonVariantName,
  type AddonVariantReceipt,
} from '../constants'
import type { PrintCell, PrintLine } from '../printRecord'
import { getPrintLanguage, getSettingVal, type SlipRestaurant } from '../printSettings'
import { quantityText } from '../texts/itemTexts'
import { localize } from '../texts/localize'
import type { FieldTable } from './fieldTables'
import { convertEnglishToUppercase, formatv2, line_break, styleOf } from './rows'

/** A dish as dockets and master slips list it. */
export interface ItemLine {
  readonly name: string
  readonly qty: number | string
  readonly measure?: string
  readonly addon?: string | null
  readonly variant?: string | null
  readonly note?: string | null
  readonly combo_name?: string | null
  /** 1 prints the dish struck through. */
  readonly strike?: number | null
}

type Strike = 0 | 1

/** The dishes of a docket or master slip under their heading. `spaced` leaves an empty line after each dish. */
export function addItems(
  items: readonly ItemLine[],
  restaurant: SlipRestaurant,
  fieldTable?: FieldTable | null,
  language: string = getPrintLanguage(restaurant),
  spaced = false,
): PrintLine[] {
  const splitBits = getSettingVal(restaurant, 'split_addon_variant')
  const quantityFirst = getSettingVal(restaurant, 'qty_align') === FontAlign.LEFT
  const row = (cells: PrintCell[], field: 'item_name' | 'notes' = KeyName.ITEM_NAME) => {
    const { fs, ft } = styleOf(fieldTable?.[field])
    return formatv2('', cells, fs, ft)
  }
  // Binds what stays the same for the whole slip, so that the loop passes only what differs from
  // dish to dish.
  const modifiers = (text: string, kind: AddonVariantName, strike: Strike, quantity = '') => {
    const layout = AddonVariantReceiptEnum.OTHER
    return splitAddonVariantByLine(text, kind, strike, layout, splitBits, fieldTable, language, quantity)
  }

  const heading = [textCell(localize(KeyName.ITEM_NAME, language).toUpperCase())]
  // With the quantity in front, as in "2 x NASI", name and quantity share one cell, so the heading
  // has no second column.
  if (!quantityFirst) heading.push(quantityCell('QTY'))
  const rows = [row(heading), line_break()]

  for (const { name, addon, variant, note, combo_name, ...item } of items) {
    const qty = quantityText(item)
    // Exactly 1 strikes a dish; null, undefined and other numbers count as 0.
    const strike = item.strike === 1 ? 1 : 0
    const dish = convertEnglishToUppercase(name)
    if (isText(name)) {
      rows.push(
        row(
          quantityFirst
            ? [{ name: `${qty} x ${dish}`, strike }]
            : [
                { ...textCell(dish), strike },
                { ...quantityCell(qty), strike },
              ],
        ),
      )
    }
    // The empty cell of width 6 holds the quantity column open, so the text keeps to the column of
    // the dish names.
    if (isText(combo_name)) rows.push(row([{ ...textCell(combo_name.toUpperCase()), strike }, noQuantity()]))
    if (isText(addon)) rows.push(...modifiers(addon, AddonVariantNameEnum.ADDON, strike))
    if (isText(variant)) {
      // A dish without a name has no line of its own to carry the quantity.
      const quantity = isText(name) ? '' : qty
      rows.push(...modifiers(variant, AddonVariantNameEnum.VARIANT, strike, quantity))
    }
    // The note takes its style from the `notes` field and gets no strike, so it prints unstruck
    // even below a struck dish.
    if (isText(note)) rows.push(row([textCell(`NOTE: ${note.toUpperCase()}`), noQuantity()], KeyName.NOTES))
    if (spaced) rows.push(line_break(' '))
  }
  return rows
}

/** The add-ons or options of a dish: all in one row, or one a row when the restaurant's `splitBits` say so. */
export function splitAddonVariantByLine(
  text: string,
  kind: AddonVariantName,
  strike: Strike = 0,
  layout: AddonVariantReceipt,
  splitBits: number,
  fieldTable?: FieldTable | null,
  language?: string | null,
  quantity = '',
): PrintLine[] {
  const isVariant = kind === AddonVariantNameEnum.VARIANT
  const field = isVariant ? KeyName.VARIANT : KeyName.ADDON
  const label = localize(field, language)
  // Each kind has its own bit in `splitBits`: 3 splits add-ons and options alike, 0 neither.
  const isSplit = (splitBits & AddonVariantBitEnum[kind]) !== 0

  const cellsOf = (name: string): PrintCell[] => {
    if (layout === AddonVariantReceiptEnum.RECEIPT) {
      // On a receipt the text stands between an empty quantity column of 6 and an empty amount
      // column of 10, and `strike` is not applied.
      const [quantityColumn, amountColumn] = [
        { fw: 6, fa: FontAlign.LEFT },
        { fw: 10, fa: FontAlign.RIGHT },
      ]
      return [{ name: '', ...quantityColumn }, textCell(name), { name: '', ...amountColumn }]
    }
    // Unsplit add-ons ignore `quantity`; the other rows show it, or an empty cell when it is
    // blank.
    const side = isVariant || isSplit ? quantityCell(quantity) : noQuantity()
    return [
      { ...textCell(name), strike },
      { ...side, strike },
    ]
  }
  const { fs, ft } = styleOf(fieldTable?.[field])
  // Unsplit text keeps its brackets and commas, as in "ADDON: (CHEESE, EGG)".
  const texts = isSplit ? onePerRow(text, label, kind) : [`${label}: ${text.toUpperCase()}`]
  return texts.map((name) => formatv2('', cellsOf(name), fs, ft))
}

/** The first part stands after the label, the others line up below it. */
function onePerRow(text: string, label: string, kind: AddonVariantName): string[] {
  // Parts keep the blank that followed their comma. For "(Cheese, Egg)" six blanks and " EGG" put
  // the E below the C of "ADDON: CHEESE".
  const indent = ' '.repeat(kind.length + 1)
  const parts = text.replace(/[()]/g, '').toUpperCase().split(',')
  return parts.map((part, index) => (index === 0 ? `${label.toUpperCase()}: ${part}` : indent + part))
}

/** Takes what the other columns leave of the line. */
function textCell(name: string): PrintCell {
  return { name, fa: FontAlign.LEFT }
}

function quantityCell(name: string): PrintCell {
  // At least 6 wide; a longer quantity widens its column to its own length.
  return { name, fw: Math.max(name.length, 6), fa: FontAlign.RIGHT }
}

function noQuantity(): PrintCell {
  return { name: '', fw: 6 }
}

/**
 * Blanks alone count as no text. As a type guard it also rules out null for the code behind the
 * check.
 */
function isText(text?: string | null): text is string {
  return !!text?.trim()
}
