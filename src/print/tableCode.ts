/*
 * Turns a record into one slip and sends it straight to the printer that the record names. Each
 * row becomes markup, the joined markup is encoded for the paper width, and the bytes go out in a
 * single call between the initialize and cut commands. The address also decides how large the
 * heading and the code are.
 */
import { escpos } from '../common/escpos'
import type { SlipOutcome } from '../common/hostCalls'
import { PrintConstants } from '../common/printConstants'
import { determineConnectionType } from '../common/printerAddress'
import { printBytes } from '../platform/printer'
import type { PrintDataRecord, PrintLine } from '../slips/printRecord'
import { encodeMarkup } from './escpos/encodeMarkup'
import { plainText } from './escpos/markup'
import { setFontType, setItemFont, setTextAlignment } from './markupTags'
import { formatOf } from './paperFormat'
import { qrSizeFor } from './renderRecord'

/** Prints the code with which guests order from their table. */
export async function printQRCode(record: PrintDataRecord): Promise<SlipOutcome> {
  const address = record.ptr_name ?? ''
  const rows = record.data ?? []
  // Heading and code come first wherever they stand in the record; the texts below them keep their order.
  const isFirst = ({ key }: PrintLine) => key === 'heading' || key === 'qrString'
  // Both filters keep the record's order: text A, code, text B, heading prints as code, heading,
  // A, B.
  const markup = [...rows.filter(isFirst), ...rows.filter((row) => !isFirst(row))].map((row) => markupOf(row, address))
  const bytes = encodeMarkup(
    `${markup.join('')} \n \n`,
    formatOf(record.p_width || PrintConstants.k_p_width_72MM, false),
  )
  return printBytes(address, [...escpos.initialize, ...bytes, ...escpos.cut])
}

function markupOf({ key, value = '', fs, ft, fa }: PrintLine, address: string): string {
  const isNetworkPrinter = determineConnectionType(address) === 'network'
  // Of an array just the first cell counts, so it needs at least one. Plain text carries no size,
  // and qrSizeFor then assumes 400.
  const { name, qrsize } = Array.isArray(value) ? value[0] : { name: value }
  if (key === 'qrString') return `{C}{QR[${name}:${qrSizeFor(qrsize, isNetworkPrinter)}]}\n`
  const text = setFontType(ft) + setTextAlignment(fa) + plainText(name)
  // The heading's size follows the connection; its own fs is ignored.
  if (key === 'heading') return `${isNetworkPrinter ? '{H1}' : '{H2}'}${text}\n`
  return `${setItemFont(fs)}${text} \n \n`
}
