import type { RecordType } from '../schema/kinds'
import { matcher, order, type Query, type Row } from './query'

/** Positions: insertions and modifications in the new list, deletions in the old one. */
export interface Changes {
  insertions: number[]
  deletions: number[]
  modifications: number[]
}

export type ResultListener<T extends RecordType> = (records: readonly Row<T>[], changes: Changes) => void

/** What one commit did to a record; null stands for "not there". */
export interface RecordChange {
  before: StoredRecord | null
  after: StoredRecord | null
  /** Fields that were set with `Editor.set`, and so replace what others have written. */
  set?: ReadonlySet<string>
}
export type StoredRecord = { readonly _id: string }

/** Up to so many changes are found in a list by binary search; for more it is quicker to go through the list once. */
const few = 100

/**
 * The records that match a query, as one frozen list that stays the same object until a commit touches it. Watched
 * results are kept up to date by what changed, so a commit costs the same however the query sorts and filters.
 */
export class ResultList {
  private readonly matches: (record: object) => boolean
  private readonly compare: (a: StoredRecord, b: StoredRecord) => number
  records: readonly StoredRecord[]

  constructor(query: Query<RecordType>, all: Iterable<StoredRecord>) {
    this.matches = matcher(query.where)
    this.compare = order(query)
    this.records = Object.freeze([...all].filter(this.matches).sort(this.compare))
  }

  /** Updates the list after a commit. Returns what has changed in it, or null if nothing has. */
  update(commit: Iterable<RecordChange>): Changes | null {
    const touched: RecordChange[] = []
    for (const change of commit) {
      const [before, after] = [this.matching(change.before), this.matching(change.after)]
      if (before || after) touched.push({ before, after })
    }
    if (!touched.length) return null

    const old = this.records
    const next = touched.length > few ? this.sortedAnew(touched) : this.patched(touched)
    this.records = Object.freeze(next)

    return {
      insertions: this.places(
        next,
        touched.filter(({ before }) => !before).map(({ after }) => after!),
      ),
      deletions: this.places(
        old,
        touched.filter(({ after }) => !after).map(({ before }) => before!),
      ),
      modifications: this.places(
        next,
        touched.flatMap(({ before, after }) => (before && after ? [after] : [])),
      ),
    }
  }

  private matching(record: StoredRecord | null): StoredRecord | null {
    return record && this.matches(record) ? record : null
  }

  private places(list: readonly StoredRecord[], records: readonly StoredRecord[]): number[] {
    if (records.length <= few) return records.map((record) => this.position(list, record)).sort((a, b) => a - b)
    const sought = new Set(records)
    return [...list.keys()].filter((place) => sought.has(list[place]))
  }

  private patched(changes: readonly RecordChange[]): StoredRecord[] {
    const list = [...this.records]
    for (const { before, after } of changes) {
      if (before && after && this.compare(before, after) === 0) {
        list[this.position(list, before)] = after
        continue
      }
      if (before) list.splice(this.position(list, before), 1)
      if (after) list.splice(this.position(list, after), 0, after)
    }
    return list
  }

  private sortedAnew(changes: readonly RecordChange[]): StoredRecord[] {
    const gone = new Set(changes.map(({ before }) => before))
    const added = changes.map(({ after }) => after).filter((record) => record !== null)
    return this.records
      .filter((record) => !gone.has(record))
      .concat(added)
      .sort(this.compare)
  }

  /** Where the record is, or would go. */
  private position(list: readonly StoredRecord[], record: StoredRecord): number {
    let low = 0
    let high = list.length
    while (low < high) {
      const middle = (low + high) >>> 1
      if (this.compare(list[middle], record) < 0) low = middle + 1
      else high = middle
    }
    return low
  }
}
