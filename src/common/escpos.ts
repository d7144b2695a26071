/** The ESC/POS commands that the system speaks, as bytes. The virtual printers read the same ones. */
const ESC = 0x1b
const GS = 0x1d
const DLE = 0x10

/** The largest picture that is sent at once: the widest paper, and no more rows than small printers hold. */
export const largestPicture = { bytesPerRow: 72, rows: 240 } as const

const word = (value: number) => [value & 0xff, value >> 8]

export const escpos = {
  initialize: [ESC, 0x40],
  /** Leaves the multi-byte modes of printers sold in Asia, where codes above 127 are read in pairs. */
  singleByteText: [0x1c, 0x2e],
  codePage: (number: number) => [ESC, 0x74, number],
  align: (alignment: 'left' | 'center' | 'right') => [ESC, 0x61, { left: 0, center: 1, right: 2 }[alignment]],
  /** Width of the printed area: an 80 mm printer then centres a narrow slip within itself. */
  areaWidth: (dots: number) => [GS, 0x57, ...word(dots)],
  bold: (on: boolean) => [ESC, 0x45, on ? 1 : 0],
  underline: (on: boolean) => [ESC, 0x2d, on ? 1 : 0],
  /** Type size as multiples of the normal character, 1 to 8 each way. */
  size: (width: number, height: number) => [GS, 0x21, ((width - 1) << 4) | (height - 1)],
  feedDots: (dots: number) => [ESC, 0x4a, dots],
  /** Feeds the last line past the knife, then cuts. */
  cut: [GS, 0x56, 0x41, 0],
  kickDrawer: [ESC, 0x70, 0, 25, 250],
  /** Opens the drawer ahead of all that waits to be printed, even without paper. Not every model knows it. */
  kickDrawerNow: [DLE, 0x14, 1, 0, 1],
  /** One bit a dot, rows of whole bytes, 1 is black. */
  raster: (bytesPerRow: number, rows: number) => [GS, 0x76, 0x30, 0, ...word(bytesPerRow), ...word(rows)],
  qrFunction: (fn: number, data: readonly number[]) => [GS, 0x28, 0x6b, ...word(data.length + 2), 0x31, fn, ...data],
  /** Answered at once, even while printing: 2 offline causes, 4 paper. */
  askStatus: (kind: 2 | 4) => [DLE, 0x04, kind],
  /** Answered when everything before it has been printed. */
  askWhenDone: [GS, 0x72, 1],
  /**
   * After a line has broken, its printer may still wait for the end of a command. Zeros end any without harm: sizes first,
   * then white dots for a picture. A printer that waits for nothing ignores them.
   */
  endOfSizes: Array<number>(8).fill(0),
  endOfPicture: Array<number>(largestPicture.bytesPerRow * largestPicture.rows).fill(0),
  /** Throws away what has not been printed yet. */
  clearBuffer: [DLE, 0x14, 8, 1, 3, 20, 1, 6, 2, 8],
} as const
