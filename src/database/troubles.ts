import { useSyncExternalStore } from 'react'
import { sum } from '../billing/amounts'
import { reportFailure } from '../platform/reportFailure'
import { storedList } from '../platform/storedList'
import { after } from '../platform/timers'

const warnAgain = 15 * 60_000

/** What staff must know of the records on this device and at the server. */
export interface Trouble {
  name: 'deviceFull' | 'deviceLoggedOut' | 'recordsLost'
  /** How many are concerned, where that is known. */
  records?: number
}

const losses = storedList<{ records: number }>('recordsLost')
/** Those that staff have read of and that go on: they hear of them again. */
const read = new Set<Trouble['name']>()
const listeners = new Set<() => void>()
let troubles: readonly Trouble[] = []

export const openTroubles = (): readonly Trouble[] => troubles
export const useTroubles = (): readonly Trouble[] => useSyncExternalStore(follow, openTroubles)

/** Staff may go on serving, but must know that their orders are in one place only. */
export function warn(name: 'deviceFull' | 'deviceLoggedOut', cause: unknown): void {
  if (read.has(name) || troubles.some((trouble) => trouble.name === name)) return
  reportFailure(`Device sync: ${name}`, cause)
  change([...troubles, { name }])
}

/**
 * An older back-up was put back at the server. Staff have to know what the devices can't bring back: these records, and
 * in any case the dockets that waited there for a printer.
 */
export async function noteLoss(records: number): Promise<void> {
  reportFailure('Device sync', new Error(`The server is back at an older back-up, records that differ: ${records}`))
  await losses.change((known) => [...(known ?? []), { records }])
  await tellOfLosses()
}

/** Tells of what was lost until somebody has read it, also after a restart. */
export async function tellOfLosses(): Promise<void> {
  const known = (await losses.read()) ?? []
  const others = troubles.filter(({ name }) => name !== 'recordsLost')
  const records = sum(known, (loss) => loss.records)
  change(known.length ? [...others, { name: 'recordsLost', records }] : others)
}

/** Somebody has read it. */
export function closeTrouble({ name }: Trouble): void {
  change(troubles.filter((trouble) => trouble.name !== name))
  if (name === 'recordsLost') return void losses.change(() => [])
  read.add(name)
  after(warnAgain, () => read.delete(name))
}

function change(next: readonly Trouble[]): void {
  troubles = next
  listeners.forEach((listener) => listener())
}

function follow(listener: () => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}
