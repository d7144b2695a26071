import { setTimeout as delay } from 'node:timers/promises'
import type { PrinterTrouble } from '../../src/common/hostCalls'
import type { Connection } from './connection'
import { printSlip, troubleOf, type Manners } from './slip'

/** How one try at a slip ended. */
export interface Attempt {
  trouble: PrinterTrouble | null
  /** The printer got the slip, and some of it may be on paper even after trouble. */
  wasSent: boolean
}

/** A check gives slips that are ahead of it this long, and less when they are known to be stuck. */
const checkWaits = { usually: 3000, inTrouble: 300 }

/** The way to one printer. Many take one connection at a time, so slips and checks go strictly one after another. */
export class Lane {
  private readonly manners: Manners = {}
  private last: Promise<void> = Promise.resolve()
  private slipsInside = 0
  private checking: Promise<Attempt> | null = null

  constructor(private readonly open: () => Promise<Connection>) {}

  get idle(): Promise<void> {
    return this.last
  }

  get trouble(): PrinterTrouble | null {
    return this.manners.trouble ?? null
  }

  async print(bytes: Uint8Array, isNewSlip = true): Promise<Attempt> {
    this.slipsInside++
    const attempt = await this.visit(bytes, isNewSlip)
    this.slipsInside--
    return attempt
  }

  /** Whether it would print now. While it is busy with slips, what they hear counts. */
  async isReady(): Promise<boolean> {
    this.checking ??= this.visit(null, false).finally(() => (this.checking = null))
    const limit = this.manners.trouble ? checkWaits.inTrouble : checkWaits.usually
    await (this.slipsInside > 0 ? Promise.race([this.checking, delay(limit)]) : this.checking)
    return !this.manners.trouble
  }

  /** The outcome is told before the printer has hung up: only the next in the lane waits for that. */
  private visit(bytes: Uint8Array | null, isNewSlip: boolean): Promise<Attempt> {
    return new Promise((tell) => {
      this.last = this.last.then(async () => {
        const connection = await this.open().catch(() => null)
        const attempt = await this.talk(connection, bytes, isNewSlip)
        this.manners.trouble = attempt.trouble
        tell(attempt)
        if (attempt.trouble) connection?.abort()
        else await connection?.close()
      })
    })
  }

  private async talk(connection: Connection | null, bytes: Uint8Array | null, isNewSlip: boolean): Promise<Attempt> {
    if (!connection) {
      // What comes back at this address may be another model.
      this.manners.silencesLeft = undefined
      return { trouble: 'away', wasSent: false }
    }
    const trouble = await troubleOf(connection, this.manners, isNewSlip).catch(away)
    this.manners.trouble = trouble
    if (trouble || !bytes) return { trouble, wasSent: false }
    return { trouble: await printSlip(connection, bytes, this.manners).catch(away), wasSent: true }
  }
}

const away = (): PrinterTrouble => 'away'
