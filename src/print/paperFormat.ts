import { drawLetters } from '../platform/canvas'
import { placeLetters } from './escpos/columns'
import { DOTS_PER_COLUMN, type PaperFormat } from './escpos/encodeMarkup'
import { getPrinterWith, PAPER_80, type PaperWidth } from './markupTags'

const LETTER_HEIGHT = 24
const LINE_GAP = 6
const MOST_COLUMNS = getPrinterWith('s', PAPER_80)

/** How much fits on the paper, and how letters are drawn that its printer lacks. Labels are narrower than any paper. */
export function formatOf(paperWidth: PaperWidth, thai: boolean): PaperFormat {
  return {
    columns: Math.min(Math.floor(getPrinterWith('s', paperWidth)) || MOST_COLUMNS, MOST_COLUMNS),
    thai,
    drawText(text, { width, height, bold, underline }) {
      const dots = DOTS_PER_COLUMN * width
      const boxes = placeLetters(text).map(({ letter, column, columns }) => ({
        letter,
        x: column * dots,
        width: columns * dots,
      }))
      const last = boxes.at(-1)!
      const letterHeight = LETTER_HEIGHT * height
      const style = { rowHeight: letterHeight + LINE_GAP, letterHeight, stretch: width / height, bold, underline }
      return drawLetters(boxes, last.x + last.width, style)
    },
  }
}
