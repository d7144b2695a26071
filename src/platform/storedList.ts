import { reportFailure } from './reportFailure'
import { storage, type StorageKey } from './storage'

export interface StoredList<T> {
  /** With all changes so far; null when nothing was ever stored, or nothing that can be read. */
  read(): Promise<T[] | null>
  /** Without an answer of `next` the list stays as it is. */
  change(next: (entries: T[] | null) => T[] | undefined): Promise<void>
}

/** A list that outlives a restart. One change waits for another: two at once would lose an entry. */
export function storedList<T>(key: StorageKey): StoredList<T> {
  let lastChange: Promise<void> = Promise.resolve()
  const stored = async (): Promise<T[] | null> => {
    const text = await storage.get(key)
    return text === null ? null : JSON.parse(text)
  }
  const attempt = async <R>(work: () => Promise<R>): Promise<R | null> => {
    try {
      return await work()
    } catch (error) {
      reportFailure(key, error)
      return null
    }
  }
  return {
    read: () => attempt(() => lastChange.then(stored)),
    change(next) {
      lastChange = lastChange.then(async () => {
        await attempt(async () => {
          const entries = next(await stored())
          if (entries) await storage.set(key, JSON.stringify(entries))
        })
      })
      return lastChange
    },
  }
}
