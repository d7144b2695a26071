/** Characters that take two columns of a printed line. */
const wide =
  /[\u1100-\u115F\u2E80-\u303E\u3040-\u33FF\u3400-\u4DBF\u4E00-\u9FFF\uAC00-\uD7A3\uF900-\uFAFF\uFE30-\uFE4F\uFF00-\uFF60\uFFE0-\uFFE6]|\p{Extended_Pictographic}/u

const letters = new Intl.Segmenter(undefined, { granularity: 'grapheme' })

export interface PlacedLetter {
  letter: string
  column: number
  columns: number
}

/** The letters of a text with the column where each begins. */
export function placeLetters(text: string): PlacedLetter[] {
  let column = 0
  return Array.from(letters.segment(text), ({ segment }) => {
    const columns = wide.test(segment) ? 2 : withoutMarks(segment).length || 1
    column += columns
    return { letter: segment, column: column - columns, columns }
  })
}

/** Thai vowels and accents above or below a letter take no column of their own. */
const withoutMarks = (letter: string) => letter.replace(/\p{M}/gu, '')

export function columnsOf(text: string): number {
  return /^[\x20-\x7e]*$/.test(text) ? text.length : placeLetters(text).reduce((sum, { columns }) => sum + columns, 0)
}

/** Breaks a text at blanks, and inside a word only where the word alone is longer than a line. */
export function wrapWords(text: string, columns: number): string[] {
  const lines: string[] = []
  let line = ''
  for (const piece of text.match(/\s*\S+/g) ?? ['']) {
    if (columnsOf(line + piece) <= columns) {
      line += piece
      continue
    }
    if (line.trim()) lines.push(line)
    line = ''
    for (const { letter } of placeLetters(lines.length > 0 ? piece.trimStart() : piece)) {
      if (columnsOf(line + letter) > columns) {
        lines.push(line)
        line = ''
      }
      line += letter
    }
  }
  return [...lines, line]
}
