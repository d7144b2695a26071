/*
 * Turns a stream of printer commands into a list of prints. `feed` collects bytes and has `step`
 * carry out one command after another; text gathers in runs until a line feed or another command
 * ends the line. Alignment, area, style and code page stay in force until a command changes them,
 * and each print takes a copy of its placing along. Prints leave through one callback and replies
 * to the sender through the other.
 */
import CodepageEncoder from '@point-of-sale/codepage-encoder'
import { modulesOf } from './qrCode'

/** What stands on the paper of a virtual printer, in the order in which it came out. */
export type Print =
  | (Placed & { kind: 'line'; runs: Run[] })
  | (Placed & { kind: 'picture'; bytesPerRow: number; bits: string })
  | (Placed & { kind: 'qr'; content: string; dots: number })
  | { kind: 'feed'; dots: number }
  | { kind: 'cut' }
  | { kind: 'drawer' }

interface Placed {
  align: 'left' | 'center' | 'right'
  /** Width of the printed area in dots. */
  area: number
}
export interface Run {
  text: string
  bold: boolean
  underline: boolean
  width: number
  height: number
}

const ESC = 0x1b
const GS = 0x1d
const FS = 0x1c
const LF = 0x0a

const wholePaper: Placed = { align: 'left', area: 576 }
const thaiPage = 21
/** What the numbers of all other pages mean differs by region. */
const others = CodepageEncoder.getCodepoints('cp437', true)
const thai = CodepageEncoder.getCodepoints('thai11', true)

/**
 * Reads the bytes of a real printer and puts them on paper. Bytes may arrive cut anywhere; what is not yet a whole
 * command waits for the rest.
 */
export class PaperFeeder {
  private waiting: number[] = []
  private place: Placed = wholePaper
  private style = { bold: false, underline: false, width: 1, height: 1 }
  private codePage = 0
  private runs: Run[] = []
  private qr = { content: '', dots: 3 }

  constructor(
    private readonly out: (print: Print) => void,
    private readonly answer: (bytes: readonly number[]) => void,
  ) {}

  feed(bytes: Uint8Array) {
    for (const byte of bytes) this.waiting.push(byte)
    let at = 0
    while (at < this.waiting.length) {
      const length = this.step(at)
      // The unfinished command stays at the front of the queue and is read again from its first
      // byte at the next feed. It has had no effect so far, so nothing happens twice.
      if (length === null) break
      at += length
    }
    this.waiting.splice(0, at)
  }

  /**
   * Drops the unfinished command and line but keeps the style and placing, whereas `reset` does
   * the reverse.
   */
  clear() {
    this.waiting = []
    this.runs = []
  }

