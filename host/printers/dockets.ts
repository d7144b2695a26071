import { setTimeout as delay } from 'node:timers/promises'
import type { DocketTag, PrinterTrouble } from '../../src/common/hostCalls'
import type { Attempt, Lane } from './lane'
import { patience } from './slip'

/**
 * A docket is sent this often at most. Each time some of it may get on paper, so a printer that always breaks off would
 * print a whole roll of them.
 */
const mostSendings = 3

interface Waiting {
  tag: DocketTag
  isReplaced: boolean
  /** The latest. */
  attempt: Promise<Attempt> | null
}

/**
 * Kitchen dockets wait here for their printers, each printer's in the order of their arrival. They wait beside the
 * lane and not in it, so that bills and drawer kicks pass them.
 */
export class Dockets {
  private readonly waiting = new Set<Waiting>()
  private readonly lastAt = new WeakMap<Lane, Promise<unknown>>()

  /** Resolves to null once the docket is on paper, else to the trouble that did not end in time. */
  print(lane: Lane, bytes: Uint8Array, tag: DocketTag): Promise<PrinterTrouble | 'replaced' | null> {
    for (const other of this.waiting) other.isReplaced ||= replaces(tag, other.tag)
    const docket: Waiting = { tag, isReplaced: false, attempt: null }
    const deadline = Date.now() + patience.docket
    this.waiting.add(docket)
    const turn = Promise.resolve(this.lastAt.get(lane)).then(() => keepTrying(lane, bytes, docket, deadline))
    this.lastAt.set(lane, turn)
    return turn.finally(() => this.waiting.delete(docket))
  }

  /** Takes a docket away from its printer, and tells whether it got on paper there all the same. */
  async callOff(tag: DocketTag): Promise<boolean> {
    const docket = [...this.waiting].find((other) => other.tag === tag)
    if (!docket) return false
    docket.isReplaced = true
    return (await docket.attempt)?.trouble === null
  }
}

async function keepTrying(lane: Lane, bytes: Uint8Array, docket: Waiting, deadline: number) {
  const isAwaited = () => !docket.isReplaced && Date.now() < deadline
  let sendings = 0
  while (!docket.isReplaced) {
    docket.attempt = lane.print(bytes, isAwaited)
    const { trouble, wasSent } = await docket.attempt
    if (wasSent) sendings++
    if (!trouble) return null
    if (!docket.isReplaced && (sendings === mostSendings || Date.now() > deadline)) return trouble
    await delay(patience.retry, undefined, { ref: false })
  }
  return 'replaced'
}

/** Whether a docket that staff printed by hand takes the place of another. */
export function replaces(byHand: DocketTag, other: DocketTag): boolean {
  return (
    byHand.isByHand &&
    byHand.printId !== other.printId &&
    (['orderId', 'itr', 'counterId'] as const).every((field) => byHand[field] === other[field])
  )
}
