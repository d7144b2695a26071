import { useSyncExternalStore } from 'react'
import { newUuid } from '../common/randomText'
import { wait } from '../platform/timers'

/** A docket that nobody has printed, until staff deal with it. */
export interface Notice {
  id: string
  title: string
  cause: string
  printAgain(): void
  strikeOff(): void
}

export type Answer = 'printAgain' | 'strikeOff' | 'settled'

const lookAgainAfter = 1000

const listeners = new Set<() => void>()
/** Those of this device, which can't reach the host or can't make a slip up. */
let own: readonly Notice[] = []
let lost: readonly Notice[] = []
let all: readonly Notice[] = []

/** Leaves it to staff what becomes of an order's dockets. The question goes by itself once `isSettled` says so. */
export function askStaff(
  question: Pick<Notice, 'title' | 'cause'>,
  isSettled: () => Promise<boolean>,
): Promise<Answer> {
  return new Promise((resolve) => {
    const answer = (given: Answer) => () => {
      own = own.filter((other) => other !== notice)
      change()
      resolve(given)
    }
    const notice: Notice = {
      id: newUuid(),
      ...question,
      printAgain: answer('printAgain'),
      strikeOff: answer('strikeOff'),
    }
    const followUp = async () => {
      for (; own.includes(notice); await wait(lookAgainAfter)) if (await isSettled()) answer('settled')()
    }
    own = [...own, notice]
    change()
    void followUp()
  })
}

export const openLost = (): readonly Notice[] => lost

/** The dockets that the host has lost, as far as they are this device's to tell of. */
export function showLost(notices: readonly Notice[]): void {
  if (JSON.stringify(notices) === JSON.stringify(lost)) return
  lost = notices
  change()
}

/** Oldest first. */
export const openNotices = (): readonly Notice[] => all
export const useNotices = (): readonly Notice[] => useSyncExternalStore(follow, openNotices)

function change(): void {
  all = [...own, ...lost]
  listeners.forEach((listener) => listener())
}

function follow(listener: () => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}
