import { setTimeout as delay } from 'node:timers/promises'
import { escpos } from '../../src/common/escpos'
import type { PrinterTrouble } from '../../src/common/hostCalls'
import type { Connection } from './connection'
import type { Manners } from './manners'
import { patience, printSlip, troubleOf } from './slip'

/** How one try at a slip ended. */
export interface Attempt {
  trouble: PrinterTrouble | null
  /** The printer got the slip, and some of it may be on paper even after trouble. */
  wasSent: boolean
}

interface Visit {
  /** Null for a check. */
  bytes: Uint8Array | null
  tell(attempt: Attempt): void
}

/** So long a check waits for the slips ahead of it. When the printer is known to be in trouble, it waits less. */
const checkWaits = { usually: 3000, inTrouble: 300 }

/** The way to one printer. Many take one connection at a time, so slips and checks go strictly one after another. */
export class Lane {
  private last: Promise<void> = Promise.resolve()
  private slipsInside = 0
  private checking: Promise<Attempt> | null = null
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

  /**
   * A slip that has begun when the paper ends is finished by most printers on the new roll. It waits for that as long as
   * it `isAwaited`, because a second sending could put it on paper twice.
   */
  async print(bytes: Uint8Array, isAwaited = () => false): Promise<Attempt> {
    this.slipsInside++
    const attempt = await this.visit(bytes, isAwaited)
    this.slipsInside--
    return attempt
  }

  /** Whether the printer would print now. While slips are on their way to it, what they have learnt counts. */
  async isReady(): Promise<boolean> {
    this.checking ??= this.visit(null, () => false).finally(() => (this.checking = null))
    const limit = this.trouble ? checkWaits.inTrouble : checkWaits.usually
    await (this.slipsInside > 0 ? Promise.race([this.checking, delay(limit)]) : this.checking)
    return !this.trouble
  }

  /** Resolves as soon as the outcome is known. Only the next slip in the lane waits until the printer has hung up. */
  private visit(bytes: Uint8Array | null, isAwaited: () => boolean): Promise<Attempt> {
    return new Promise((tell) => {
      const visit = { bytes, tell }
      this.waiting.add(visit)
      this.last = this.last.then(async () => {
        if (!this.waiting.delete(visit)) return
        const connection = await this.open().catch(() => null)
        const attempt = await this.talk(connection, bytes, isAwaited)
        tell(attempt)
        if (attempt.trouble) connection?.abort()
        else await connection?.close()
      })
    })
  }

  private async talk(
    connection: Connection | null,
    bytes: Uint8Array | null,
    isAwaited: () => boolean,
  ): Promise<Attempt> {
    const { manners } = this
    if (!connection) {
      manners.wasOutOfReach()
      manners.trouble = 'away'
      return { trouble: 'away', wasSent: false }
    }
    manners.trouble = await troubleOf(connection, manners).catch(away)
    if (this.mustOpenDrawerNow(bytes)) return openDrawerNow(connection)
    if (manners.trouble || !bytes) return { trouble: manners.trouble, wasSent: false }
    const goesOnWaiting = (milliseconds: number) => {
      const isShort = milliseconds < (this.trouble === 'away' ? patience.printing : patience.trouble)
      this.serveThoseBehind(connection, isShort)
      return isShort || isAwaited()
    }
    manners.trouble = await printSlip(connection, bytes, manners, goesOnWaiting).catch(away)
    return { trouble: manners.trouble, wasSent: true }
  }

  /** Drawers open while a slip waits for paper. After a while, whatever else stands behind it is told of the trouble. */
  private serveThoseBehind(connection: Connection, isShort: boolean) {
    for (const visit of this.waiting) {
      const opensDrawer = this.mustOpenDrawerNow(visit.bytes)
      if (isShort && !opensDrawer) continue
      this.waiting.delete(visit)
      if (opensDrawer) void openDrawerNow(connection).then(visit.tell)
      else visit.tell({ trouble: this.trouble, wasSent: false })
    }
  }

  /** Without paper or with an open cover a printer prints nothing, but it can still open its drawer. */
  private mustOpenDrawerNow(bytes: Uint8Array | null): boolean {
    const isOnlyOffline = this.trouble === 'paper' || this.trouble === 'cover'
    return isOnlyOffline && bytes !== null && Buffer.from(escpos.kickDrawer).equals(bytes)
  }
}

const away = (): PrinterTrouble => 'away'

async function openDrawerNow(connection: Connection): Promise<Attempt> {
  const trouble = await connection.write(escpos.kickDrawerNow).then(() => null, away)
  return { trouble, wasSent: true }
}
