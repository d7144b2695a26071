import { Config } from '../../common/config'
import { PrintConstants } from '../../common/printConstants'
import { FontAlign, FontSize, FontType, KeyName, PrintSection, ToShow } from '../constants'
import type { PrintCell, PrintLine } from '../printRecord'
import { localiseDbNames, localize } from '../texts/localize'
import type { FieldTable, PrintFieldSetting } from './fieldTables'

export function formatv2(
  key = '',
  value?: string | PrintCell[],
  fs: FontSize = FontSize.SMALL,
  ft: FontType = FontType.NORMAL,
  fa: FontAlign = FontAlign.LEFT,
): PrintLine {
  return { key, value, fs, ft, fa }
}

/** A separator across the slip; filled with a blank it is an empty line. */
export function line_break(fill = '-'): PrintLine {
  return { key: PrintConstants.kLine, value: fill }
}

export function insertSpaceInReceipt(count?: number | null): PrintLine[] {
  return Array.from({ length: Number(count) || 0 }, () => line_break(' '))
}

/** The closing line of a bill. */
export function powered_by(): PrintLine {
  return formatv2('', 'POWERED BY - CORVANA', FontSize.SMALL, FontType.BOLD, FontAlign.CENTER)
}

/** The partner's banner, which a partner's restaurants print in place of the closing line. */
export function boost_partnership(imageStore = Config.cloudFront): PrintLine {
  const address = `${imageStore}BOOST_CORVANA.jpg`
  return formatv2(PrintConstants.BOOST_KEY, address, FontSize.SMALL, FontType.NORMAL, FontAlign.CENTER)
}

/** The title above the QR code by which a guest pays. */
export function Scan_to_Pay_Now(language?: string | null): PrintLine {
  const title = localize(KeyName.Scan_To_Pay_Now, language)
  return formatv2(PrintConstants.kQrTitle, title, FontSize.LARGE, FontType.BOLD, FontAlign.CENTER)
}

/** A line in the middle of the slip, small and bold unless the restaurant styles it. */
export function centred(text: string, style: RowStyle = { fs: FontSize.SMALL, ft: FontType.BOLD }): PrintLine {
  return formatv2('', [{ name: text }], style.fs, style.ft, FontAlign.CENTER)
}

/** Lines under a heading of their own; without lines there is no heading either. */
export function titled(title: string, lines: readonly PrintLine[], style?: RowStyle): PrintLine[] {
  return lines.length ? [line_break(), centred(title, style), line_break(), ...lines] : []
}

export function insertOrderSequence(
  orderNumber: string | number,
  setting?: PrintFieldSetting | null,
  language?: string | null,
): PrintLine {
  const text = `${localize(KeyName.ORDER_SEQ, language).toUpperCase()}: #${orderNumber}`
  return centred(text, setting ? styleOf(setting) : undefined)
}

/** What a slip says about its order, by the names of `KeyName`. */
export type SlipBody = Readonly<Record<string, string | number | null | undefined>>

/** One row with label and value for each of `keys` that the slip has something to say about. */
export function insertHeaders(
  slip: { readonly body: SlipBody },
  keys: readonly string[] = [],
  language?: string | null,
): PrintLine[] {
  return keys
    .filter((key) => isFilled(slip.body[key]))
    .map((key) => formatv2('', [labelled(localize(key, language).toUpperCase(), slip.body[key])]))
}

/** The fields that the restaurant shows in this section, on slips for orders of the type with these bits. */
export function insertCustomHeaderAndFooter(
  fieldTable: FieldTable,
  section: PrintSection,
  slip: { readonly body: SlipBody },
  orderTypeBits: number | 'NA',
  language?: string | null,
): PrintLine[] {
  const rows: PrintLine[] = []
  for (const [key, setting] of Object.entries(fieldTable)) {
    const value = slip.body[key]
    if (!setting || typeof setting === 'number' || !isFilled(value)) continue
    if (!isShownIn(section, setting)) continue
    if (!isForOrderType(setting, orderTypeBits)) continue
    const label = setting.name ? localiseDbNames(setting.name, language) : key.toUpperCase()
    const { fs, ft } = styleOf(setting)
    rows.push(formatv2('', [labelled(label, value)], fs, ft))
  }
  return rows
}

export function isShownIn(section: PrintSection, { show, section: own }: PrintFieldSetting): boolean {
  return (show ?? ToShow.SHOW) === ToShow.SHOW && (own || PrintSection.HEADER) === section
}

/** Item names keep every letter but a to z as it was typed. */
export function convertEnglishToUppercase(text: string): string {
  return text.replace(/[a-z]/g, (letter) => letter.toUpperCase())
}

export interface RowStyle {
  readonly fs: FontSize
  readonly ft: FontType
}

export const plain: RowStyle = { fs: FontSize.SMALL, ft: FontType.NORMAL }

/** Font size and type of a field setting, small and normal where it names none. */
export function styleOf(setting?: PrintFieldSetting | null): RowStyle {
  return { fs: (setting?.fs || plain.fs) as FontSize, ft: (setting?.ft || plain.ft) as FontType }
}

function labelled(label: string, value: SlipBody[string]): PrintCell {
  return { name: `${label}: ${String(value).toUpperCase()}` }
}

function isFilled(value: SlipBody[string]): boolean {
  return !!value && String(value).trim() !== ''
}

function isForOrderType({ o_type }: PrintFieldSetting, bits: number | 'NA'): boolean {
  return o_type == null || (bits !== 'NA' && o_type !== 0 && (o_type & bits) === bits)
}
