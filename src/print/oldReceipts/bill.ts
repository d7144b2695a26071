/*
 * Builds the bill as markup from top to bottom: header, order details, items, totals, footer. Each
 * item goes through itemBlock, which sets price, quantity and amount beside a wrapped name, and
 * each total through billLine, which pushes its value to the right edge. Narrow paper gets the
 * same content with less emphasis.
 */
import { PrintConstants } from '../../common/printConstants'
import type { OldItem } from '../../slips/oldRecord'
import { getPrinterWith } from '../markupTags'
import { wrapItemLine } from '../wrapText'
import { hasText, joinLines, rows, textOf, type Page } from './lines'
import type { OldRecord } from './records'

/** The guest's bill. With a logo, the unpaid heading stands above the logo and so comes apart from the rest. */
export function finalBillPrintReceipt(record: OldRecord, page: Page): { title: string; printDesign: string } {
  const { body, order } = record
  const bill = order?.bill ?? []
  const bold = page.isNarrow ? '' : '{B}'
  // Twenty columns are kept back for the figures: at a width of 72 the line has 72 / 1.5 = 48
  // columns, which leaves 28 for the name.
  const nameWidth = getPrinterWith(PrintConstants.k_small_font, page.width) - 20
  // One entry with exactly the value 'Unpaid' is enough for the heading, whatever that entry is
  // called.
  const heading = bill.some(({ value }) => value === 'Unpaid')
    ? `{B}${page.isNarrow ? '' : '{H3}'}{C}UNPAID TAX INVOICE\n  \n`
    : ''
  const guests = Number(body?.PAX) > 0 ? `PAX(S): ${textOf(body?.PAX)}` : ''
  const items = order?.items ?? []

  const design = rows(
    ...(record.header ?? []).map((text) => `{B}{C}${textOf(text)}\n`),
    ' \n',
    hasText(body?.Order_seq) && `{B}{C}Order No: ${textOf(body?.Order_seq)}`,
    ' \n \n',
    `Table: ${textOf(body?.Table)}\n`,
    `Invoice No: ${textOf(body?.Invoice_No)}\n`,
    hasText(body?.sname) && `Staff: ${textOf(body?.sname)}\n`,
    hasText(body?.uname) && `Guest: ${textOf(body?.uname)}\n`,
    `Date: ${textOf(body?.Date)}{<>}${guests}.\n`,
    body?.Payment_Type != null && `Payment type: ${textOf(body.Payment_Type)}\n`,
    page.rule,
    `${bold}Items{<>}Price  Qty   Amount\n`,
    page.rule,
    ...items.map((item) => `${itemBlock(item, nameWidth)}  \n`),
    items.length > 0 && page.rule,
    ...bill.map((entry) => billLine(entry, textOf(order?.currency), page)),
    page.rule,
    ...(record.footer ?? []).flatMap((text) => textOf(text).split('\n')).map((line) => `${bold}{C}${line}\n`),
    ' \n \n',
  )
  // The heading is handed over once only: as the title when there is a logo, otherwise in front of
  // the design.
  return record.logo ? { title: heading, printDesign: design } : { title: '', printDesign: heading + design }
}

/**
 * The padded widths of price, quantity and amount in itemBlock: 7 + 3 + 8.
 */
const usualColumns = 18

function itemBlock(item: OldItem, width: number): string {
  // Padding sets a least width and cuts nothing off. A price of 150,000 with its blank takes 8
  // columns instead of 7, so the figures come to 19 and the name gets one column less.
  const columns =
    `${textOf(item.price)} `.padEnd(7) + `${textOf(item.qty)} `.padEnd(3) + textOf(item.amount).padStart(8)
  const layout = {
    // Prices in rupiah are long, and take their room from the name.
    width: width - Math.max(0, columns.length - usualColumns),
    indent: 0,
    fontTag: '',
    strikeTag: '',
    itemAlignment: PrintConstants.k_item_left_align,
  } as const
  const details = [
    ['Unit: ', item.unit],
    ['Variant: ', item.variant],
    ['Addon: ', item.addon],
  ] as const
  // The figures stand beside the name alone; unit, variant and addon follow with an empty side,
  // and are left out when they have no text.
  const lines = [
    wrapItemLine(textOf(item.name), { ...layout, side: columns }),
    ...details
      .filter(([, text]) => hasText(text))
      .map(([label, text]) => wrapItemLine(label + textOf(text), { ...layout, side: '' })),
  ]
  return joinLines(lines)
}

function billLine(
  { name, value }: { name?: unknown; value?: unknown },
  currency: string,
  { isNarrow, rule }: Page,
): string {
  // These two hold text and not money, so they go without the currency, each below a rule of its
  // own.
  if (name === 'Payment Mode' || name === 'Transaction ID') return `${rule}${textOf(name)}{<>}${textOf(value)}\n`
  // H3 doubles the width of letters and so halves what fits on a line, which narrow paper has no
  // room for.
  const emphasis = !isNarrow && (name === 'Total Payable' || name === 'Balance') ? '{B}{H3}' : ''
  return `${emphasis}${textOf(name)}{<>}${currency} ${textOf(value)}\n`
}
