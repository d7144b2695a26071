import { fetchService } from './host'

/** Pixels, four bytes each, row by row. */
export interface Pixels {
  width: number
  height: number
  data: Uint8ClampedArray
}

/** A stretch of text and its place on the line, in dots as for type of normal size. */
export interface PlacedText {
  text: string
  x: number
  room: number
}

export interface TextStyle {
  /** Size of the type as multiples of the normal one. */
  width: number
  height: number
  bold: boolean
  underline: boolean
}

const letterHeight = 24

/** Draws a line of text black on white, for printers that lack its letters: each stretch as a whole, fitted to its room. */
export function drawText(stretches: readonly PlacedText[], lineWidth: number, style: TextStyle): Pixels {
  const { width, height, bold, underline } = style
  const baseline = 2 * letterHeight
  const context = blankSheet(lineWidth * width, 2 * baseline * height)
  context.scale(width, height)
  context.font = `${bold ? 700 : 500} ${letterHeight}px monospace`

  // How far letters reach differs from font to font, and none may lose its accents or its tail.
  let [ascent, descent] = [21, 9]
  for (const { text, x, room } of stretches) {
    const size = context.measureText(text)
    const overhang = Math.max(0, size.actualBoundingBoxLeft)
    context.fillText(text, x + overhang, baseline, room - overhang)
    ascent = Math.max(ascent, Math.ceil(size.actualBoundingBoxAscent))
    descent = Math.max(descent, Math.ceil(size.actualBoundingBoxDescent))
  }
  if (underline) for (const { x, room } of stretches) context.fillRect(x, baseline + descent - 3, room, 2 / height)
  return context.getImageData(0, (baseline - ascent) * height, lineWidth * width, (ascent + descent) * height)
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
