import type { PrinterTrouble, SlipOutcome } from '../common/hostCalls'
import { log } from '../common/log'
import { string } from '../i18n'
import { outcomeOf } from '../platform/printer'
import { storage } from '../platform/storage'
import { wait } from '../platform/timers'
import { POSPrinterCommand, type PrintJob } from './driver'
import { showNotice } from './notices'
import { tellingOnce, troubleText } from './troubles'

/** The kitchen's slips of one print, with the names by which staff know the order and the counter. */
export interface Dockets {
  order: string
  counter: string
  jobs: readonly PrintJob[]
  /** Why they were given up; none while they wait. */
  cause?: string
}

const lookAgainAfter = 10_000

/**
 * The dockets that are neither on paper nor struck off. They are kept on the device, so that a restart of the app loses
 * none.
 */
const owed = new Set<Dockets>()

/** Waits for the outcome of each job, and tells staff of those that are lost. */
export async function seeThrough(dockets: Dockets, outcomes: readonly Promise<SlipOutcome>[]): Promise<void> {
  owe(dockets)
  const troubles = (await Promise.all(outcomes)).map(troubleIn)
  const trouble = troubles.find(Boolean)
  const jobs = dockets.jobs.filter((_, index) => troubles[index])
  if (trouble) giveUp({ ...dockets, jobs }, troubleText(dockets.counter, trouble))
  settle(dockets)
}

/** Nobody cooks what the kitchen hasn't heard of, so the message stays until somebody has dealt with it. */
export function giveUp({ order, counter, jobs }: Dockets, cause: string): void {
  const lost = { order, counter, jobs, cause }
  owe(lost)
  const strikeOff = () => {
    takeAway()
    settle(lost)
  }
  const printAgain = () => {
    // The jobs keep their ids: if only the host was out of reach, what it has printed meanwhile isn't cooked twice.
    void seeThrough({ order, counter, jobs }, POSPrinterCommand(jobs, null, tellingOnce(counter)))
    strikeOff()
  }
  const takeAway = showNotice({ title: string('docketNotPrinted', { order, counter }), cause, printAgain, strikeOff })
  void strikeOffOncePrinted(lost, strikeOff)
}

/** A host that was out of reach may have printed it all the same, and staff may have printed it by hand. */
async function strikeOffOncePrinted(lost: Dockets, strikeOff: () => void): Promise<void> {
  while (owed.has(lost)) {
    const outcomes = await Promise.all(lost.jobs.map(({ id }) => outcomeOf(id, { waitsFor: null })))
    if (!outcomes.some(troubleIn)) return strikeOff()
    await wait(lookAgainAfter)
  }
}

let resumed: Promise<void> | undefined
const takenUp = new Set<string>()

/** Takes up, once, what the app's last run left open. */
export function resumeOwedDockets(): Promise<void> {
  return (resumed ??= resume().catch((error) => log('Owed dockets were not read', error)))
}

/** Whether `resumeOwedDockets` has found this slip, and so sees to it. */
export const isTakenUp = (slipId: string): boolean => takenUp.has(slipId)

async function resume(): Promise<void> {
  const kept: Dockets[] = JSON.parse((await storage.get('owedDockets')) ?? '[]')
  for (const { id } of kept.flatMap(({ jobs }) => jobs)) takenUp.add(id)
  for (const dockets of kept) {
    if (dockets.cause) giveUp(dockets, dockets.cause)
    else
      void seeThrough(
        dockets,
        dockets.jobs.map(({ id }) => outcomeOf(id, { waitsFor: null })),
      )
  }
}

/** Why a slip isn't on paper; null if it is, or if one printed by hand has replaced it. */
export const troubleIn = (outcome: SlipOutcome): PrinterTrouble | null =>
  outcome.printed || outcome.trouble === 'replaced' ? null : outcome.trouble

function owe(dockets: Dockets): void {
  owed.add(dockets)
  keep()
}

function settle(dockets: Dockets): void {
  owed.delete(dockets)
  keep()
}

let lastKept = Promise.resolve()

/** Resolves when all that is owed by now is on the disk. */
export const docketsKept = (): Promise<void> => lastKept

/** What the last run has kept is read first, or it would be overwritten. */
function keep(): void {
  lastKept = resumeOwedDockets()
    .then(() => storage.set('owedDockets', JSON.stringify([...owed])))
    .catch((error) => log('Owed dockets were not kept', error))
}
