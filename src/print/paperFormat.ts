import { PrintConstants } from '../common/printConstants'
import { drawLetters } from '../platform/canvas'
import { placeLetters } from './escpos/columns'
import { dotsPerColumn, type PaperFormat } from './escpos/encodeMarkup'
import { getPrinterWith, type PaperWidth } from './markupTags'

const normalHeight = 24
const lineGap = 6
const mostColumns = PrintConstants.PRINTING_SIZE_80_MM

/**
 * The characters that fit on a line of this paper, and a way to draw letters that the printer lacks. Labels are
 * narrower than any paper.
 */
export function formatOf(paperWidth: PaperWidth, thai: boolean): PaperFormat {
  return {
    columns: Math.min(Math.floor(getPrinterWith(PrintConstants.k_small_font, paperWidth)) || mostColumns, mostColumns),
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
