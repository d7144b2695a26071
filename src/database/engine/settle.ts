import type { Editor } from './editor'
import type { Touched } from './sync/protocol'

/**
 * Works out again what is computed from other records, where writes of one device (`mine`) have met writes of others
 * that it didn't know of (`theirs`).
 */
export type Settle = (edit: Editor, mine: Touched, theirs: Touched) => void
