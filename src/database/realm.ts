import { log } from '../common/log'
import { Editor, type Commit, type Table } from './editor'
import type { Query, Row } from './query'
import { ResultList, type Changes, type RecordChange, type ResultListener, type StoredRecord } from './results'
import type { RecordType } from './schema/kinds'
import type { Complaints } from './schema/records'

export type RecordListener<T extends RecordType> = (
  record: Row<T> | null,
  changes: { deleted: boolean; changedFields: string[] },
) => void

/** The records that match a query: as they are now, or followed with a listener. */
export interface Results<T extends RecordType> {
  readonly records: readonly Row<T>[]
  /** Called once with the content and no changes, then after every commit that touches it. Returns its removal. */
  addListener(listener: ResultListener<T>): () => void
}

interface Watch {
  readonly type: RecordType
  /** What there is to tell about a commit, fixed at the moment of the commit. */
  notice(changes: Map<string, RecordChange>): (() => void) | null
  removed?: boolean
}

/** The open database. Records are frozen and shared: a changed record is a new object, an unchanged one never is. */
export class Realm {
  isClosed = false
  isInTransaction = false
  private readonly tables: Map<RecordType, Map<string, StoredRecord>>
  private readonly watches = new Set<Watch>()
  private notices: Promise<void> = Promise.resolve()

  constructor(readonly path: string, schema: readonly RecordType[]) {
    this.tables = new Map(schema.map((type) => [type, new Map()]))
  }

  objects<T extends RecordType>(type: T, query: Query<T> = {}): Results<T> {
    const list = () => new ResultList(query as unknown as Query<RecordType>, this.tableOf(type).values())
    return {
      get records() {
        return list().records as readonly Row<T>[]
      },
      addListener: (listener) => this.watchResult(type, list(), listener as unknown as ResultListener<RecordType>),
    }
  }

  objectForPrimaryKey<T extends RecordType>(type: T, id: string): Row<T> | null {
    return (this.tableOf(type).get(id) as Row<T> | undefined) ?? null
  }

  /**
   * One synchronous block that changes records through its editor. Its end commits; an error inside undoes all of it
   * and reaches the caller.
   */
  write<R>(block: (edit: Editor) => R): R {
    if (this.isInTransaction) throw new Error('A write is open already')
    const edit = new Editor((type) => this.tableOf(type), complaints)
    this.isInTransaction = true
    try {
      const result = block(edit)
      this.apply(edit.commit())
      return result
    } finally {
      this.isInTransaction = false
      edit.close()
    }
  }

  /** Called after every commit that changed or deleted the record. Returns its removal. */
  addRecordListener<T extends RecordType>(type: T, id: string, listener: RecordListener<T>): () => void {
    return this.watch({
      type,
      notice(changes) {
        const change = changes.get(id)
        if (!change) return null
        const { before, after } = change as { before: Fields | null; after: Fields | null }
        const changedFields = after ? Object.keys(after).filter((field) => after[field] !== before?.[field]) : []
        return () => listener(after as Row<T> | null, { deleted: !after, changedFields })
      },
    })
  }

  close(): void {
    this.isClosed = true
    this.watches.clear()
  }

  private apply(commit: Commit): void {
    for (const [type, changes] of commit) {
      const table = this.tables.get(type)!
      for (const [id, { after }] of changes) {
        if (after) table.set(id, after)
        else table.delete(id)
      }
    }
    const notices = [...this.watches].flatMap((watch) => {
      const changes = commit.get(watch.type)
      const notice = changes && watch.notice(changes)
      return notice ? [{ watch, notice }] : []
    })
    for (const { watch, notice } of notices) this.tell(watch, notice)
  }

  private watchResult(type: RecordType, list: ResultList, listener: ResultListener<RecordType>): () => void {
    const notice = (changes: Changes) => {
      const records = list.records as readonly Row<RecordType>[]
      return () => listener(records, changes)
    }
    const watch: Watch = {
      type,
      notice(commit) {
        const changes = list.update(commit.values())
        return changes && notice(changes)
      },
    }
    const remove = this.watch(watch)
    this.tell(watch, notice({ insertions: [], deletions: [], modifications: [] }))
    return remove
  }

  private watch(watch: Watch): () => void {
    this.watches.add(watch)
    return () => {
      watch.removed = true
      this.watches.delete(watch)
    }
  }

  /** Listeners are called one after the other on a later turn, never from inside the write that they hear of. */
  private tell(watch: Watch, notice: () => void): void {
    this.notices = this.notices.then(() => {
      if (watch.removed || this.isClosed) return
      try {
        notice()
      } catch (error) {
        log(`A listener of ${watch.type.name} failed`, error)
      }
    })
  }

  private tableOf(type: RecordType): Table {
    if (this.isClosed) throw new Error('The database is closed')
    const table = this.tables.get(type)
    if (!table) throw new Error(`${type.name} is not a collection of this database`)
    return table
  }
}

type Fields = { [field: string]: unknown }

const told = new Set<string>()

const complaints: Complaints = {
  wrong: (message) => {
    throw new TypeError(message)
  },
  undeclared(message) {
    if (!told.has(message)) log(message)
    told.add(message)
  },
}
