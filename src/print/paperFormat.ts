import { drawLetters } from '../platform/canvas'
import { placeLetters } from './escpos/columns'
import { dotsPerColumn, type PaperFormat } from './escpos/encodeMarkup'
import { getPrinterWith, paper80, type PaperWidth } from './markupTags'

const normalHeight = 24
const lineGap = 6
const mostColumns = getPrinterWith('s', paper80)

/** How much fits on the paper, and how letters are drawn that its printer lacks. Labels are narrower than any paper. */
export function formatOf(paperWidth: PaperWidth, thai: boolean): PaperFormat {
  return {
    columns: Math.min(Math.floor(getPrinterWith('s', paperWidth)) || mostColumns, mostColumns),
    thai,
    drawText(text, { width, height, bold, underline }) {
      const dots = dotsPerColumn * width
      const boxes = placeLetters(text).map(({ letter, column, columns }) => ({
        letter,
        x: column * dots,
        width: columns * dots,
      }))
      const last = boxes.at(-1)!
      const letterHeight = normalHeight * height
      const style = { rowHeight: letterHeight + lineGap, letterHeight, stretch: width / height, bold, underline }
      return drawLetters(boxes, last.x + last.width, style)
    },
  }
}
