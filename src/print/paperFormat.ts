import { PrintConstants } from '../common/printConstants'
import { drawText } from '../platform/canvas'
import { columnsOf, stretchesOf } from './escpos/columns'
import { dotsPerColumn, type PaperFormat } from './escpos/encodeMarkup'
import { getPrinterWith, type PaperWidth } from './markupTags'

const mostColumns = PrintConstants.PRINTING_SIZE_80_MM

/**
 * The characters that fit on a line of this paper, and a way to draw letters that the printer lacks. Labels are
 * narrower than any paper.
 */
export function formatOf(paperWidth: PaperWidth, thai: boolean): PaperFormat {
  return {
    columns: Math.min(Math.floor(getPrinterWith(PrintConstants.k_small_font, paperWidth)) || mostColumns, mostColumns),
    thai,
    drawText(text, style) {
      const stretches = stretchesOf(text).map(({ text, column, columns }) => {
        return { text, x: column * dotsPerColumn, room: columns * dotsPerColumn }
      })
      return drawText(stretches, columnsOf(text) * dotsPerColumn, style)
    },
  }
}
