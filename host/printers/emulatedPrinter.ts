import { duplexPair, type Duplex } from 'node:stream'
import { setTimeout as delay } from 'node:timers/promises'
import { PaperFeeder, type Print } from '../../backend/printers/paper'

/** What sets one model apart from another. Without any of it, a printer answers every request at once. */
export interface Habits {
  /** The network part is ready so many milliseconds before the rest of the printer. */
  wakesAfter?: number
  /** Requests that this model doesn't know. */
  ignores?: readonly Request[]
  /** Reports its state by itself, in four bytes that partly look like answers. */
  reports?: boolean
  /** Says with XOFF and XON when it can't take more. */
  pauses?: boolean
  /** So many bytes fit into it. The rest waits on the line, and requests behind it too. */
  room?: number
  /** Hangs up after so many milliseconds without a byte. */
  hangsUpAfter?: number
  /** So often its line breaks as soon as it has begun to print. What it has taken by then it prints. */
  breaksOff?: number
  /** Its network card can't be seen. */
  isRouted?: boolean
}

const requests = {
  status: { start: [0x10, 0x04], length: 3 },
  done: { start: [0x1d, 0x72], length: 3 },
  pulse: { start: [0x10, 0x14, 1], length: 5 },
  clear: { start: [0x10, 0x14, 8], length: 10 },
} as const
type Request = keyof typeof requests

const timeForLine = 20
let printersMade = 0

/** The printers that are switched on, by their addresses. */
export const network = new Map<string, EmulatedPrinter>()

/** A line to the printer at this address, which works without the machine's network and so only by the test's clock. */
export function dial(address: string): Duplex {
  const printer = network.get(address)
  if (!printer) throw new Error(`Nothing answers at ${address}`)
  const [near, far] = duplexPair({ allowHalfOpen: false })
  near.on('close', () => far.destroy())
  far.on('close', () => near.destroy())
  void printer.accept(far)
  return near
}

/**
 * A receipt printer with the habits of real ones, for tests: it serves one connection at a time, keeps what it has
 * taken when that ends, and answers "done" in its turn. The virtual printers on the screen are kinder.
 */
export class EmulatedPrinter {
  readonly prints: Print[] = []
  readonly card: string | null
  private line: Duplex | null = null
  private readonly onLine: number[] = []
  private readonly taken: number[] = []
  private newest: number[] = []
  private linesLeft = Infinity
  private isAwake = false
  private isStuck = false
  private isPaused = false
  private clock?: NodeJS.Timeout
  private readonly paper = new PaperFeeder(
    (print) => this.put(print),
    (answer) => this.knows('done') && this.say(answer),
  )

  constructor(
    readonly address: string,
    private readonly habits: Habits = {},
  ) {
    this.card = habits.isRouted ? null : `card ${++printersMade}`
  }

  get lines(): string[] {
    return this.prints.flatMap((print) => (print.kind === 'line' ? print.runs.map(({ text }) => text).join('') : []))
  }

  get drawerOpenings(): number {
    return this.prints.filter(({ kind }) => kind === 'drawer').length
  }

  switchOn() {
    network.set(this.address, this)
    this.isStuck = false
    this.clock = setInterval(() => this.work(), timeForLine)
    setTimeout(() => {
      this.isAwake = true
      this.report()
    }, this.habits.wakesAfter ?? 0)
  }

  switchOff() {
    network.delete(this.address)
    clearInterval(this.clock)
    this.isAwake = false
    this.onLine.length = 0
    this.taken.length = 0
    this.paper.clear()
    this.line?.destroy()
  }

  /** It still takes connections and bytes, and does nothing with them. */
  hang() {
    this.isStuck = true
    clearInterval(this.clock)
  }

  /** The roll ends after so many lines. */
  loadPaper(lines = Infinity) {
    this.linesLeft = lines
    this.report()
  }

  async accept(line: Duplex) {
    line.on('error', () => {})
    // The end of the connection before may still be on its way.
    await delay(10)
    if (this.line) return void line.destroy()
    this.line = line
    this.isPaused = false
    let idle: NodeJS.Timeout | undefined
    line.on('data', (bytes: Buffer) => {
      this.onLine.push(...bytes)
      clearTimeout(idle)
      if (this.habits.hangsUpAfter) idle = setTimeout(() => line.end(), this.habits.hangsUpAfter)
    })
    line.on('close', () => {
      this.line = null
      // What was sent before an orderly end still arrives.
      if (!line.readableEnded) this.onLine.length = 0
    })
    this.report()
  }

  private work() {
    if (!this.isAwake) return
    while (this.onLine.length > 0 && this.taken.length < (this.habits.room ?? Infinity)) this.take(this.onLine.shift()!)
    const printed = this.prints.length
    while (this.taken.length > 0 && this.linesLeft > 0 && this.prints.length === printed) {
      this.paper.feed(Uint8Array.of(this.taken.shift()!))
    }
    const isFull = this.linesLeft === 0 || this.onLine.length > 0
    if (this.habits.pauses && isFull !== this.isPaused) this.say([isFull ? 0x13 : 0x11])
    this.isPaused = isFull
  }

  /** Some requests are answered as they come in, ahead of all that waits to be printed. */
  private take(byte: number) {
    this.taken.push(byte)
    this.newest = [...this.newest, byte].slice(-10)
    if (this.hasJustCome('status')) this.say([this.linesLeft > 0 ? 0x12 : 0x32])
    if (this.hasJustCome('pulse')) this.put({ kind: 'drawer' })
    if (this.hasJustCome('clear')) {
      this.taken.length = 0
      this.paper.clear()
      this.say([0x37, 0x25, 0])
    }
  }

  private hasJustCome(request: Request): boolean {
    const { start, length } = requests[request]
    const command = this.newest.slice(-length)
    const isWhole = command.length === length && start.every((byte, at) => command[at] === byte)
    if (isWhole) this.newest = []
    return isWhole && this.knows(request)
  }

  private knows(request: Request): boolean {
    return !this.habits.ignores?.includes(request)
  }

  private report() {
    const isOffline = this.linesLeft === 0
    if (this.habits.reports) this.say(isOffline ? [0x18, 0, 0x0c, 0x0f] : [0x10, 0, 0, 0x0f])
  }

  private say(bytes: readonly number[]) {
    if (this.isAwake && !this.isStuck && this.line?.writable) this.line.write(Uint8Array.from(bytes))
  }

  private put(print: Print) {
    this.prints.push(print)
    if (this.line && (this.habits.breaksOff ?? 0) > 0) {
      this.habits.breaksOff!--
      this.line.destroy()
    }
    if (print.kind === 'line' && --this.linesLeft === 0) this.report()
  }
}
