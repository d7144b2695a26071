import { PrintConstants } from '../common/printConstants'
import { columnsOf, wrapWords } from './escpos/columns'

/**
 * Cuts a text into lines of `width` columns, filled up with blanks. A line also ends at a break that staff have typed. Words
 * and numbers stay whole: of "12x Egg" a cook would read "2x Egg" on the next line.
 */
function cutIntoLines(text: string, width: number): string[] {
  const lines = text
    .split('\n')
    .filter(Boolean)
    .flatMap((line) => wrapWords(line, width))
  return lines.map((line) => line + ' '.repeat(Math.max(0, width - columnsOf(line))))
}

export interface CellPlace {
  /** Columns of the cell itself. */
  width: number
  /** Column at which it begins. */
  start: number
  /** Columns that the other cells of the row take. */
  fixedWidth: number
  /** Gap that continuation lines begin with. */
  prefix: string
}

/** Wraps the text of a cell without a fixed width. The cells after it stand on its last line. */
export function wrapTableCell(text: string, fontTag: string, { width, start, fixedWidth, prefix }: CellPlace): string {
  const lines = cutIntoLines(text, width)
  if (lines.length === 0) return fontTag
  const left = ' '.repeat(start)
  const right = ' '.repeat(Math.max(0, fixedWidth - start))
  return lines
    .map((line, index) => {
      const isLast = index === lines.length - 1
      const indent = index === 0 ? '' : prefix + left
      return fontTag + indent + line + (isLast ? '' : `${right}\n`)
    })
    .join('')
}

export interface ItemLine {
  width: number
  indent: number
  fontTag: string
  /** Quantity or amount columns beside the name. */
  side: string
  strikeTag: string
  itemAlignment: ItemAlignment
}

/** On the right: the side text stands before the name. */
export type ItemAlignment = typeof PrintConstants.k_item_left_align | typeof PrintConstants.k_item_right_align

/** One item of the old receipt layouts; every line that another follows ends with a line end. */
export function wrapItemLine(text: string, item: ItemLine): string {
  const { width, indent, fontTag, side, strikeTag, itemAlignment } = item
  const tags = fontTag + strikeTag
  const [first = ' '.repeat(width), ...more] = cutIntoLines(text, width)
  const isSideFirst = itemAlignment === PrintConstants.k_item_right_align
  if (more.length === 0) return isSideFirst ? `${side}${tags}${first}\n` : `${tags}${first} ${side}`
  const firstLine = isSideFirst ? `${side}${tags}${first}\n` : `${tags}${first} ${side}\n`
  const indentation = isSideFirst ? ' '.repeat(indent) : ''
  return firstLine + more.map((line) => `${tags}${indentation}${line}\n`).join('')
}
