import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { escpos } from '../../src/common/escpos'
import {
  isChangeOf,
  type DocketTag,
  type LostDocket,
  type PrinterTrouble,
  type SlipOutcome,
  type SlipWaits,
} from '../../src/common/hostCalls'
import { openDocketFiles, type Docket } from './docketFiles'
import { askedFor, KitchenMemory } from './kitchenMemory'
import type { Lane } from './lane'
import { patience } from './slip'

/**
 * A docket is sent this often before staff are asked. Each time some of it may get on paper, so a printer that always
 * breaks off would print a whole roll of them.
 */
const mostSendings = 3

/** What the cook reads first on a docket of which some or all may be on paper already: it counts in place of that. */
const reprinted = [
  ...escpos.initialize,
  ...escpos.align('center'),
  ...escpos.size(2, 2),
  ...Buffer.from('REPRINTED\n'),
  ...escpos.initialize,
]

/**
 * The kitchen's dockets, from the hand-over to the paper. The device that has handed one over may be asleep or logged
 * out by then, and this program may be started again: so each lies in a file until it is printed or struck off, and a
 * change to a dish for some minutes more.
 *
 * They wait beside the lanes and not in them, so that bills and drawer kicks pass them.
 */
export class Dockets {
  private readonly files: ReturnType<typeof openDocketFiles>
  private readonly open = new Map<string, Docket>()
  /** The changes that the kitchen has read of. A docket from a till that doesn't know of one may still come. */
  private readonly read = new Map<string, Docket>()
  /** Each printer has one docket at a time. */
  private readonly underWay = new Map<string, Docket>()
  private readonly kitchen: KitchenMemory
  private looksAgain = false
  private isResting = false

  constructor(
    folder: string,
    private readonly laneTo: (address: string) => Lane | null,
    private readonly settle: (id: string) => void,
  ) {
    this.kitchen = new KitchenMemory(join(folder, 'heard-in-kitchen'))
    this.files = openDocketFiles(join(folder, 'dockets'))
    for (const docket of this.files.waiting) (docket.isRead ? this.read : this.open).set(docket.id, docket)
    this.serve()
  }

  /** One that is known already is as it was handed over last: dishes may have been voided since. */
  take(id: string, address: string, bytes: string, tag: DocketTag, until = Date.now() + patience.docket) {
    const replaced = [...this.open.values()].filter((other) => replaces(tag, other.tag))
    for (const other of replaced) this.remove(other)
    const wasSent = tag.isTold || this.kitchen.isRepeat(tag) || replaced.some((other) => other.wasSent)
    const untouched = { sendings: 0, isRead: false, lost: null }
    const docket = this.open.get(id) ?? { id, tag, address, bytes, until, wasSent, ...untouched }
    // Whoever hands over one without a source once more wants it printed after all.
    if (!docket.tag.source) Object.assign(docket, { until, lost: null })
    Object.assign(docket, { address, bytes, tag: tag.source ? tag : docket.tag, wasSent: docket.wasSent || wasSent })
    this.open.set(id, docket)
    this.files.note(docket)
    this.serve()
  }

  stateOf(id: string): SlipOutcome | SlipWaits | null {
    const docket = this.open.get(id)
    if (!docket) return null
    const { lost, address } = docket
    return lost ? { printed: false, trouble: lost.trouble } : { waitsFor: this.laneTo(address)?.trouble ?? null }
  }

  get lost(): LostDocket[] {
    return [...this.open.values()].flatMap(({ id, tag, tag: { source }, lost }) =>
      lost && source ? { ...tag, id, source, trouble: lost.trouble, lostFor: Date.now() - lost.since } : [],
    )
  }

  printAgain(id: string) {
    const docket = this.open.get(id)
    if (!docket?.lost) return
    Object.assign(docket, { lost: null, sendings: 0, until: Date.now() + patience.docket })
    this.files.note(docket)
    this.serve()
  }

  /** Staff have told the kitchen themselves: only then may one that is lost go without paper. */
  strikeOff(id: string, toldOf?: DocketTag) {
    const docket = this.open.get(id)
    if (docket && !docket.lost) return
    const tag = docket?.tag ?? toldOf
    if (docket) this.remove(docket)
    if (tag) this.hear(tag)
    this.serve()
  }

  /**
   * What nobody has read of a deleted order needn't print. Of what may be on paper in part, the kitchen must read that it
   * is off.
   */
  callOff(ids: readonly string[]) {
    for (const docket of this.open.values()) {
      const { tag, wasSent } = docket
      const dishes = askedFor(tag)
      if (tag.changes !== undefined) {
        // It may have been lost only with the docket of its dish.
        if (!docket.lost || !ids.includes(tag.changes)) continue
        docket.lost = null
        this.files.note(docket)
      } else if (dishes.length && dishes.every((dish) => ids.includes(dish))) {
        this.remove(docket)
        if (wasSent && !this.kitchen.isRepeat(tag)) this.hear(tag)
        else this.kitchen.noteUnread(tag)
      }
    }
    this.serve()
  }

  moveCounter(counterId: string, address: string) {
    for (const docket of [...this.open.values(), ...this.read.values()]) {
      if (docket.tag.printsAt !== counterId || docket.address === address) continue
      docket.address = address
      this.files.note(docket)
    }
    this.serve()
  }

  /** Begins no further docket. */
  rest() {
    this.isResting = true
  }

