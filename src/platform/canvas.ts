import { fetchService } from './host'

/** Pixels, four bytes each, row by row. */
export interface Pixels {
  width: number
  height: number
  data: Uint8ClampedArray
}

export interface LetterBox {
  letter: string
  x: number
  width: number
}

export interface LetterStyle {
  /** Height of a row and of the letters in it, in dots. */
  rowHeight: number
  letterHeight: number
  /** How much wider than high the letters are drawn. */
  stretch: number
  bold: boolean
  underline: boolean
}

/** Draws letters black on white, each centred in its own box, for printers that don't have them. */
export function drawLetters(boxes: readonly LetterBox[], width: number, style: LetterStyle): Pixels {
  const context = blankSheet(width, style.rowHeight)
  const family = '"Noto Sans Mono CJK SC", "Noto Sans Thai", monospace'
  context.font = `${style.bold ? 700 : 500} ${style.letterHeight}px ${family}`
  context.textAlign = 'center'
  context.textBaseline = 'middle'
  for (const box of boxes) {
    context.save()
    context.translate(box.x + box.width / 2, style.letterHeight / 2)
    context.scale(style.stretch, 1)
    context.fillText(box.letter, 0, 0, box.width / style.stretch)
    context.restore()
    if (style.underline && box.letter.trim()) context.fillRect(box.x, style.rowHeight - 3, box.width, 2)
  }
  return context.getImageData(0, 0, width, style.rowHeight)
}

/** Reads a picture of the image store and makes it no wider than the paper. */
export async function loadPicture(address: string, maxWidth: number, timeout: number): Promise<Pixels> {
  // A copy from the browser's cache will do, and is there without a network too.
  const response = await fetchService(address, { cache: 'force-cache', signal: AbortSignal.timeout(timeout) })
  if (!response.ok) throw new Error(`Picture ${address}: ${response.status}`)
  const picture = await readPicture(await response.blob())
  const scale = Math.min(1, maxWidth / picture.width)
  const [width, height] = [picture.width, picture.height].map((side) => Math.max(1, Math.round(side * scale)))
  const context = blankSheet(width, height)
  context.drawImage(picture, 0, 0, width, height)
  return context.getImageData(0, 0, width, height)
}

/** An image element reads drawings (SVG) too. */
async function readPicture(file: Blob): Promise<HTMLImageElement> {
  const picture = new Image()
  picture.src = URL.createObjectURL(file)
  try {
    await picture.decode()
    return picture
  } finally {
    URL.revokeObjectURL(picture.src)
  }
}

function blankSheet(width: number, height: number): CanvasRenderingContext2D {
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  context.fillStyle = '#fff'
  context.fillRect(0, 0, width, height)
  context.fillStyle = '#000'
  return context
}
