import { BridgeActions } from '../common/bridgeActions'
import { PrintConstants } from '../common/printConstants'
import { determineConnectionType } from '../common/printerAddress'
import type { PrintCell, PrintDataRecord, PrintLine } from '../slips/printRecord'
import { columnsOf } from './escpos/columns'
import { plainText } from './escpos/markup'
import {
  getItemFontType,
  getPrinterWith,
  getPrintWidthFromPrintDict,
  setFontType,
  setItemFont,
  setTextAlignment,
  type PaperWidth,
  type PrinterMarkup,
  type PrintUserDetails,
} from './markupTags'
import type { PrintRequest } from './printRequest'
import { wrapTableCell } from './wrapText'

/** One rendered slip for one printer. */
export interface PrintBody {
  path: string
  printDesign: PrinterMarkup
  title: string
  actionType: 'dkick_type1' | ''
  ip: string
  isThaiPrintEnabled: boolean
  printPaymentQR: PrinterMarkup
}

const actionsThatKick = new Set<string>([
  'cash-out',
  'cash-in',
  'drawer-kick',
  BridgeActions.k_cashier_report_print,
  'open-cashier',
  'close-cashier',
])
const unprintedRows = new Set<string>([PrintConstants.kCut, PrintConstants.kimg, PrintConstants.BOOST_KEY])
const thaiCodePage = 21
const narrowestColumn = 8
const columnGap = '     '

/** Turns a print record into the markup of its printer. */
export function GlobalPrintingConfig(
  record: PrintDataRecord,
  request: PrintRequest,
  user: PrintUserDetails | null,
  logoPath: string,
): PrintBody {
  const rows = record.data
  // An empty slip on paper would pass for a printed one.
  if (!rows) throw new Error('The slip has no lines')
  const slip: Slip = {
    paperWidth: getPrintWidthFromPrintDict(record, user),
    ruleFont: getItemFontType(user),
    isNetworkPrinter: determineConnectionType(record.ptr_name ?? '') === 'network',
    mixesSizes: checkVariationInTableStructure(rows),
  }
  return {
    path: logoPath,
    printDesign: `\n${rows.map((row) => bodyOf(row, slip)).join('')}`,
    title: '',
    actionType: actionsThatKick.has(request.action ?? '') ? 'dkick_type1' : '',
    ip: record.ptr_name ?? '',
    isThaiPrintEnabled: Number(record.char_page_code) === thaiCodePage,
    printPaymentQR: rows.map((row) => paymentQrOf(row, slip)).join(''),
  }
}

interface Slip {
  paperWidth: PaperWidth
  ruleFont: string
  isNetworkPrinter: boolean
  mixesSizes: boolean
}

/**
 * True if a slip has tables in large and in small type. The small rows then get wider gaps, or their columns would
 * touch.
 */
export function checkVariationInTableStructure(rows: readonly PrintLine[]): boolean {
  const tables = rows.filter((row) => isTable(row) && (row.value as PrintCell[]).length > 1)
  return (
    tables.some(({ fs }) => fs === PrintConstants.kLarge) &&
    tables.some(({ fs }) => fs === PrintConstants.ksmall || fs === PrintConstants.kmedium)
  )
}

const fixedWidthOf = (cell: PrintCell) => Math.max(0, Math.trunc(Number(cell.fw ?? 0)) || 0)

/** An amount as wide as its column would touch the name before it. */
const fillsItsWidth = (cell?: PrintCell) =>
  cell !== undefined && fixedWidthOf(cell) > 0 && columnsOf(plainText(cell.name)) >= fixedWidthOf(cell)

const isTable = ({ value }: PrintLine) => Array.isArray(value) && value.some((cell) => fixedWidthOf(cell) > 0)

function bodyOf(row: PrintLine, slip: Slip): string {
  const { key = '', value = '', fs, ft, fa } = row
  const style = setItemFont(fs) + setFontType(ft) + setTextAlignment(fa)
  if (Array.isArray(value)) {
    if (isTable(row)) return tableRow(row, value, slip)
    if (key === 'qrString') return '\n'
    return `${value.map((cell) => styled(cellOf(cell, row), cell.name)).join('')}\n`
  }
  if (key === PrintConstants.kLine) return ruleOf(value || '-', slip)
  if (unprintedRows.has(key) || key === PrintConstants.kQrTitle) return ''
  return `${styled(style, value)}\n`
}

