/** Wrapping of table cells and item lines. East Asian characters take two columns, every other one. */

const wideCharacter = /[\u3040-\u30FF\u3400-\u4DBF\u4E00-\u9FFF\uF900-\uFAFF\uFF66-\uFF9F]/

/** Takes the second column of a wide character while lines are cut; never reaches paper. */
const SECOND_COLUMN = '\uE000'

export function checkIsChineseChar(text: string): boolean {
  return wideCharacter.test(text)
}

/** Cuts a text into lines of exactly `width` columns, the last one filled with blanks. */
function cutIntoLines(text: string, width: number): string[] {
  const marked = Array.from(text, (letter) => (wideCharacter.test(letter) ? letter + SECOND_COLUMN : letter)).join('')
  const count = Math.ceil(marked.length / width)
  const padded = marked.padEnd(count * width)
  return Array.from({ length: count }, (_, line) =>
    padded.slice(line * width, (line + 1) * width).replaceAll(SECOND_COLUMN, ''),
  )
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

/** One flexible table cell; cells after it stand on its last line. */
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
  /** "R": the side text stands before the name. */
  itemAlignment: 'L' | 'R'
}

/** One item of the old receipt layouts; every line that another follows ends with a line end. */
export function wrapItemLine(text: string, { width, indent, fontTag, side, strikeTag, itemAlignment }: ItemLine): string {
  const tags = fontTag + strikeTag
  const [first = ' '.repeat(width), ...more] = cutIntoLines(text, width)
  if (more.length === 0) return itemAlignment === 'R' ? `${side}${tags}${first}\n` : `${tags}${first} ${side}`
  const firstLine = itemAlignment === 'R' ? `${side}${tags}${first}\n` : `${tags}${first} ${side}\n`
  const indentation = itemAlignment === 'R' ? ' '.repeat(indent) : ''
  return firstLine + more.map((line) => `${tags}${indentation}${line}\n`).join('')
}
