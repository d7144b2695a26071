import { useSyncExternalStore } from 'react'
import { sum } from '../billing/amounts'
import { reportFailure } from '../platform/reportFailure'
import { storedList } from '../platform/storedList'

const losses = storedList<{ records: number }>('recordsLost')
const listeners = new Set<() => void>()
let unread = 0

/** How many records are gone for good, of those that staff haven't read of yet. */
export const lostRecords = (): number => unread
export const useLostRecords = (): number => useSyncExternalStore(follow, lostRecords)

/** An older back-up was put back at the server. Staff have to know what the devices can't bring back. */
export async function noteLoss(records: number): Promise<void> {
  reportFailure('Device sync', new Error(`The server has lost ${records} records for good`))
  await losses.change((known) => [...(known ?? []), { records }])
  await tellOfLosses()
}

/** Tells of what was lost until somebody has read it, also after a restart. */
export async function tellOfLosses(): Promise<void> {
  tell(sum((await losses.read()) ?? [], ({ records }) => records))
}

export function forgetLosses(): void {
  tell(0)
  void losses.change(() => [])
}

function tell(records: number): void {
  unread = records
  listeners.forEach((listener) => listener())
}

function follow(listener: () => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}