/** Tags count for one line, and a note that staff have typed can have several. */
const styled = (tags: string, text: unknown): string => tags + plainText(text).replaceAll('\n', `\n${tags}`)

function cellOf(cell: PrintCell, { fs, ft, fa }: PrintLine): string {
  return setItemFont(fs) + setFontType(cell.ft === PrintConstants.bold ? cell.ft : ft) + setTextAlignment(fa)
}

function ruleOf(fill: string, { ruleFont, paperWidth }: Slip): string {
  return fill === ' ' ? ' \n' : `${fill.repeat(Math.floor(getPrinterWith(ruleFont, paperWidth)) - 2)}\n`
}

/** The pay code prints after the slip, below the partner's banner. */
function paymentQrOf({ key, value = '', fs, fa }: PrintLine, slip: Slip): string {
  if (key === PrintConstants.kQrTitle && !Array.isArray(value)) {
    return `${setItemFont(fs)}{B}${setTextAlignment(fa)}${plainText(value)}\n`
  }
  if (key !== 'qrString' || !Array.isArray(value)) return ''
  return value.map(({ name, qrsize }) => `{C}{QR[${name}:${qrSizeFor(qrsize, slip.isNetworkPrinter)}]}\n`).join('')
}

export function qrSizeFor(size = 400, isNetworkPrinter: boolean): number {
  return isNetworkPrinter ? Math.min(550, Math.max(200, size)) : Math.min(400, size)
}

function tableRow({ fs = PrintConstants.ksmall }: PrintLine, cells: readonly PrintCell[], slip: Slip): string {
  const isLarge = fs === PrintConstants.kLarge
  const gap = slip.mixesSizes && !isLarge ? columnGap : ''
  const fixedWidth = cells.reduce((sum, cell) => sum + fixedWidthOf(cell), 0)
  const lineWidth = Math.floor(getPrinterWith(fs, slip.paperWidth))
  const flexibleWidth = lineWidth - gap.length * (cells.length - 1) - fixedWidth - 1
  const fontTag = setItemFont(fs)

  let start = 0
  let ownLines = ''
  let overhang = Math.max(0, -flexibleWidth - 1)
  const parts = cells.map((cell, index) => {
    const text = plainText(cell.name)
    const strike = Number(cell.strike) === 1 ? '{U}' : ''
    const width = fixedWidthOf(cell)
    if (width > 0) {
      start += width
      const spare = Math.max(0, width - columnsOf(text))
      // If the columns are wider than the paper, they give up blanks; otherwise the last one would break onto the next
      // line.
      const given = cell.fa === PrintConstants.kLeftAlign ? 0 : Math.min(spare, overhang)
      overhang -= given
      const padding = ' '.repeat(spare - given)
      if (cell.fa !== PrintConstants.kLeftAlign) return gap + padding + text + strike
      return text + padding + (index > 0 && !isLarge ? '' : gap) + strike
    }
    if (flexibleWidth < narrowestColumn) {
      // In so narrow a column words would fall apart, so the text gets lines of its own.
      ownLines += text ? `${styled(fontTag + strike, text)}\n` : ''
      return flexibleWidth > 0 ? fontTag + ' '.repeat(flexibleWidth) : ''
    }
    const prefix = index === 0 && !isLarge && cell.fa === PrintConstants.kLeftAlign ? '' : gap
    const blank = fillsItsWidth(cells[index + 1]) ? ' ' : ''
    const place = { width: flexibleWidth - blank.length, start, fixedWidth, prefix }
    return wrapTableCell(text, fontTag, place).replaceAll('\n', `${strike}\n`) + strike + blank
  })
  const line = parts.join('')
  if (!ownLines) return `${line}\n`
  const hasMore = cells.some((cell) => fixedWidthOf(cell) > 0 && plainText(cell.name).trim())
  if (!hasMore) return ownLines
  // A value at the right edge comes after its label. The name of a dish comes before its figures.
  const isValue = cells.some((cell) => fixedWidthOf(cell) === 0 && cell.fa === PrintConstants.kRightAlign)
  return isValue ? `${fontTag}${line}\n${ownLines}` : `${ownLines}${fontTag}${line}\n`
}
