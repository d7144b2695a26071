import type { LostDocket } from '../common/hostCalls'
import { string } from '../i18n'
import { device } from '../platform/device'
import { dockets } from '../platform/printer'
import { reportFailure } from '../platform/reportFailure'
import { every } from '../platform/timers'
import type { AppStore } from '../store'
import { handOver } from './handOver'
import { openLost, showLost, type Notice } from './notices'
import { composeOrderSlips, isCalledOff, type Slips } from './orderSlips'
import type { OrderAsk } from './printAsk'
import { troubleText } from './troubles'

const lookEvery = 5000
/** The device that has taken an order tells first. It may be asleep, or in the pocket of somebody who is busy. */
const othersTellAfter = 60_000

/** Those whose answer is on its way to the host. */
const answered = new Set<string>()

/** Has this device tell staff of the dockets that the host couldn't print. Returns what ends it. */
export function watchLostDockets(store: AppStore): () => void {
  void lookForLost(store)
  return every(lookEvery, () => void lookForLost(store))
}

export async function lookForLost(store: AppStore): Promise<void> {
  const lost = await dockets.lost()
  if (!lost) return
  const open = lost.filter((docket) => !answered.has(docket.id))
  const isOver = (docket: LostDocket) => isCalledOff(store, docket)
  const isMine = (docket: LostDocket) => docket.device === device.uniqueId || docket.lostFor > othersTellAfter
  for (const { id } of open.filter(isOver)) void answer(id, dockets.strikeOff(id))
  showLost(open.filter((docket) => !isOver(docket) && isMine(docket)).map((docket) => noticeOf(store, docket)))
}

let lastPrint = Promise.resolve()

function noticeOf(store: AppStore, docket: LostDocket): Notice {
  const { id, order, counter, trouble } = docket
  return {
    id,
    title: string('docketNotPrinted', { order, counter }),
    cause: troubleText(counter, trouble),
    // One after another, so that the kitchen reads of a dish before it reads that the dish is off.
    printAgain: () => void answer(id, (lastPrint = lastPrint.then(() => printAgain(store, docket)))),
    strikeOff: () => void answer(id, dockets.strikeOff(id)),
  }
}

async function answer(id: string, isHeard: Promise<void>): Promise<void> {
  answered.add(id)
  showLost(openLost().filter((notice) => notice.id !== id))
  await isHeard
  answered.delete(id)
}

async function printAgain(store: AppStore, docket: LostDocket): Promise<void> {
  const { records, request } = asItStands(store, docket)
  if (records.length > 0) await handOver(store, records, request)
  await dockets.printAgain(docket.id)
}

/**
 * A docket by what is known of its order now: dishes may have been voided since. None where this device can't tell, and
 * of a move, which stays what it was: the host has these as they were.
 */
function asItStands(store: AppStore, { id, source }: LostDocket): Slips {
  const ask = source.ask as OrderAsk
  try {
    if (ask.kind === 'tableChangePrint') return nothing
    const { records, request } = composeOrderSlips(store, ask, source.name)
    return { records: records.filter(({ slip_id }) => slip_id === id), request }
  } catch (error) {
    reportFailure('A lost docket was not composed', error)
    return nothing
  }
}

const nothing: Slips = { records: [], request: {} }
