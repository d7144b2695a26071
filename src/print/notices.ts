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

const lookAgainAfter = 10_000

const listeners = new Set<() => void>()
let notices: readonly Notice[] = []

/** Leaves it to staff what becomes of a docket. The question goes by itself once `isSettled` says so. */
export function askStaff(
  question: Pick<Notice, 'title' | 'cause'>,
  isSettled: () => Promise<boolean>,
): Promise<Answer> {
  return new Promise((resolve) => {
    const answer = (given: Answer) => () => {
      change(notices.filter((other) => other !== notice))
      resolve(given)
    }
    const notice: Notice = {
      id: newUuid(),
      ...question,
      printAgain: answer('printAgain'),
      strikeOff: answer('strikeOff'),
    }
    const followUp = async () => {
      for (; notices.includes(notice); await wait(lookAgainAfter)) if (await isSettled()) answer('settled')()
    }
    change([...notices, notice])
    void followUp()
  })
}

/** Oldest first. */
export const openNotices = (): readonly Notice[] => notices
export const useNotices = (): readonly Notice[] => useSyncExternalStore(follow, openNotices)

function change(left: readonly Notice[]): void {
  notices = left
  listeners.forEach((listener) => listener())
}

function follow(listener: () => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}
