/** East Asian characters and little pictures take two columns of a printed line. */
const wide =
  /[\u1100-\u115F\u2E80-\u303E\u3040-\u33FF\u3400-\u4DBF\u4E00-\u9FFF\uAC00-\uD7A3\uF900-\uFAFF\uFE30-\uFE4F\uFF00-\uFF60\uFFE0-\uFFE6]|\p{Extended_Pictographic}/u

/** Tamil, Hindi and their neighbours have broad letters, and vowel signs that stand beside them. */
const broad = /[\u0900-\u0DFF\u1000-\u109F\u1780-\u17FF]/

const segmenter = new Intl.Segmenter(undefined, { granularity: 'grapheme' })
const lettersOf = (text: string) => Array.from(segmenter.segment(text), ({ segment }) => segment)

export function columnsOf(text: string): number {
  if (/^[\x20-\x7e]*$/.test(text)) return text.length
  return lettersOf(text).reduce((sum, letter) => sum + columnsOfLetter(letter), 0)
}

function columnsOfLetter(letter: string): number {
  if (wide.test(letter)) return 2
  // Thai vowels and accents above or below a letter take no column of their own.
  const columns = letter.replace(/[\p{Mn}\p{Me}]/gu, '').length || 1
  return broad.test(letter) ? columns + 1 : columns
}

/** Letters of other scripts than Latin, Greek and Cyrillic. */
const foreign = String.raw`[^\s!-\u052F\u1E00-\u1FFF\u2010-\u20CF]`
const stretch = new RegExp(String.raw`\S*${foreign}(?:(?:\S| (?=\S))*${foreign})?\S*|\S+`, 'gu')

/**
 * What is drawn as a whole, with the column where it begins. Words in other scripts stay together, because their letters
 * join and may run from right to left; all others, amounts above all, stand below those that the printer sets itself.
 */
export function stretchesOf(line: string): { text: string; column: number; columns: number }[] {
  return Array.from(line.matchAll(stretch), ({ 0: text, index }) => {
    return { text, column: columnsOf(line.slice(0, index)), columns: columnsOf(text) }
  })
}

/** What stays on one line: a word, or one Chinese letter with the brackets and stops beside it. */
const unbroken = new RegExp(
  String.raw`\s*(?:\p{Ps}*(?:${wide.source})[\p{Pe}\p{Po}\p{M}\u200D]*|(?:(?!${wide.source})\S)+)`,
  'gu',
)

/** Breaks a text between words, and inside one only where it alone is longer than a line. */
export function wrapWords(text: string, columns: number): string[] {
  const lines: string[] = []
  let line = ''
  for (const piece of text.match(unbroken) ?? ['']) {
    if (columnsOf(line + piece) <= columns) {
      line += piece
      continue
    }
    if (line.trim()) lines.push(line)
    const word = piece.trimStart()
    // Rather than fall apart, an indented word moves to the left.
    const indent = lines.length > 0 ? 0 : Math.max(0, columns - columnsOf(word))
    lines.push(...wrapLetters(' '.repeat(indent) + word, columns))
    line = lines.pop()!
  }
  return [...lines, line]
}

/** Breaks a text wherever a line is full. */
function wrapLetters(text: string, columns: number): string[] {
  const lines: string[] = []
  for (const letter of lettersOf(text)) {
    const longer = (lines.at(-1) ?? '') + letter
    if (lines.length > 0 && columnsOf(longer) <= columns) lines[lines.length - 1] = longer
    else lines.push(letter)
  }
  return lines
}
