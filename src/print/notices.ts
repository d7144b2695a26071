import { useSyncExternalStore } from 'react'

/** A docket that nobody has printed, until staff deal with it. */
export interface Notice {
  title: string
  cause: string
  printAgain(): void
  strikeOff(): void
}

const listeners = new Set<() => void>()
let notices: readonly Notice[] = []

/** Returns what takes it away again. */
export function showNotice(notice: Notice): () => void {
  change([...notices, notice])
  return () => change(notices.filter((other) => other !== notice))
}

/** Oldest first. */
export const useNotices = (): readonly Notice[] => useSyncExternalStore(follow, () => notices)

function change(left: readonly Notice[]): void {
  notices = left
  listeners.forEach((listener) => listener())
}

function follow(listener: () => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}
