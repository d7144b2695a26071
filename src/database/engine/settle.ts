import type { Editor } from './editor'
import type { Touched } from './sync/protocol'

/**
 * Computes again what follows from other records, above all bills, where writes of one device (`mine`) have met writes
 * of others that it didn't know (`theirs`).
 */
export type Settle = (edit: Editor, mine: Touched, theirs: Touched) => void
