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
import { openJournal, type Journal } from './journal'
import type { Lane } from './lane'
import { readAs, tagShape } from './readSlip'
import { patience } from './slip'

/**
 * A docket is sent this often before staff are asked. Each time some of it may get on paper, so a printer that always
 * breaks off would print a whole roll of them.
 */
const mostSendings = 3

/** More than a busy day's. */
const dishesRemembered = 5000

/** What the cook reads first on a docket of which some or all may be on paper already. */
const reprinted = [
  ...escpos.initialize,
  ...escpos.align('center'),
  ...escpos.size(2, 2),
  ...Buffer.from('REPRINTED\n'),
  ...escpos.initialize,
]

/**
 * The kitchen's dockets, from the hand-over to the paper. The device that has handed one over may be asleep or logged
 * out by then, and this program may be started again: so each lies in a file until it is printed or struck off.
 *
 * They wait beside the lanes and not in them, so that bills and drawer kicks pass them.
 */
export class Dockets {
  private readonly files: ReturnType<typeof openDocketFiles>
  private readonly open: Map<string, Docket>
  /** Each printer has one docket at a time. */
  private readonly underWay = new Map<string, Docket>()
  /**
   * What the kitchen has heard of late: a dish, or a change to one, and its counter, with the print that brought them
   * together. None if it has heard last that the dish is off.
   */
  private readonly heard = new Map<string, string | null>()
  private readonly journal: Journal
  private isResting = false

  constructor(
    folder: string,
    private readonly laneTo: (address: string) => Lane | null,
    private readonly settle: (id: string) => void,
  ) {
    this.journal = openJournal(join(folder, 'heard-in-kitchen'), dishesRemembered)
    for (const line of this.journal.lines) this.remember(readLine(line))
    this.files = openDocketFiles(join(folder, 'dockets'))
    this.open = new Map(this.files.waiting.map((docket) => [docket.id, docket]))
    this.serve()
  }

  /** One that is known already is as it was handed over last: dishes may have been voided since. */
  take(id: string, address: string, bytes: string, tag: DocketTag, until = Date.now() + patience.docket) {
    const waiting = [...this.open.values()]
    const replaced = waiting.filter((other) => replaces(tag, other.tag))
    // What waits says more than one by hand that was on its way when one of its dishes was voided.
    const isOff = (dish: string) =>
      waiting.findLast((other) => other.tag.changes === dish && isChangeOf(other.tag, tag))?.tag.voids === dish
    if (replaced.length > 0 && tag.dishes?.some(isOff)) return this.settle(id)
    // The one by hand knows of what has changed since.
    const settled = waiting.filter((other) => replaced.some((docket) => isChangeOf(other.tag, docket.tag)))
    for (const other of [...replaced, ...settled]) this.remove(other)
    const wasSent = tag.isTold || this.isRepeat(tag) || replaced.some((other) => other.wasSent)
    const docket = this.open.get(id) ?? { id, tag, address, bytes, until, sendings: 0, wasSent, lost: null }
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
    if (tag) this.noteHeard(tag)
    if (docket) this.remove(docket)
  }

  moveCounter(counterId: string, address: string) {
    for (const docket of this.open.values()) {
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
   * What changes a docket that is lost is lost with it: on paper before the other, or alone, it would have the wrong
   * number cooked.
   */
  private sendOrLose(docket: Docket, before: readonly Docket[]) {
    const { address, tag, until } = docket
    const lane = this.laneTo(address)
    const changed = before.filter((earlier) => isChangeOf(tag, earlier.tag))
    const lost = changed.find((earlier) => earlier.lost)?.lost
    if (!changed.length && this.isOldNews(tag)) this.remove(docket)
    else if (!lane) this.lose(docket, 'address')
    else if (lost) this.lose(docket, lost.trouble)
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
    const isAgain = docket.wasSent || this.isRepeat(tag)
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
      this.noteHeard(tag)
      return this.remove(docket)
    }
    if (!isWanted()) return
    if (docket.sendings >= mostSendings) return this.lose(docket, trouble)
    await delay(patience.retry, undefined, { ref: false })
  }

  /**
   * Staff print a docket again for one counter, and others get what its dishes send them a second time. Some may have
   * been voided while it was on its way.
   */
  private isRepeat({ isAskedFor, dishes = [], printsAt, printId }: DocketTag): boolean {
    const prints = dishes.map((dish) => this.heard.get(`${printsAt}/${dish}`))
    const isOfOther = (print: string | null | undefined) => print !== undefined && print !== printId
    return isAskedFor === true && prints.every(isOfOther) && prints.some((print) => print !== null)
  }

  /**
   * Two tills may void the same units apart, and a dish is off only once. Or both accept the dish, and the docket that
   * came out is that of the till which knew of the change.
   */
  private isOldNews({ changes, dishes, tells = [], printsAt }: DocketTag): boolean {
    if (changes === undefined) return false
    const isOff = !dishes && this.heard.get(`${printsAt}/${changes}`) === null
    return isOff || (tells.length > 0 && tells.every((change) => this.heard.has(`${printsAt}/${change}`)))
  }

  private noteHeard({ dishes, voids, tells, printsAt, printId }: DocketTag) {
    const heard: Heard = { dishes, voids, tells, printsAt, printId }
    this.remember(heard)
    this.journal.add(JSON.stringify(heard))
  }

  private remember({ dishes = [], voids, tells = [], printsAt, printId }: Heard) {
    for (const news of [...dishes, ...tells]) this.heard.set(`${printsAt}/${news}`, printId)
    // If it is wanted after all and has no docket of its own, one by hand has to count as new.
    if (voids) this.heard.set(`${printsAt}/${voids}`, null)
    for (const key of [...this.heard.keys()].slice(0, -dishesRemembered)) this.heard.delete(key)
  }

  private lose(docket: Docket, trouble: PrinterTrouble) {
    docket.lost = { trouble, since: Date.now() }
    this.files.note(docket)
  }

  /** It is on paper, or needn't be any more. */
  private remove(docket: Docket) {
    if (!this.open.delete(docket.id)) return
    this.settle(docket.id)
    this.files.remove(docket)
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

type Heard = Pick<DocketTag, 'dishes' | 'voids' | 'tells' | 'printsAt' | 'printId'>

/** A power cut may have left half a line. */
function readLine(line: string): Heard {
  try {
    return readAs(tagShape, JSON.parse(line))
  } catch {
    return readAs(tagShape, null)
  }
}
