/*
 * Composes the kitchen's docket, or a short notice of the old and new table when isTableTransfer
 * says that the request is just a move. A docket runs from counter and order details through the
 * dishes to allergies and notes. Dishes and their instructions may differ in type size, so
 * itemBlock works out widths and indents for each separately.
 */
import { now } from '../../common/clock'
import { PrintConstants } from '../../common/printConstants'
import { getDateTimeInFormat } from '../../common/time'
import type { OldItem } from '../../slips/oldRecord'
import { getPrinterWith } from '../markupTags'
import type { PrintRequest } from '../printRequest'
import { wrapItemLine, type ItemAlignment } from '../wrapText'
import { hasText, joinLines, rows, textOf, type Page } from './lines'
import type { OldRecord, OldUserDetails } from './records'

const { k_item_left_align: left, k_item_right_align: right, k_large_font, k_small_font } = PrintConstants

/** What a kitchen counter cooks from. */
export function counterReceiptPrint(
  record: OldRecord,
  request: PrintRequest,
  user: OldUserDetails | null,
  page: Page,
): string {
  // Comes first because a transfer may have no items at all, and would otherwise print as an empty
  // docket.
  if (isTableTransfer(record, request)) return tableTransfer(record, page)
  const settings = user?.restaurant_settings?.print
  // Case doesn't matter in the setting, and a value other than the right one means left.
  const alignment = (settings?.item_align || left).toUpperCase() === right ? right : left
  // The place is printed at the top for 't' and at the bottom for 'b'; another value leaves it
  // out.
  const position = settings?.table_no_position || 't'
  const { itemTag, instructionTag, rule } = page
  const { Order_seq, Type, Table, Invoice_No, PAX, sname, uname, Date: date, Time: time } = record.body ?? {}
  const items = record.items ?? []
  // A note that is not a list counts as none.
  const notes = Array.isArray(record.note) ? record.note : []
  const allergies = record.allergic_items ?? []
  // What goes out of the house has no table, and is packed.
  const place = hasText(Table) || !hasText(Type) ? `{H1}Table:${textOf(Table)}\n` : `{H1}${textOf(Type)}\n`

  return rows(
    `{B}{H1}{C}${textOf(record.counterName)}\n`,
    hasText(Order_seq) && `{B}{H1}{C}Order No: ${textOf(Order_seq)}`,
    ' \n',
    `${itemTag}Invoice No:${textOf(Invoice_No)}\n`,
    position === 't' && place,
    `${itemTag}${items.length > 1 ? 'Items Count' : 'Item Count'}:${items.length}\n`,
    hasText(sname) && `${itemTag}Staff:${textOf(sname)}\n`,
    hasText(uname) && `${itemTag}Guest:${textOf(uname)}\n`,
    `${itemTag}Date:${textOf(date ?? today())}\n`,
    `${itemTag}Time:${textOf(time ?? clockTime())}\n`,
    Number(PAX) > 0 && `${itemTag}PAX(S):${textOf(PAX)}\n`,
    rule,
    `${itemTag}${alignment === right ? 'QTY   Item name' : 'Item name{<>}QTY'}\n`,
    rule,
    ...items.map((item) => `${itemBlock(item, alignment, page)}  \n`),
    rule,
    allergies.length > 0 && listOf('Allergies:', allergies, instructionTag),
    notes.length > 0 && listOf('Notes:', notes, instructionTag),
    position === 'b' && place,
    ' \n \n',
  )
}

function listOf(title: string, texts: readonly unknown[], tag: string): string {
  // The tag is repeated for each text because it holds for one line only.
  return `${tag}${title}\n${texts.map((text) => `${tag}-${textOf(text)}\n`).join('')}`
}

function itemBlock(item: OldItem, itemAlignment: ItemAlignment, page: Page): string {
  // With names on the left, a quantity of 2 is padded to two blanks and the digit; on the right,
  // to the digit and five blanks.
  const quantityWidth = itemAlignment === right ? 6 : 3
  const quantity = textOf(item.qty)
  // One more column stays free besides the quantity's. At a width of 72 in small type that makes
  // 48 - 3 - 1 = 44 columns for the name, in large type 24 - 3 - 1 = 20.
  const name = wrapItemLine(textOf(item.name), {
    width: getPrinterWith(page.itemFont, page.width) - quantityWidth - 1,
    indent: quantityWidth,
    fontTag: page.itemTag,
    side: itemAlignment === right ? quantity.padEnd(quantityWidth) : quantity.padStart(quantityWidth),
    strikeTag: item.strike === 1 ? '{U}' : '',
    itemAlignment,
  })
  const indent = instructionIndent(quantityWidth, page)
  const instructions = [
    ['', item.combo_name],
    ['Unit: ', item.unit],
    ['Variant: ', item.variant],
    ['Addon: ', item.addon],
    ['Notes: ', item.note],
  ] as const
  // The blank side fills the quantity's column, and the width is counted in the instructions' own
  // type size, not the dish's.
  const lines = instructions
    .filter(([, text]) => hasText(text))
    .map(([label, text]) =>
      wrapItemLine(label + textOf(text), {
        width: getPrinterWith(page.instructionFont, page.width) - indent - 1,
        indent,
        fontTag: page.instructionTag,
        side: ' '.repeat(indent),
        strikeTag: '',
        itemAlignment,
      }),
    )
  return joinLines([name, ...lines])
}

/** Instructions stand under the dish's name, whatever the two type sizes are. */
function instructionIndent(quantityWidth: number, { itemFont, instructionFont }: Page): number {
  // Large letters take two normal columns each, so 3 columns of quantity are matched by 6 of
  // smaller type, and 6 by 12.
  if (itemFont === k_large_font && instructionFont !== k_large_font) return 2 * quantityWidth
  // Larger instructions below small dish names move left instead: 6 becomes 3, and 3 becomes 0.
  if (itemFont === k_small_font && instructionFont !== k_small_font) return quantityWidth - 3
  return quantityWidth
}

/**
 * This and the time stand in only where the record has null or nothing; an empty string is kept.
 */
const today = () => getDateTimeInFormat(now(), 'DD-MM-YYYY')
const clockTime = () => getDateTimeInFormat(now(), 'HH:mm')

/** A table change also brings the order's master list and bill, which have dishes and name no old table. */
export function isTableTransfer({ body, items, order }: OldRecord, { type }: PrintRequest): boolean {
  // An empty items list still counts as items, so without an old table such a record prints as a
  // docket.
  return type === 6 && (body?.Old_Table != null || !(items || order))
}

function tableTransfer({ counterName, type, body }: OldRecord, { itemTag }: Page): string {
  // This type is the record's own, not the number in the request that isTableTransfer tests.
  const heading = hasText(counterName) || hasText(type) ? '{B}{H1}{C}TABLE TRANSFER\n' : ''
  return `${heading}${itemTag}OLD: ${textOf(body?.Old_Table)} --------> NEW:${textOf(body?.Table)}\n   `.toUpperCase()
}
