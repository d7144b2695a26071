import { duplexPair, type Duplex } from 'node:stream'
import { setTimeout as delay } from 'node:timers/promises'
import { PaperFeeder, type Print } from '../../backend/printers/paper'
import { requestReader, type Request } from '../../backend/printers/requests'

/** What sets one model apart from another. Without any of it, a printer answers every request at once. */
export interface Habits {
  /** The network part is ready so many milliseconds before the rest of the printer. */
  wakesAfter?: number
  /** Requests that this model doesn't know. */
  ignores?: readonly (Request | 'done')[]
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
  /** Its line breaks once, after so many bytes. What is on its way by then is lost. */
  breaksAfter?: number
  /** Its network card can't be seen. */
  isRouted?: boolean
}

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
  private readonly requestIn = requestReader()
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
      this.onLine.push(...bytes.subarray(0, this.habits.breaksAfter))
      if (this.habits.breaksAfter !== undefined) {
        this.habits.breaksAfter -= bytes.length
        if (this.habits.breaksAfter <= 0) {
          delete this.habits.breaksAfter
          this.work()
          line.destroy()
        }
      }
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
    const room = (this.habits.room ?? Infinity) - this.taken.length
    for (const byte of this.onLine.splice(0, room)) this.take(byte)
    const printed = this.prints.length
    let done = 0
    while (done < this.taken.length && this.linesLeft > 0 && this.prints.length === printed) {
      this.paper.feed(Uint8Array.of(this.taken[done++]))
    }
    this.taken.splice(0, done)
    const isFull = this.linesLeft === 0 || this.onLine.length > 0
    if (this.habits.pauses && isFull !== this.isPaused) this.say([isFull ? 0x13 : 0x11])
    this.isPaused = isFull
  }

  /** Some requests are answered as they come in, ahead of all that waits to be printed. */
  private take(byte: number) {
    this.taken.push(byte)
    const request = this.requestIn(byte)
    if (!request || !this.knows(request)) return
    if (request === 'status') this.say([this.linesLeft > 0 ? 0x12 : 0x32])
    if (request === 'pulse') this.put({ kind: 'drawer' })
    if (request === 'clear') {
      this.taken.length = 0
      this.paper.clear()
      this.say([0x37, 0x25, 0])
    }
  }

  private knows(request: Request | 'done'): boolean {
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
