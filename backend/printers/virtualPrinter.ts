import { createServer, type Server, type Socket } from 'node:net'
import { escpos } from '../../src/common/escpos'
import { PaperFeeder, type Print } from './paper'

/** What can be wrong with a printer; the page switches it, tests too. */
export type Fault = 'none' | 'off' | 'jam' | 'paper' | 'slow'

const keptPrints = 1500
const slowBytesPerTick = 24
const tick = 50

const offlineCause: Record<Fault, number> = { none: 0x12, slow: 0x12, off: 0x12, jam: 0x52, paper: 0x32 }

/** An ESC/POS printer made of paper on a screen: takes the bytes of a real one and answers its status requests. */
export class VirtualPrinter {
  readonly prints: Print[] = []
  fault: Fault = 'none'
  private server: Server | null = null
  private readonly sockets = new Set<Socket>()
  private readonly buffer: { socket: Socket; bytes: Buffer }[] = []
  private readonly feeders = new Map<Socket, PaperFeeder>()
  private readonly clock = setInterval(() => this.fault === 'slow' && this.work(), tick)

  constructor(
    readonly name: string,
    readonly port: number,
    private readonly onPrint: (printer: VirtualPrinter, print: Print) => void = () => {},
  ) {}

  async start() {
    const server = createServer((socket) => this.accept(socket))
    await new Promise<void>((resolve, reject) => {
      server.once('error', reject)
      server.listen(this.port, '127.0.0.1', resolve)
    })
    this.server = server
  }

  async setFault(fault: Fault) {
    const wasOff = this.fault === 'off'
    this.fault = fault
    if (fault === 'off' && !wasOff) this.switchOff()
    if (fault !== 'off' && wasOff) await this.start()
    if (fault === 'none') this.work()
  }

  async close() {
    clearInterval(this.clock)
    this.switchOff()
  }

  private switchOff() {
    this.server?.close()
    for (const socket of this.sockets) socket.destroy()
    this.buffer.length = 0
  }

  private accept(socket: Socket) {
    this.sockets.add(socket)
    const feeder = new PaperFeeder(
      (print) => this.put(print),
      (answer) => socket.writable && socket.write(Uint8Array.from(answer)),
    )
    this.feeders.set(socket, feeder)
    socket.on('data', (bytes) => this.take(socket, bytes))
    socket.on('error', () => {})
    socket.on('close', () => {
      this.sockets.delete(socket)
      // What a printer has taken over it prints, also after the line was closed.
      if (!this.buffer.some((part) => part.socket === socket)) this.feeders.delete(socket)
    })
  }

  private take(socket: Socket, bytes: Buffer) {
    const rest = this.answerAtOnce(socket, bytes)
    if (rest.length === 0) return
    this.buffer.push({ socket, bytes: rest })
    this.work()
  }

  /** Status requests, the drawer and the clearing of the buffer overtake everything that waits to be printed. */
  private answerAtOnce(socket: Socket, bytes: Buffer): Buffer {
    let rest = bytes
    for (;;) {
      if (startsWith(rest, escpos.askStatus(2).slice(0, 2)) && rest.length >= 3) {
        const isPaperQuestion = rest[2] === 4
        const answer = isPaperQuestion ? (this.fault === 'paper' ? 0x72 : 0x12) : offlineCause[this.fault]
        const send = () => socket.writable && socket.write(Uint8Array.of(answer))
        if (this.fault === 'slow') setTimeout(send, 300)
        else send()
        rest = rest.subarray(3)
      } else if (startsWith(rest, escpos.kickDrawerNow)) {
        this.put({ kind: 'drawer' })
        rest = rest.subarray(escpos.kickDrawerNow.length)
      } else if (startsWith(rest, escpos.clearBuffer)) {
        this.buffer.length = 0
        for (const feeder of this.feeders.values()) feeder.clear()
        socket.write(Uint8Array.of(0x37, 0x25, 0))
        rest = rest.subarray(escpos.clearBuffer.length)
      } else {
        return rest
      }
    }
  }

  private work() {
    while (this.buffer.length > 0 && (this.fault === 'none' || this.fault === 'slow')) {
      const next = this.buffer[0]
      const portion = this.fault === 'slow' ? next.bytes.subarray(0, slowBytesPerTick) : next.bytes
      next.bytes = next.bytes.subarray(portion.length)
      if (next.bytes.length === 0) this.buffer.shift()
      this.feeders.get(next.socket)?.feed(portion)
      if (this.fault === 'slow') return
    }
  }

  private put(print: Print) {
    this.prints.push(print)
    if (this.prints.length > keptPrints) this.prints.splice(0, this.prints.length - keptPrints)
    this.onPrint(this, print)
  }
}

function startsWith(bytes: Buffer, start: readonly number[]): boolean {
  return start.every((byte, index) => bytes[index] === byte)
}
