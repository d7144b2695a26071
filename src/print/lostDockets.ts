import { isChangeOf, type LostDocket } from '../common/hostCalls'
import { isBehind } from '../database/restaurantRealm'
import { string } from '../i18n'
import { device } from '../platform/device'
import { dockets } from '../platform/printer'
import { reportFailure } from '../platform/reportFailure'
import { every } from '../platform/timers'
import type { AppStore } from '../store'
import { handOver } from './handOver'
import { openLost, showLost, type Notice } from './notices'
import { composeOrderSlips, isCalledOff, staysAsItWas, type Slips } from './orderSlips'
import type { OrderAsk } from './printAsk'
import { troubleText } from './troubles'

const lookEvery = 5000
/** The device that has taken an order tells first. It may be asleep, or in the pocket of somebody who is busy. */
const othersTellAfter = 60_000

/** Those whose answer is on its way to the host. */
const answered = new Set<string>()

/** Those that were called off at the last look. What tells the kitchen so may still have been on its way to the host. */
let overBefore: readonly string[] = []

/** Has this device tell staff of the dockets that the host couldn't print. Returns what ends it. */
export function watchLostDockets(store: AppStore): () => void {
  void lookForLost(store)
  return every(lookEvery, () => void lookForLost(store))
}

export async function lookForLost(store: AppStore): Promise<void> {
  const lost = await dockets.lost()
  if (!lost) return
  const open = lost.filter((docket) => !answered.has(docket.id))
  const isOver = (docket: LostDocket) =>
    // What another device wants printed may have been put back there, unheard of here.
    (docket.device === device.uniqueId || !isBehind(store)) &&
    isCalledOff(store, docket) &&
    !open.some((other) => other !== docket && isChangeOf(other, docket))
  const isMine = (docket: LostDocket) => docket.device === device.uniqueId || docket.lostFor > othersTellAfter
  const left = open.filter((docket) => !isOver(docket))
  const over = open.filter(isOver).map(({ id }) => id)
  for (const id of over) if (overBefore.includes(id)) void answer([id], dockets.strikeOff(id))
  overBefore = over
  const together = [...new Set(left.map(placeOf))].map((place) => left.filter((docket) => placeOf(docket) === place))
  showLost(together.filter((asked) => asked.some(isMine)).map((asked) => noticeOf(store, asked)))
}

const placeOf = ({ orderId, printsAt }: LostDocket) => `${orderId} ${printsAt}`

let lastPrint = Promise.resolve()

/**
 * One question for all that a counter lacks of an order. If a dish was ordered, voided and put back, an answer for one of
 * these dockets alone would have the wrong number cooked.
 */
function noticeOf(store: AppStore, asked: readonly LostDocket[]): Notice {
  // Guests may have moved to another table meanwhile.
  const { order, counter, trouble } = asked.at(-1)!
  const ids = asked.map(({ id }) => id)
  return {
    id: ids.join(),
    title: string('docketNotPrinted', { order, counter }),
    cause: troubleText(counter, trouble),
    // One after another, so that the kitchen reads of a dish before it reads that the dish is off.
    printAgain: () => void answer(ids, (lastPrint = lastPrint.then(() => printAgain(store, asked)))),
    strikeOff: () => void answer(ids, Promise.all(ids.map((id) => dockets.strikeOff(id)))),
  }
}

async function answer(ids: readonly string[], isHeard: Promise<unknown>): Promise<void> {
  for (const id of ids) answered.add(id)
  showLost(openLost().filter((notice) => notice.id !== ids.join()))
  await isHeard
  for (const id of ids) answered.delete(id)
}

/** Prints what the counter lacks by now: a dish may have been voided since staff were asked. */
async function printAgain(store: AppStore, asked: readonly LostDocket[]): Promise<void> {
  const lost = (await dockets.lost()) ?? asked
  const lacking = lost.filter((docket) => placeOf(docket) === placeOf(asked[0]))
  for (const docket of lacking) {
    // What changes it comes onto paper too, so it stays what it was.
    const isChanged = lacking.some((other) => other !== docket && isChangeOf(other, docket))
    const { records, request } = isChanged ? nothing : asItStands(store, docket)
    if (records.length > 0) await handOver(store, records, request)
    await dockets.printAgain(docket.id)
  }
}

/**
 * A docket by what is known of its order now: dishes may have been voided since. None where this device can't tell, and
 * of a change, which stays what it was: the host has these as they were.
 */
function asItStands(store: AppStore, { id, source }: LostDocket): Slips {
  const ask = source.ask as OrderAsk
  try {
    if (staysAsItWas(ask)) return nothing
    const { records, request } = composeOrderSlips(store, ask, source.name)
    return { records: records.filter(({ slip_id }) => slip_id === id), request }
  } catch (error) {
    reportFailure('A lost docket was not composed', error)
    return nothing
  }
}

const nothing: Slips = { records: [], request: {} }
