import { escpos, largestPicture } from '../../common/escpos'

/** Pixels as a canvas gives them: four bytes each, row by row. */
export interface Picture {
  width: number
  height: number
  data: Uint8ClampedArray
}

/** One bit a dot, as printers take it. Shades become patterns of dots (Atkinson's way keeps logos crisp). */
export function printPicture(picture: Picture): number[] {
  const { width, height } = picture
  const grey = greyOf(picture)
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const at = y * width + x
      const error = (grey[at] - (grey[at] < 128 ? 0 : 255)) / 8
      for (const [right, down] of neighbours) {
        if (x + right >= 0 && x + right < width && y + down < height) grey[at + down * width + right] += error
      }
    }
  }
  return inBands(grey, picture)
}

/**
 * For text: every dot is black or white, because patterns would make the edges of letters rough. The fine strokes of plain
 * letters must not break, and those of bold ones must not run together.
 */
export const printLetters = (picture: Picture, bold: boolean): number[] =>
  inBands(greyOf(picture), picture, bold ? 80 : 160)

function greyOf({ width, height, data }: Picture): Float32Array {
  const grey = new Float32Array(width * height)
  for (let at = 0, byte = 0; at < grey.length; at++, byte += 4) {
    const shade = 0.299 * data[byte] + 0.587 * data[byte + 1] + 0.114 * data[byte + 2]
    grey[at] = 255 - ((255 - shade) * data[byte + 3]) / 255
  }
  return grey
}

const neighbours = [
  [1, 0],
  [2, 0],
  [-1, 1],
  [0, 1],
  [1, 1],
  [0, 2],
] as const

function inBands(grey: Float32Array, { width, height }: Picture, white = 128): number[] {
  const bytesPerRow = Math.ceil(width / 8)
  const bits = new Uint8Array(bytesPerRow * height)
  grey.forEach((shade, at) => {
    const x = at % width
    if (shade < white) bits[((at - x) / width) * bytesPerRow + (x >> 3)] |= 128 >> (x & 7)
  })
  const bytes: number[] = []
  for (let row = 0; row < height; row += largestPicture.rows) {
    const rows = Math.min(largestPicture.rows, height - row)
    bytes.push(...escpos.raster(bytesPerRow, rows), ...bits.subarray(row * bytesPerRow, (row + rows) * bytesPerRow))
  }
  return bytes
}
