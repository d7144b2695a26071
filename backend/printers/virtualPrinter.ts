/*
 * Listens on the loopback address and plays a receipt printer. Incoming bytes are read twice: at
 * once for status, pulse and clear requests, then in order of arrival through one buffer into the
 * paper feeder, whose prints end up in `prints` and go to `onPrint`. The current fault decides
 * whether that buffer empties, trickles or waits. The clock ticks from construction on, but
 * connections are taken only after `start`, and `close` ends both.
 */
import { createServer, type Server, type Socket } from 'node:net'
import { PaperFeeder, type Print } from './paper'
import { requestReader } from './requests'

/** What can be wrong with a printer; the page switches it, tests too. */
export type Fault = 'none' | 'off' | 'jam' | 'paper' | 'cover' | 'slow'

const keptPrints = 1500
const slowBytesPerTick = 24
const tick = 50

const offlineCause: Record<Fault, number> = { none: 0x12, slow: 0x12, off: 0x12, jam: 0x52, paper: 0x32, cover: 0x16 }

/** An ESC/POS printer made of paper on a screen: takes the bytes of a real one and answers its status requests. */
export class VirtualPrinter {
  readonly prints: Print[] = []
  fault: Fault = 'none'
  private server: Server | null = null
  private readonly sockets = new Set<Socket>()
  /**
   * Accepted but not yet fed, oldest first. An entry outlives its socket, but not a clear request
   * or switching off.
   */
  private readonly buffer: { socket: Socket; bytes: Buffer }[] = []
  private readonly requestIn = requestReader()
  /** Half a command outlives its connection. */
  private readonly feeder = new PaperFeeder(
    (print) => this.put(print),
    (answer) => this.asker?.writable && this.asker.write(Uint8Array.from(answer)),
  )
  private asker: Socket | null = null
  /**
   * A slow printer takes 24 bytes each 50 ms, about 480 a second, plus one portion whenever a
   * chunk arrives.
   */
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

  /**
   * Jam, paper and cover keep the waiting bytes, and going back to `none` prints them at once;
   * `off` drops them. Rejects if the port can't be bound again.
   */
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
    // Closing the server only stops new connections, so the open ones are cut here.
    for (const socket of this.sockets) socket.destroy()
    this.clear()
  }

  private clear() {
    this.buffer.length = 0
    this.feeder.clear()
  }

  private accept(socket: Socket) {
    this.sockets.add(socket)
    socket.on('data', (bytes) => this.take(socket, bytes))
    socket.on('error', () => {})
    // What a printer has taken over it prints, also after the line was closed.
    socket.on('close', () => this.sockets.delete(socket))
  }

  private take(socket: Socket, bytes: Buffer) {
    let start = 0
    for (const [at, byte] of bytes.entries()) {
      const request = this.requestIn(byte)
      // Answered before the bytes are queued, so a jammed printer still tells its state.
      if (request === 'status') this.tellStatus(socket, byte)
      if (request === 'pulse') this.put({ kind: 'drawer' })
      if (request === 'clear') {
        // If a clear request ends at index 6 of 10 bytes, only the last 3 are buffered.
        start = at + 1
        this.clear()
        socket.write(Uint8Array.of(0x37, 0x25, 0))
      }
    }
    this.buffer.push({ socket, bytes: bytes.subarray(start) })
    this.work()
  }

  private tellStatus(socket: Socket, kind: number) {
    const answer = kind === 4 ? (this.fault === 'paper' ? 0x72 : 0x12) : offlineCause[this.fault]
    // Checked when sending, as the socket may close during the 300 ms.
    const send = () => socket.writable && socket.write(Uint8Array.of(answer))
    if (this.fault === 'slow') setTimeout(send, 300)
    else send()
  }

  private work() {
    while (this.buffer.length > 0 && (this.fault === 'none' || this.fault === 'slow')) {
      const next = this.buffer[0]
      // When slow, 60 bytes go as 24, 24 and 12.
      const portion = this.fault === 'slow' ? next.bytes.subarray(0, slowBytesPerTick) : next.bytes
      next.bytes = next.bytes.subarray(portion.length)
      if (next.bytes.length === 0) this.buffer.shift()
      this.asker = next.socket
      this.feeder.feed(portion)
      if (this.fault === 'slow') return
    }
  }

  private put(print: Print) {
    this.prints.push(print)
    if (this.prints.length > keptPrints) this.prints.splice(0, this.prints.length - keptPrints)
    this.onPrint(this, print)
  }
}
