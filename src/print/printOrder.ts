import { string } from '../i18n'
import { isOnPaper, outcomeOf, unanswered } from '../platform/printer'
import { reportFailure } from '../platform/reportFailure'
import { showToast } from '../platform/toast'
import type { AppStore } from '../store'
import { isBluetoothReady } from './bluetooth'
import { counterNamesOf, handOver } from './handOver'
import { askStaff } from './notices'
import { asItStands, composeOrderSlips, nameOfOrder, type Slips } from './orderSlips'
import type { OrderAsk, PrintResult } from './printAsk'
import { addressOf, isDocket, type AnyRecord } from './renderJobs'
import { reportMissingFormat } from './reportMissingFormat'
import { tellingOnce, troubleIn, troubleText } from './troubles'

/** How far an order's slips have got. After a restart of the app, what a write owes goes on from there. */
export interface Progress {
  /** Names the slips, see `composeOrderSlips`. */
  readonly name: string
  /** The kitchen may have heard of the order in person by now, so staff are asked before its dockets print. */
  readonly isLate: boolean
  /** The dockets that the host has had, by counter. It alone knows what became of them. */
  readonly handedOver: { readonly [counter: string]: readonly string[] }
  note(counter: string, slipIds: readonly string[]): void
}

/**
 * Puts the slips of an order on paper. When a bill fails, staff are told in passing. The kitchen's dockets are seen
 * through: nobody cooks what it hasn't heard of, so this ends when it has them or staff have struck them off.
 */
export async function printOrder(store: AppStore, ask: OrderAsk, progress: Progress): Promise<PrintResult> {
  const slips = await composeOrAsk(store, ask, progress)
  if (!slips) return 'failed'
  const { records, request } = slips
  const dockets = records.filter((record) => isDocket(record, request))
  const others = progress.isLate ? [] : records.filter((record) => !dockets.includes(record))
  if (dockets.length + others.length === 0) return 'nothingDue'
  reportMissingFormat(store.getState().realmReducer.restaurantDetail?.settings?.print)

  const printers = [...new Set(dockets.map(addressOf))]
  const ends = await Promise.all([
    others.length === 0 || send(store, { request, records: others }).then((end) => end === 'onPaper'),
    ...printers.map((address) => {
      const ofPrinter = dockets.filter((record) => addressOf(record) === address)
      return seeThrough(store, ask, progress, { request, records: ofPrinter })
    }),
  ])
  return ends.every(Boolean) ? 'printed' : 'failed'
}

/** Null when staff will tell the kitchen themselves. */
async function composeOrAsk(store: AppStore, asked: OrderAsk, { name }: Progress): Promise<Slips | null> {
  for (let ask = asked; ; ask = asItStands(store, ask)) {
    try {
      return composeOrderSlips(store, ask, name)
    } catch (error) {
      reportFailure('Slips not composed', error)
      const title = string('orderNotPrinted', { order: nameOfOrder(store, ask) })
      const isCalledOff = async () => !nameOfOrder(store, ask)
      const answer = await askStaff({ title, cause: string('slipNotComposed') }, isCalledOff)
      if (answer !== 'printAgain') return null
    }
  }
}

/** Sees the dockets for one printer through. Tells whether the kitchen has them. */
async function seeThrough(store: AppStore, ask: OrderAsk, progress: Progress, first: Slips): Promise<boolean> {
  const counters = countersOf(first)
  const counter = Object.values(counterNamesOf(store.getState(), first.records)).join(', ')
  const title = string('docketNotPrinted', { order: first.request.ownOrderName ?? '', counter })
  /** Dishes may have been voided since `earlier` was composed, and the counters may have another printer. */
  const renewed = (earlier: Slips): Slips => {
    try {
      const { records, request } = composeOrderSlips(store, asItStands(store, ask), progress.name)
      const isDue = (record: AnyRecord) => isDocket(record, request) && counters.includes(counterOf(record))
      return { records: records.filter(isDue), request }
    } catch {
      return earlier
    }
  }

  let end = await endOfEarlier(progress, first, counter)
  for (let slips = first; slips.records.length > 0; slips = renewed(slips)) {
    const note = () => countersOf(slips).forEach((id) => progress.note(id, idsAt(id, slips)))
    end ??= await send(store, slips, note)
    if (end === 'onPaper') return true
    const isSettled = async () => {
      const due = renewed(slips)
      return due.records.length === 0 || (await areOnPaper(slips)) || areOnPaper(due)
    }
    const answer = await askStaff({ title, cause: end.cause }, isSettled)
    if (answer !== 'printAgain') return answer === 'settled'
    end = null
  }
  return true
}

type End = 'onPaper' | { cause: string }

/** What became of the dockets that an earlier run of the app has left open; null if they have yet to be handed over. */
async function endOfEarlier({ handedOver, isLate }: Progress, slips: Slips, counter: string): Promise<End | null> {
  const ids = countersOf(slips).flatMap((id) => handedOver[id] ?? [])
  if (ids.length > 0) {
    const outcomes = await Promise.all(ids.map((id) => outcomeOf(id, unanswered, tellingOnce(counter))))
    const trouble = outcomes.map(troubleIn).find(Boolean)
    return trouble ? { cause: troubleText(counter, trouble) } : 'onPaper'
  }
  if (!isLate) return null
  return (await areOnPaper(slips)) ? 'onPaper' : { cause: string('appClosedBeforePrint') }
}

async function send(store: AppStore, { records, request }: Slips, onHandedOver?: () => void): Promise<End> {
  if (!(await isBluetoothReady(store))) return { cause: string('turnOnBluetooth') }
  showToast(string('printingInProgress'))
  const { printed, cause } = await handOver(store, records, { ...request, onHandedOver })
  return printed ? 'onPaper' : { cause: cause ?? string('somethingWentWrong') }
}

const areOnPaper = async ({ records }: Slips): Promise<boolean> =>
  (await Promise.all(records.map(({ slip_id = '' }) => isOnPaper(slip_id)))).every(Boolean)

const counterOf = ({ ptr_id }: AnyRecord): string => ptr_id ?? ''

const countersOf = ({ records }: Slips): string[] => [...new Set(records.map(counterOf))]

const idsAt = (counter: string, { records }: Slips): string[] =>
  records.flatMap((record) => (counterOf(record) === counter ? (record.slip_id ?? []) : []))
