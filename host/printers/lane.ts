import { setTimeout as delay } from 'node:timers/promises'
import { escpos } from '../../src/common/escpos'
import type { PrinterTrouble } from '../../src/common/hostCalls'
import type { Connection } from './connection'
import type { Manners } from './manners'
import { printSlip, troubleOf } from './slip'

/** How one try at a slip ended. */
export interface Attempt {
  trouble: PrinterTrouble | null
  /** The printer got the slip, and some of it may be on paper even after trouble. */
  wasSent: boolean
}

/** So long a check waits for the slips ahead of it. When the printer is known to be in trouble, it waits less. */
const checkWaits = { usually: 3000, inTrouble: 300 }

/** The way to one printer. Many take one connection at a time, so slips and checks go strictly one after another. */
export class Lane {
  private last: Promise<void> = Promise.resolve()
  private slipsInside = 0
  private checking: Promise<Attempt> | null = null
  /** Open while a slip or a check has its turn. */
  private connection: Connection | null = null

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

  async print(bytes: Uint8Array): Promise<Attempt> {
    // A drawer doesn't wait for the slip that waits for paper.
    if (this.connection && this.mustOpenDrawerNow(bytes)) return openDrawerNow(this.connection)
    this.slipsInside++
    const attempt = await this.visit(bytes)
    this.slipsInside--
    return attempt
  }

  /** Whether the printer would print now. While slips are on their way to it, what they have learnt counts. */
  async isReady(): Promise<boolean> {
    this.checking ??= this.visit(null).finally(() => (this.checking = null))
    const limit = this.trouble ? checkWaits.inTrouble : checkWaits.usually
    await (this.slipsInside > 0 ? Promise.race([this.checking, delay(limit)]) : this.checking)
    return !this.trouble
  }

  /** Resolves as soon as the outcome is known. Only the next slip in the lane waits until the printer has hung up. */
  private visit(bytes: Uint8Array | null): Promise<Attempt> {
    return new Promise((tell) => {
      this.last = this.last.then(async () => {
        const connection = await this.open().catch(() => null)
        this.connection = connection
        const attempt = await this.talk(connection, bytes)
        this.connection = null
        tell(attempt)
        if (attempt.trouble) connection?.abort()
        else await connection?.close()
      })
    })
  }

  private async talk(connection: Connection | null, bytes: Uint8Array | null): Promise<Attempt> {
    const { manners } = this
    if (!connection) {
      manners.wasOutOfReach()
      manners.trouble = 'away'
      return { trouble: 'away', wasSent: false }
    }
    manners.trouble = await troubleOf(connection, manners).catch(away)
    if (bytes && this.mustOpenDrawerNow(bytes)) return openDrawerNow(connection)
    if (manners.trouble || !bytes) return { trouble: manners.trouble, wasSent: false }
    manners.trouble = await printSlip(connection, bytes, manners).catch(away)
    return { trouble: manners.trouble, wasSent: true }
  }

  /** Without paper or with an open cover a printer prints nothing, but it can still open its drawer. */
  private mustOpenDrawerNow(bytes: Uint8Array): boolean {
    return (this.trouble === 'paper' || this.trouble === 'cover') && Buffer.from(escpos.kickDrawer).equals(bytes)
  }
}

const away = (): PrinterTrouble => 'away'

async function openDrawerNow(connection: Connection): Promise<Attempt> {
  const trouble = await connection.write(escpos.kickDrawerNow).then(() => null, away)
  return { trouble, wasSent: true }
}
