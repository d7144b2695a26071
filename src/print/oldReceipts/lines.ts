import { PrintConstants } from '../../common/printConstants'
import {
  getInstructionFontType,
  getItemFontType,
  getPrinterWith,
  setInstructionFont,
  setItemFont,
  type PaperWidth,
} from '../markupTags'
import type { OldUserDetails } from './records'

/** Everything that the layouts need to know about fonts and widths. */
export interface Page {
  width: PaperWidth
  isNarrow: boolean
  itemFont: string
  instructionFont: string
  itemTag: string
  instructionTag: string
  rule: string
}

export function pageFor(user: OldUserDetails | null, width: PaperWidth): Page {
  const itemFont = getItemFontType(user)
  const instructionFont = getInstructionFontType(user)
  return {
    width,
    isNarrow: Number(width) === PrintConstants.k_pwidth_48MM,
    itemFont,
    instructionFont,
    itemTag: setItemFont(itemFont),
    instructionTag: setInstructionFont(instructionFont),
    rule: `${'-'.repeat(Math.floor(getPrinterWith(itemFont, width)) - 2)}\n`,
  }
}

export { plainText as textOf } from '../escpos/markup'

export const hasText = (value: unknown): boolean => value != null && value !== ''

/** Rows as the layouts list them: each with its condition, or without one. */
export function rows(...parts: (string | false)[]): string {
  return parts.filter((part) => part !== false).join('')
}

/** Sets wrapped lines below each other; the last one keeps the end it has. */
export function joinLines(lines: readonly string[]): string {
  return lines.map((line, index) => (index < lines.length - 1 && !line.endsWith('\n') ? `${line}\n` : line)).join('')
}

/** Cuts a text into pieces; a line break in it also ends one. */
export function breakIntoChunks(text: string, size: number, prefix: string): string {
  const pieces = text.match(new RegExp(`.{1,${size}}`, 'g')) ?? []
  return pieces.map((piece) => piece.trim()).join(`\n${prefix}`)
}
