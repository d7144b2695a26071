import CodepageEncoder, { type Codepage } from '@point-of-sale/codepage-encoder'
import QRCode from 'qrcode'
import { escpos } from '../../common/escpos'
import { columnsOf, wrapWords } from './columns'
import { readMarkup, type MarkupLine } from './markup'
import { printLetters, type Picture } from './picture'

export interface LineStyle {
  width: number
  height: number
  bold: boolean
  underline: boolean
}

export interface PaperFormat {
  /** Characters of normal width on a line: 32 on 58 mm paper, 48 on 80 mm. */
  columns: number
  thai: boolean
  /** Draws a line whose letters the printer does not have. */
  drawText(text: string, style: LineStyle): Picture
}

/** What else a page has differs by region, so other letters are drawn. */
const plainPage = { name: 'ascii', number: 0 } as const
const thaiPage = { name: 'thai11', number: 21 } as const

export const dotsPerColumn = 12

/** Turns a slip's markup into the bytes of an ESC/POS printer. */
export function encodeMarkup(markup: string, format: PaperFormat): number[] {
  const page = format.thai ? thaiPage : plainPage
  return [
    ...escpos.singleByteText,
    ...escpos.codePage(page.number),
    ...escpos.areaWidth(widthOfArea(format.columns)),
    ...readMarkup(markup).flatMap((line) => [...escpos.align(line.align), ...encodeLine(line, page.name, format)]),
    ...escpos.align('left'),
  ]
}

/** Printers with 42 characters on a line set them 12 or 13 dots wide. An area wider than the paper ends with that. */
const widthOfArea = (columns: number) => columns * (columns === 42 ? 13 : dotsPerColumn)

function encodeLine(line: MarkupLine, page: Codepage, format: PaperFormat): number[] {
  if (line.qr) return encodeQr(line.qr, format)
  return fitted(line, format.columns).flatMap((text) => encodeText(text, line, page, format))
}

/** Breaks a line where it fits the paper. The printer itself would break it inside a word. */
function fitted({ text, rightText, width }: MarkupLine, lineColumns: number): string[] {
  const columns = Math.floor(lineColumns / width)
  if (rightText === null) return columnsOf(text.trimEnd()) > columns ? wrapWords(text, columns) : [text.trimEnd()]
  const lines = wrapWords(text, columns)
  const last = lines.at(-1)!
  const gap = columns - columnsOf(last) - columnsOf(rightText)
  if (gap >= 1) return [...lines.slice(0, -1), last + ' '.repeat(gap) + rightText]
  return [...lines, ' '.repeat(Math.max(0, columns - columnsOf(rightText))) + rightText]
}

function encodeText(text: string, style: MarkupLine, page: Codepage, format: PaperFormat): number[] {
  const letters = inCodePage(text, page)
  if (letters === null) return printLetters(format.drawText(text, style), style.bold)
  return [
    ...escpos.size(style.width, style.height),
    ...escpos.bold(style.bold),
    ...(style.underline ? underlined(letters) : letters),
    0x0a,
    ...escpos.size(1, 1),
    ...escpos.bold(false),
  ]
}

/** The printer's own letters, or null when it lacks one. */
function inCodePage(text: string, page: Codepage): number[] | null {
  const bytes = [...CodepageEncoder.encode(text, page)]
  const isLacking = text.length !== bytes.length || bytes.some((byte, index) => byte === 0x3f && text[index] !== '?')
  return isLacking ? null : bytes
}

/** Words are underlined, the wide gaps between columns are not. */
function underlined(letters: number[]): number[] {
  const isBlank = (index: number) => (letters[index] ?? 0x20) === 0x20
  const isGap = (index: number) => isBlank(index) && (isBlank(index - 1) || isBlank(index + 1))
  return letters.flatMap((letter, index) => {
    const starts = !isGap(index) && (index === 0 || isGap(index - 1))
    const ends = !isGap(index) && (index === letters.length - 1 || isGap(index + 1))
    return [...(starts ? escpos.underline(true) : []), letter, ...(ends ? escpos.underline(false) : [])]
  })
}

/**
 * `size` is the wished edge in dots; the printer takes whole dots for each module of the code. It encodes the content by
 * itself, perhaps all of it as bytes, and prints no code that is wider than the paper.
 */
function encodeQr({ content, size }: { content: string; size: number }, { columns }: PaperFormat): number[] {
  const data = new TextEncoder().encode(content)
  const modules = QRCode.create([{ data, mode: 'byte' }], { errorCorrectionLevel: 'M' }).modules.size
  const edge = Math.min(size, columns * dotsPerColumn)
  const dots = Math.max(2, Math.min(16, Math.floor(edge / modules)))
  // Phones don't recognise a code that text touches, so there is a margin above and below.
  const margin = escpos.feedDots(2 * dots)
  return [
    ...margin,
    ...escpos.qrFunction(0x41, [0x32, 0]),
    ...escpos.qrFunction(0x43, [dots]),
    ...escpos.qrFunction(0x45, [0x31]),
    ...escpos.qrFunction(0x50, [0x30, ...data]),
    ...escpos.qrFunction(0x51, [0x30]),
    ...margin,
  ]
}