  /** Does the command at this place; gives its length, or null while bytes of it are missing. */
  private step(at: number): number | null {
    const code = this.waiting[at]
    if (code === LF) return (this.endLine(), 1)
    if (code >= 0x20) return (this.write(code), 1)
    // Eight bytes hold the longest header, that of a picture. Near the end of the queue there may
    // be fewer, so values read from here can be undefined until `take` has checked the length.
    const command = this.waiting.slice(at, at + 8)
    const take = (length: number, run: () => void) => {
      if (command.length < length) return null
      run()
      return length
    }
    if (code === ESC) {
      const value = command[2]
      switch (command[1]) {
        case undefined:
          return null
        case 0x40:
          return take(2, () => this.reset())
        case 0x74:
          return take(3, () => (this.codePage = value))
        case 0x61: {
          // Takes the number itself or its digit as a character: 1 and 49 both give center.
          const align = (['left', 'center', 'right'] as const)[value % 48] ?? 'left'
          return take(3, () => (this.place = { ...this.place, align }))
        }
        case 0x45:
          return take(3, () => (this.style.bold = (value & 1) === 1))
        case 0x2d:
          return take(3, () => (this.style.underline = value % 48 > 0))
        case 0x4a:
          // A line that was begun comes out before the feed, but no empty one is added.
          return take(3, () => (this.endLine(false), this.out({ kind: 'feed', dots: value })))
        case 0x70:
          return take(5, () => this.out({ kind: 'drawer' }))
        default:
          return take(3, () => {})
      }
    }
    if (code === GS) {
      switch (command[1]) {
        case undefined:
          return null
        case 0x21:
          return take(3, () =>
            Object.assign(this.style, { width: (command[2] >> 4) + 1, height: (command[2] & 7) + 1 }),
          )
        case 0x56:
          // From 65 on, one more byte belongs to the command; left behind, it would be read as the
          // next one.
          return take(command[2] >= 65 ? 4 : 3, () => (this.endLine(false), this.out({ kind: 'cut' })))
        case 0x57:
          // The low byte comes first: 34 and 2 make 34 + 512 = 546 dots.
          return take(4, () => (this.place = { ...this.place, area: command[2] + (command[3] << 8) }))
        case 0x72:
          return take(3, () => this.answer([0x00]))
        case 0x76:
          return this.picture(at, command)
        case 0x28:
          return this.qrCode(at, command)
        default:
          return take(3, () => {})
      }
    }
    // Any other control byte is skipped alone, so the reader moves on with every step.
    return code === FS ? take(2, () => {}) : 1
  }

  private picture(at: number, command: number[]): number | null {
    if (command.length < 8) return null
    const bytesPerRow = command[4] + (command[5] << 8)
    // Bytes per row times rows: 48 by 24 are 1152 bytes, and with the header 1160 have to arrive
    // before anything is printed.
    const size = bytesPerRow * (command[6] + (command[7] << 8))
    if (this.waiting.length < at + 8 + size) return null
    const bits = Buffer.from(this.waiting.slice(at + 8, at + 8 + size)).toString('base64')
    this.endLine(false)
    this.out({ kind: 'picture', ...this.place, bytesPerRow, bits })
    return 8 + size
  }

  private qrCode(at: number, command: number[]): number | null {
    if (command.length < 5) return null
    const size = command[3] + (command[4] << 8)
    if (this.waiting.length < at + 5 + size) return null
    // The size counts from here on. Function 67 sets the dots per module, 80 stores the content
    // and 81 prints what is stored, so a code takes several commands.
    const [, fn, ...data] = this.waiting.slice(at + 5, at + 5 + size)
    if (fn === 67) this.qr.dots = data[0]
    if (fn === 80) this.qr.content = Buffer.from(data.slice(1)).toString('utf8')
    // 29 modules of 13 dots take 377 and fit into 384; with 14 dots they would take 406, and no
    // code comes out.
    const isOnPaper = modulesOf(this.qr.content).size * this.qr.dots <= this.place.area
    if (fn === 81 && isOnPaper) this.out({ kind: 'qr', ...this.place, ...this.qr })
    return 5 + size
  }

  private write(code: number) {
    const letter = String.fromCodePoint((this.codePage === thaiPage ? thai : others)[code] ?? 0xfffd)
    const last = this.runs.at(-1)
    if (last && sameStyle(last, this.style)) last.text += letter
    else this.runs.push({ text: letter, ...this.style })
  }

  private endLine(evenWhenEmpty = true) {
    if (this.runs.length > 0 || evenWhenEmpty) this.out({ kind: 'line', ...this.place, runs: this.runs })
    // A new array, since the print just handed out keeps the old one.
    this.runs = []
  }

  private reset() {
    this.place = wholePaper
    this.style = { bold: false, underline: false, width: 1, height: 1 }
    this.codePage = 0
  }
}

function sameStyle(run: Run, style: Omit<Run, 'text'>): boolean {
  // Goes by the keys of the style, so the text of the run doesn't count.
  return (Object.keys(style) as (keyof typeof style)[]).every((key) => run[key] === style[key])
}
