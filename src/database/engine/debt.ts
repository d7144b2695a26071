import type { StoredRecord } from './results'

/** Something that must follow from a write, even if the window closes right after it. */
export interface Debt {
  /** As old as its write, and the same after a restart. */
  readonly id: string
  /** Names the collection of the record that it is about. */
  readonly type: string
  /** As the write left it. */
  record: StoredRecord
  readonly what: object
}

/** Resolves when the debt is settled; one that isn't is handed over again at the next start. */
export type Payer = (debt: Debt) => Promise<unknown>
