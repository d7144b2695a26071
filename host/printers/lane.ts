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

/** So long a check waits for the slips ahead of it. When the printer is known to be in trouble, it waits less. */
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

  /** Whether the printer would print now. While slips are on their way to it, what they have learnt counts. */
  async isReady(): Promise<boolean> {
    this.checking ??= this.visit(null, false).finally(() => (this.checking = null))
    const limit = this.manners.trouble ? checkWaits.inTrouble : checkWaits.usually
    await (this.slipsInside > 0 ? Promise.race([this.checking, delay(limit)]) : this.checking)
    return !this.manners.trouble
  }

  /** Resolves as soon as the outcome is known. Only the next slip in the lane waits until the printer has hung up. */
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
      // Another model may come back at this address: whether it answers is found out anew.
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
