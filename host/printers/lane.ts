import { setTimeout as delay } from 'node:timers/promises'
import { escpos } from '../../src/common/escpos'
import type { PrinterTrouble } from '../../src/common/hostCalls'
import type { Connection } from './connection'
import type { Manners } from './manners'
import { greet, patience, printSlip } from './slip'

/** What whoever wants a slip printed has to say meanwhile. */
interface Wish {
  /** Asked right before the printer gets the slip; from then on some of it may be on paper. */
  begin(): boolean
  /**
   * A slip that has begun when the paper ends is finished by most printers on the new roll. It waits for that as long as
   * this is true, because a second sending could put it on paper twice.
   */
  isAwaited(): boolean
}

const atOnceOrNever: Wish = { begin: () => true, isAwaited: () => false }

interface Visit {
  /** Null for a check. */
  bytes: Uint8Array | null
  tell(trouble: PrinterTrouble | null): void
}

/** So long a check waits for the slips ahead of it. When the printer is known to be in trouble, it waits less. */
const checkWaits = { usually: 3000, inTrouble: 300 }

/** The way to one printer. Many take one connection at a time, so slips and checks go strictly one after another. */
export class Lane {
  private last: Promise<void> = Promise.resolve()
  private slipsInside = 0
  private checking: Promise<unknown> | null = null
  /** Those whose turn has not come. */
  private readonly waiting = new Set<Visit>()

  constructor(
    private readonly open: () => Promise<Connection>,
    private readonly manners: Manners,
  ) {}

  get idle(): Promise<void> {
    return this.last
  }

  get trouble(): PrinterTrouble | null {
    return this.manners.trouble
  }

  /** Gives the trouble that kept a slip from getting on paper whole. */
  async print(bytes: Uint8Array, wish = atOnceOrNever): Promise<PrinterTrouble | null> {
    this.slipsInside++
    const trouble = await this.visit(bytes, wish)
    this.slipsInside--
    return trouble
  }

  /** Another model may have taken the address. */
  meetAnew() {
    this.manners.forget()
  }

  /** What keeps the printer from printing now. While slips are on their way to it, what they have learnt counts. */
  async check(): Promise<PrinterTrouble | null> {
    this.checking ??= this.visit(null, atOnceOrNever).finally(() => (this.checking = null))
    const limit = this.trouble ? checkWaits.inTrouble : checkWaits.usually
    await (this.slipsInside > 0 ? Promise.race([this.checking, delay(limit)]) : this.checking)
    return this.trouble
  }

  /** Resolves as soon as the outcome is known. Only the next slip in the lane waits until the printer has hung up. */
  private visit(bytes: Uint8Array | null, wish: Wish): Promise<PrinterTrouble | null> {
    return new Promise((tell) => {
      const visit = { bytes, tell }
      this.waiting.add(visit)
      this.last = this.last.then(async () => {
        if (!this.waiting.delete(visit)) return
        const connection = await this.open().catch(() => null)
        const trouble = await this.talk(connection, bytes, wish)
        tell(trouble)
        if (trouble) connection?.abort()
        else await connection?.close()
      })
    })
  }

  private async talk(connection: Connection | null, bytes: Uint8Array | null, wish: Wish) {
    const { manners } = this
    if (!connection) {
      manners.wasOutOfReach()
      return (manners.trouble = 'away')
    }
    manners.trouble = await greet(connection, manners).catch(away)
    if (this.mustOpenDrawerNow(bytes)) return openDrawerNow(connection)
    if (manners.trouble || !bytes) return manners.trouble
    if (!wish.begin()) return 'late'
    const goesOnWaiting = (milliseconds: number) => {
      const isShort = milliseconds < (this.trouble === 'away' ? patience.printing : patience.trouble)
      this.serveThoseBehind(connection, isShort)
      return isShort || wish.isAwaited()
    }
    return (manners.trouble = await printSlip(connection, bytes, manners, goesOnWaiting).catch(away))
  }

  /** Drawers open while a slip waits for paper. After a while, whatever else stands behind it is told of the trouble. */
  private serveThoseBehind(connection: Connection, isShort: boolean) {
    for (const visit of this.waiting) {
      const opensDrawer = this.mustOpenDrawerNow(visit.bytes)
      if (isShort && !opensDrawer) continue
      this.waiting.delete(visit)
      if (opensDrawer) void openDrawerNow(connection).then(visit.tell)
      else visit.tell(this.trouble)
    }
  }

  /** Without paper or with an open cover a printer prints nothing, but it can still open its drawer. */
  private mustOpenDrawerNow(bytes: Uint8Array | null): boolean {
    const isOnlyOffline = this.trouble === 'paper' || this.trouble === 'cover'
    return isOnlyOffline && bytes !== null && Buffer.from(escpos.kickDrawer).equals(bytes)
  }
}

const away = (): PrinterTrouble => 'away'

const openDrawerNow = (connection: Connection): Promise<PrinterTrouble | null> =>
  connection.write(escpos.kickDrawerNow).then(() => null, away)
