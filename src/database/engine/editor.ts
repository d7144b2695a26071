import { Immer, current, isDraft } from 'immer'
import { now } from '../../common/clock'
import type { InputOf, RecordType } from '../schema/kinds'
import { newObjectId } from '../schema/objectId'
import { conform, strict, type Complaints } from '../schema/records'
import { matcher, type Row, type Where } from './query'
import type { RecordChange, StoredRecord } from './results'

/** Where an editor finds the records that it hasn't changed. */
export interface Source {
  find(type: RecordType, id: string): StoredRecord | null
  findAll(type: RecordType, where: object): StoredRecord[]
}

/** What a write owes about one record. */
export interface Owed {
  type: RecordType
  id: string
  what: object
}

export type Commit = Map<RecordType, Map<string, RecordChange>>

const immer = new Immer({ autoFreeze: false })

/** What a write block works with: drafts of records that can be changed in place and end with the block. */
export class Editor {
  private readonly edits = new Map<RecordType, Map<string, StoredRecord | null>>()
  private readonly setFields = new Map<object, Set<string>>()
  readonly owed: Owed[] = []

  constructor(
    private readonly source: Source,
    private readonly complaints: Complaints = strict,
  ) {}

  objectForPrimaryKey<T extends RecordType>(type: T, id: string): Row<T> | null {
    const edits = this.editsOf(type)
    if (!edits.has(id)) {
      const record = this.source.find(type, id)
      if (!record) return null
      edits.set(id, immer.createDraft(record))
    }
    return edits.get(id) as Row<T> | null
  }

  objects<T extends RecordType>(type: T, where: Where<T> = {}): Row<T>[] {
    const edits = this.editsOf(type)
    const matches = matcher(where)
    const edited = [...edits].filter(([, draft]) => draft && matches(draft)).map(([id]) => id)
    const others = this.source
      .findAll(type, where)
      .map(({ _id }) => _id)
      .filter((id) => !edits.has(id))
    return [...edited, ...others].sort().map((id) => this.objectForPrimaryKey(type, id)!)
  }

  create<T extends RecordType>(type: T, input: InputOf<T>): Row<T> {
    const id = (input as Partial<StoredRecord>)._id ?? newObjectId(now())
    const record = conform(type, { ...input, _id: id }, this.complaints)
    const { _id } = record as unknown as StoredRecord
    if (this.objectForPrimaryKey(type, _id)) throw new Error(`${type.name} ${_id} is there already`)
    const draft = immer.createDraft(record as unknown as StoredRecord)
    this.editsOf(type).set(_id, draft)
    return draft as Row<T>
  }

  /**
   * Sets a field to exactly this value, whatever other devices have done to it meanwhile. A plain assignment to a
   * running total or a keyed list is sent as a difference, which adds up with theirs.
   */
  set<R extends StoredRecord, F extends keyof R & string>(draft: R, field: F, value: R[F]): void {
    draft[field] = value
    this.setFields.set(draft, (this.setFields.get(draft) ?? new Set<string>()).add(field))
  }

  delete(type: RecordType, id: string): void {
    if (this.objectForPrimaryKey(type, id)) this.editsOf(type).set(id, null)
  }

  /** Stores with this write what must follow from it. The realm hands that over once the write is safe. */
  owe(type: RecordType, id: string, what: object): void {
    this.owed.push({ type, id, what })
  }

  /** Returns what the block has changed; throws if a value doesn't fit its declaration. */
  commit(): Commit {
    const commit: Commit = new Map()
    for (const [type, edits] of this.edits) {
      const changes = new Map<string, RecordChange>()
      for (const [id, draft] of edits) {
        const before = this.source.find(type, id)
        const after = draft && (conform(type, current(draft), this.complaints, before) as unknown as StoredRecord)
        if (after && after._id !== id) throw new TypeError(`${type.name}._id can't change`)
        const set = draft && this.setFields.get(draft)
        if (set) changes.set(id, { before, after, set })
        else if (after !== before) changes.set(id, { before, after })
      }
      if (changes.size) commit.set(type, changes)
    }
    return commit
  }

  /** Makes the drafts unusable, so that code that has kept one fails at once instead of changing nothing in silence. */
  close(): void {
    for (const edits of this.edits.values()) {
      for (const draft of edits.values()) if (isDraft(draft)) immer.finishDraft(draft!)
    }
  }

  private editsOf(type: RecordType): Map<string, StoredRecord | null> {
    let edits = this.edits.get(type)
    if (!edits) this.edits.set(type, (edits = new Map()))
    return edits
  }
}
