import QRCode from 'qrcode'

export interface Modules {
  size: number
  data: ArrayLike<number>
}

/** A code as many printers encode it: all of it as bytes, without shorter forms for digits. */
export function modulesOf(content: string): Modules {
  try {
    const data = new TextEncoder().encode(content || ' ')
    return QRCode.create([{ data, mode: 'byte' }], { errorCorrectionLevel: 'M' }).modules
  } catch {
    return crossedSquare
  }
}

const edge = 25

/** Stands for what is too long for a code. */
const crossedSquare: Modules = {
  size: edge,
  data: Array.from({ length: edge * edge }, (_, at) => {
    const [x, y] = [at % edge, Math.floor(at / edge)]
    return Number(x === y || x + y === edge - 1 || x % (edge - 1) === 0 || y % (edge - 1) === 0)
  }),
}
