/** One line of a slip's markup, taken apart. A tag counts for the whole line, wherever it stands in it. */
export interface MarkupLine {
  text: string
  /** What `{<>}` pushes to the right edge. */
  rightText: string | null
  width: number
  height: number
  bold: boolean
  underline: boolean
  align: 'left' | 'center' | 'right'
  qr: { content: string; size: number } | null
}

const tag = /\{(B|U|H1|H2|H3|C|R|<>)\}/g
const qrCode = /\{QR\[(.*):(\d+)\]\}/s
const anyTag = /\{(?=(B|U|H1|H2|H3|C|R|<>)\}|QR\[)/g

/** Replaces a brace in a guest's note or a dish's name, which must not be read as a tag. */
const plainBrace = '\uE07B'

/** Signs that keyboards and number formats set by themselves, and what every printer has for them. */
const plainSigns: readonly (readonly [RegExp, string])[] = [
  [/[\u2018-\u201B\u2032]/g, "'"],
  [/[\u201C-\u201F\u2033]/g, '"'],
  [/[\u2010-\u2015\u2212]/g, '-'],
  [/\u2026/g, '...'],
  [/[\u00A0\u2002-\u200A\u202F]/g, ' '],
]

/** Text from records must not act as markup: a note "{QR[…]}" prints as it was typed. */
export function plainText(text: unknown): string {
  const inPlainSigns = plainSigns.reduce((plain, [sign, ours]) => plain.replace(sign, ours), String(text ?? ''))
  return inPlainSigns.replace(anyTag, plainBrace)
}

const typeSizes: Record<string, { width: number; height: number }> = {
  H1: { width: 2, height: 3 },
  H2: { width: 1, height: 2 },
  H3: { width: 2, height: 2 },
}

export function readMarkup(markup: string): MarkupLine[] {
  const lines = markup.split('\n')
  if (lines.at(-1) === '') lines.pop()
  return lines.map(readLine)
}

function readLine(line: string): MarkupLine {
  const qr = qrCode.exec(line)
  const rest = qr ? line.replace(qr[0], '') : line
  const tags = new Set([...rest.matchAll(tag)].map((match) => match[1]))
  const size = typeSizes[['H1', 'H3', 'H2'].find((name) => tags.has(name)) ?? ''] ?? { width: 1, height: 1 }
  const [text, rightText] = rest.split('{<>}').map(printable)
  const align = tags.has('C') ? 'center' : tags.has('R') ? 'right' : 'left'
  return {
    // Blanks at the ends would move a centred text off the middle.
    text: align === 'left' ? text : text.trim(),
    rightText: rightText ?? null,
    ...size,
    bold: tags.has('B'),
    underline: tags.has('U'),
    align,
    qr: qr && { content: qr[1], size: Number(qr[2]) },
  }
}

/** Control characters in a guest's text would be commands to the printer. */
function printable(text: string): string {
  return text
    .replace(tag, '')
    .replaceAll(plainBrace, '{')
    .replace(/\p{Cc}/gu, ' ')
}
