/*
 * Builds the end-of-day report as one string of printer markup. The name width and the bold tag
 * are worked out once from the page and handed down from report to section to entry, so all wrap
 * alike. Heading and closing rows without text are dropped, and missing lists count as empty.
 */
import { PrintConstants } from '../../common/printConstants'
import { getPrinterWith } from '../markupTags'
import { breakIntoChunks, hasText, rows, textOf, type Page } from './lines'
import type { EodEntry, EodReportRecord, EodSection } from './records'

const headlines = new Set(['DINE-IN', 'CANCELLED ORDERS', 'PICK-UP', 'DELIVERY'])
const spacer = '`\n'

/** The day in figures, as the back office asks for it. */
export function EODReceiptPrint(record: EodReportRecord, page: Page): string {
  const bold = page.isNarrow ? '' : '{B}'
  const nameWidth = getPrinterWith(PrintConstants.k_small_font, page.width) - 20
  const centred = (text: unknown) => hasText(text) && `${bold}{C}${textOf(text)}\n`
  return rows(
    centred(record.rest_name),
    centred(record.report_title),
    hasText(record.date) && `Date: ${textOf(record.date)}\n`,
    ...(record.keys ?? []).map((section) => sectionOf(section, nameWidth, bold, page.rule)),
    page.rule,
    centred(record.welcome),
    centred(record.query),
    centred(record.email),
    ' \n',
  )
}

function sectionOf({ name, unit, key }: EodSection, width: number, bold: string, rule: string): string {
  const text = textOf(name)
  const title = text.length > width ? breakIntoChunks(text, width, bold) : text
  const entries = (key ?? []).map((entry) => entryOf(entry, width, bold))
  return `${rule}${bold}${title}{<>}${textOf(unit)}\n${rule}${entries.join('')}`
}

function entryOf({ name, message, order_qyt, amount }: EodEntry, width: number, bold: string): string {
  const text = textOf(name)
  if (hasText(message)) return `${text}=${textOf(message)}\n`
  // Quantity 2 and amount 13.50 become "2" with seven blanks, then "  13.50": 15 characters.
  // Longer values widen this instead of being cut.
  const figures = textOf(order_qyt).padEnd(8) + textOf(amount).padStart(7)
  // The pattern below matches full pieces alone. At width 12, a name of 15 characters is padded to
  // 24 and gives two; unpadded, its last 3 would be lost. An empty name still gets a line for its
  // figures.
  const padded = text.padEnd(Math.ceil(text.length / width) * width)
  const pieces = padded.match(new RegExp(`.{${width}}`, 'g')) ?? ['']
  const lines = pieces.map((piece, index) => (index === pieces.length - 1 ? `${piece}{<>}${figures}\n` : `${piece}\n`))

  const kind = text.toUpperCase()
  if (headlines.has(kind)) return lines.map((line) => bold + spacer + line).join('')
  if (kind === 'TOTAL') return lines.map((line) => bold + line + spacer).join('')
  return lines.join('')
}
