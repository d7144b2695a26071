import { escpos } from './commands'

/** Pixels as a canvas gives them: four bytes each, row by row. */
export interface Picture {
  width: number
  height: number
  data: Uint8ClampedArray
}

/** One bit a dot, as printers take it. Grey areas become patterns of dots (Atkinson's way keeps logos crisp). */
export function printPicture({ width, height, data }: Picture): number[] {
  const grey = Float32Array.from({ length: width * height }, (_, dot) => {
    const [red, green, blue, alpha] = data.subarray(dot * 4, dot * 4 + 4)
    const shade = 0.299 * red + 0.587 * green + 0.114 * blue
    return 255 - ((255 - shade) * alpha) / 255
  })
  const bytesPerRow = Math.ceil(width / 8)
  const bits = new Uint8Array(bytesPerRow * height)
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const at = y * width + x
      const isBlack = grey[at] < 128
      if (isBlack) bits[y * bytesPerRow + (x >> 3)] |= 128 >> (x & 7)
      const error = (grey[at] - (isBlack ? 0 : 255)) / 8
      for (const [right, down] of neighbours) {
        if (x + right >= 0 && x + right < width && y + down < height) grey[at + down * width + right] += error
      }
    }
  }
  return inBands(bits, bytesPerRow, height)
}

const neighbours = [[1, 0], [2, 0], [-1, 1], [0, 1], [1, 1], [0, 2]] as const

/** Small printers hold only part of a picture at a time. */
const ROWS_PER_BAND = 240

function inBands(bits: Uint8Array, bytesPerRow: number, height: number): number[] {
  const bytes: number[] = []
  for (let row = 0; row < height; row += ROWS_PER_BAND) {
    const rows = Math.min(ROWS_PER_BAND, height - row)
    bytes.push(...escpos.raster(bytesPerRow, rows))
    for (const byte of bits.subarray(row * bytesPerRow, (row + rows) * bytesPerRow)) bytes.push(byte)
  }
  return bytes
}
