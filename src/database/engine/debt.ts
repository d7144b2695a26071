import type { StoredRecord } from './results'

/** Something that must follow from a write, even if the window closes right after it. */
export interface Debt {
  /** Begins with the time of its write, and stays the same after a restart. */
  readonly id: string
  /** The name of the collection that `record` belongs to. */
  readonly type: string
  /** The record that it is about, as the write left it. */
  record: StoredRecord
  readonly what: object
  /** Staff were asked to see to it themselves. It is still done, but may be known already. */
  isLeftToStaff?: boolean
}

/**
 * Does what a write owes, and resolves when that is done. A debt whose payer never got so far is handed over again at
 * the next start.
 */
export type Payer = (debt: Debt) => Promise<unknown>