  /** Gives every free printer the oldest docket that waits for it. */
  private serve() {
    if (this.isResting) return
    const before: Docket[] = []
    for (const docket of this.open.values()) {
      if (!docket.lost && ![...this.underWay.values()].includes(docket)) this.sendOrLose(docket, before)
      if (this.open.has(docket.id)) before.push(docket)
    }
  }

  /**
   * What changes a docket comes after it, and is lost with it: on paper before the other, or alone, it would have the
   * wrong number cooked.
   */
  private sendOrLose(docket: Docket, before: readonly Docket[]) {
    const { address, tag, until } = docket
    const lane = this.laneTo(address)
    const changed = before.filter((earlier) => isChangeOf(tag, earlier.tag))
    const first = this.firstDocketsOf(tag)
    const lost = [...changed, ...first].find((other) => other.lost)?.lost
    const hasWaited = Date.now() > until - patience.docket + patience.dish
    if (!changed.length && this.kitchen.isOldNews(tag)) {
      this.remove(docket)
      this.hear(tag)
    } else if (!lane) this.lose(docket, 'address')
    else if (lost) this.lose(docket, lost.trouble)
    else if (first.length) return
    else if (this.isEarly(tag) && !hasWaited) void this.lookAgain()
    else if (Date.now() > until) this.lose(docket, lane.trouble ?? 'late')
    else if (!this.underWay.has(address)) {
      this.underWay.set(address, docket)
      const failed = (error: unknown) => {
        console.error('A docket was not printed:', error)
        if (this.open.has(docket.id)) this.lose(docket, 'fault')
      }
      void this.send(docket, address, lane)
        .catch(failed)
        .then(() => {
          this.underWay.delete(address)
          this.serve()
        })
    }
  }

  private async send(docket: Docket, address: string, lane: Lane) {
    const isWanted = () => this.open.has(docket.id) && docket.address === address
    // It may be handed over anew meanwhile, and what is on paper counts.
    const { tag } = docket
    const bytes = Buffer.from(docket.bytes, 'base64')
    // Its dishes may have come onto paper while it waited.
    const isAgain = docket.wasSent || this.kitchen.isRepeat(tag)
    const trouble = await lane.print(isAgain ? Buffer.from([...reprinted, ...bytes]) : bytes, {
      isAwaited: () => isWanted() && Date.now() < docket.until,
      begin: () => {
        if (!isWanted()) return false
        docket.sendings++
        docket.wasSent = true
        this.files.note(docket)
        return true
      },
    })
    if (!trouble) {
      this.remove(docket)
      return this.hear(tag)
    }
    if (!isWanted()) return
    if (docket.sendings >= mostSendings) return this.lose(docket, trouble)
    await delay(patience.retry, undefined, { ref: false })
  }

  /**
   * Notes what the kitchen has heard. Where the till of a docket didn't know of a change that was read before, the change
   * is read once more: who goes by the newest slip of a dish is right.
   */
  private hear(tag: DocketTag) {
    const isLacking = (change: DocketTag) =>
      isChangeOf(change, tag) &&
      (tag.tells && change.tells ? !change.tells.some((id) => tag.tells!.includes(id)) : this.isEarly(change))
    const lacking = tag.changes === undefined ? [...this.read.values()].filter((change) => isLacking(change.tag)) : []
    this.kitchen.note(tag)
    for (const change of lacking) {
      const again = { ...change, isRead: false, wasSent: true, sendings: 0, until: Date.now() + patience.docket }
      this.read.delete(change.id)
      this.open.set(change.id, again)
      this.files.note(again)
    }
  }

  /** Those by which the counter will hear of the dish that this one changes. */
  private firstDocketsOf(tag: DocketTag): Docket[] {
    const { changes } = tag
    if (changes === undefined || this.kitchen.has(changes, tag)) return []
    return [...this.open.values()].filter((other) => other.tag.changes === undefined && isChangeOf(tag, other.tag))
  }

  /**
   * Whether it has come before the docket of the dish that it changes: the till which has accepted that lost its line.
   * It waits a while for the docket. Then it prints, as the kitchen may have the dish from elsewhere, and once more after
   * the docket if that comes all the same.
   */
  private isEarly(tag: DocketTag): boolean {
    const { changes = '', orderId, docketSince = 0 } = tag
    return docketSince > this.kitchen.since && ![changes, orderId].some((news) => this.kitchen.has(news, tag))
  }

  private async lookAgain() {
    if (this.looksAgain) return
    this.looksAgain = true
    await delay(patience.retry, undefined, { ref: false })
    this.looksAgain = false
    this.serve()
  }

  private lose(docket: Docket, trouble: PrinterTrouble) {
    docket.lost = { trouble, since: Date.now() }
    this.files.note(docket)
  }

  /** It is on paper, or needn't be any more. */
  private remove(docket: Docket) {
    if (!this.open.delete(docket.id)) return
    this.settle(docket.id)
    if (docket.tag.changes === undefined) return this.files.remove(docket)
    const read = { ...docket, isRead: true, lost: null }
    this.read.set(docket.id, read)
    this.files.note(read)
    for (const change of this.read.values()) if (Date.now() > change.until) this.forget(change)
  }

  private forget(change: Docket) {
    this.read.delete(change.id)
    this.files.remove(change)
  }
}

/** Whether a docket that staff printed by hand takes the place of another. */
function replaces(byHand: DocketTag, other: DocketTag): boolean {
  return (
    byHand.isByHand &&
    byHand.printId !== other.printId &&
    (['orderId', 'itr', 'counterId'] as const).every((field) => byHand[field] === other[field])
  )
}
