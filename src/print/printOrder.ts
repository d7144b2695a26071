import { now } from '../common/clock'
import { isDeletedOrder } from '../common/orderStatus'
import { string } from '../i18n'
import { dockets as atHost } from '../platform/printer'
import { reportFailure } from '../platform/reportFailure'
import { wait } from '../platform/timers'
import { showToast } from '../platform/toast'
import type { AppStore } from '../store'
import { isBluetoothReady } from './bluetooth'
import { handOver } from './handOver'
import { askStaff, type Answer } from './notices'
import {
  composeOrderSlips,
  docketsBefore,
  isDocket,
  nameOfOrder,
  storedOrder,
  withOrderOfNow,
  type Slips,
} from './orderSlips'
import type { OrderAsk, PrintResult } from './printAsk'
import { reportMissingFormat } from './reportMissingFormat'
import { troubleText } from './troubles'

/** Which print this is, and until when it makes itself. */
export interface Errand {
  /** Names the slips, see `composeOrderSlips`. */
  readonly name: string
  /** After that the kitchen may have heard of the order in person: staff are asked before its dockets print. */
  readonly until: number
  /** Whether staff may have told the kitchen already. */
  isTold?(): boolean
}

/** A line that was cut is back by then, or staff must know. */
const patienceWithHost = 60_000

/**
 * Puts the slips of an order on paper. When a bill fails, staff are told in passing. Nobody cooks what the kitchen
 * hasn't heard of: so the dockets are this device's to see to until the host has them, which sees them through.
 */
export async function printOrder(store: AppStore, asked: OrderAsk, errand: Errand): Promise<PrintResult> {
  reportMissingFormat(store.getState().realmReducer.restaurantDetail?.settings?.print)
  let bills: Promise<boolean> | undefined
  let first: OrderAsk | undefined
  for (let ask = asked; ; ask = withOrderOfNow(store, ask)) {
    const slips = compose(store, ask, errand, first)
    if (slips) first ??= ask
    if (slips?.records.length === 0) return 'nothingDue'
    if (slips) bills ??= printBills(store, slips, errand)
    const cause = slips ? await handToKitchen(store, ask, slips, errand) : string('slipNotComposed')
    if (!cause) return (await bills) ? 'printed' : 'failed'
    if ((await askAbout(store, ask, cause)) !== 'printAgain') return 'failed'
  }
}

/** Leaves an order to staff, unless it is called off meanwhile, or has got to the kitchen. */
function askAbout(store: AppStore, ask: OrderAsk, cause: string, isThere = () => false): Promise<Answer> {
  const title = string('orderNotPrinted', { order: nameOfOrder(store, ask) })
  return askStaff({ title, cause }, async () => isThere() || !nameOfOrder(store, ask))
}

function compose(store: AppStore, ask: OrderAsk, { name }: Errand, first?: OrderAsk): Slips | null {
  try {
    const { records, request } = composeOrderSlips(store, ask, name, first)
    return { records: records.length ? [...docketsBefore(store, ask), ...records] : [], request }
  } catch (error) {
    reportFailure('Slips not composed', error)
    return null
  }
}

/** Null once the host has the dockets or staff have told the kitchen themselves, else what is wrong with them. */
async function handToKitchen(
  store: AppStore,
  ask: OrderAsk,
  { records, request }: Slips,
  { until, isTold }: Errand,
): Promise<string | null> {
  const dockets = records.filter(isDocket)
  if (dockets.length === 0) return null
  let isThere = false
  let isCalledOff = false
  const remind = async () => {
    const counters = [...new Set(dockets.map(({ docket }) => docket!.counter))].join(', ')
    for (await wait(patienceWithHost); !isThere && !isCalledOff; await wait(patienceWithHost)) {
      const answer = await askAbout(store, ask, troubleText(counters, 'host'), () => isThere)
      isCalledOff = answer !== 'printAgain'
    }
  }
  void remind()
  const errand = { until, isTold, isCalledOff: () => isCalledOff }
  const { printed, cause } = await handOver(store, dockets, { ...request, ...errand })
  isThere = true
  if (isCalledOff) for (const { slip_id, docket } of dockets) void atHost.strikeOff(slip_id!, docket)
  return printed || isCalledOff ? null : (cause ?? string('somethingWentWrong'))
}

async function printBills(store: AppStore, { records, request }: Slips, { until }: Errand): Promise<boolean> {
  // Whoever has deleted an order is reading that.
  if (!isDeletedOrder(storedOrder(store.getState(), request.order_id ?? ''))) showToast(string('printingInProgress'))
  const bills = now() > until ? [] : records.filter((record) => !isDocket(record))
  if (bills.length === 0) return true
  return (await isBluetoothReady(store)) && (await handOver(store, bills, request)).printed
}
