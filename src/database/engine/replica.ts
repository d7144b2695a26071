import { now } from '../../common/clock'
import { difference, isEqual, merge, setting } from '../schema/changes'
import type { RecordType } from '../schema/kinds'
import { newObjectId } from '../schema/objectId'
import { conform, type Complaints } from '../schema/records'
import type { Commit, Source } from './editor'
import { matcher } from './query'
import type { RecordChange, StoredRecord } from './results'
import type { Change, Cursor, Unit } from './sync/protocol'

/** A record as the server has it; null if the server has none. */
export interface ServerRecord {
  type: RecordType
  id: string
  record: StoredRecord | null
}

/** Values by collection and record id. */
class RecordMap<V> {
  private readonly maps = new Map<RecordType, Map<string, V>>()

  of(type: RecordType): Map<string, V> {
    let map = this.maps.get(type)
    if (!map) this.maps.set(type, (map = new Map()))
    return map
  }

  *[Symbol.iterator](): IterableIterator<[RecordType, string, V]> {
    for (const [type, map] of this.maps) for (const [id, value] of map) yield [type, id, value]
  }
}

/**
 * The records as this device shows them: the server's versions with this device's unsent units applied on top. When the
 * server's version changes, the unsent units are applied to it again.
 */
export class Replica implements Source {
  readonly unsent: Unit[] = []
  /** How far the records include the server's units. */
  seen: Cursor | null = null
  private readonly types: Map<string, RecordType>
  private readonly tables: Map<RecordType, Map<string, StoredRecord>>
  /**
   * The server's versions of those records that unsent units have changed. Of all others the tables hold the server's
   * version itself.
   */
  private readonly underneath = new RecordMap<StoredRecord | null>()
  private readonly checked = new WeakSet<object>()

  constructor(
    schema: readonly RecordType[],
    private readonly complaints: Complaints,
  ) {
    this.types = new Map(schema.map((type) => [type.name, type]))
    this.tables = new Map(schema.map((type) => [type, new Map()]))
  }

  all(type: RecordType): IterableIterator<StoredRecord> {
    return this.table(type).values()
  }

  find(type: RecordType, id: string): StoredRecord | null {
    return this.table(type).get(id) ?? null
  }

  findAll(type: RecordType, where: object): StoredRecord[] {
    return [...this.all(type)].filter(matcher(where))
  }

  /** Fills an empty replica with what the device kept. */
  restore(records: Iterable<ServerRecord>, units: readonly Unit[]): void {
    for (const { type, id, record } of records) if (record) this.table(type).set(id, record)
    this.unsent.push(...units)
    for (const [type, id, changes] of this.byRecord(units)) {
      const before = this.find(type, id)
      this.cover(type, id, before)
      this.show(type, id, this.applied(type, before, changes))
    }
  }

  /** Takes in a write of this device. Null when it changed nothing. */
  edit(unitId: string, edits: Commit): { unit: Unit; commit: Commit } | null {
    const changes = changesOf(edits)
    if (!changes.length) return null
    const commit: Commit = new Map()
    for (const change of changes) {
      const type = this.types.get(change.type)!
      const { before, after } = edits.get(type)!.get(change.id)!
      this.cover(type, change.id, before)
      // The server will merge this same patch, so the device merges it too instead of taking the edited record: both
      // end up with the same.
      const merged = change.patch ? merge(type, before!, change.patch) : after
      note(commit, type, change.id, { before, after: merged })
      this.show(type, change.id, merged)
    }
    // What this device is giving back covers whatever was done to it since.
    const returned = this.unsent.find((each) => each.changes.some(({ asOf }) => asOf))
    const unit = { id: unitId, changes, seen: returned ? returned.seen : this.seen }
    this.unsent.push(unit)
    return { unit, commit }
  }

  /**
   * For a server that has lost records, or what was done to them: where `theirs` differs from what it had, it gets that
   * back, one record at a time because it may refuse one. `asOf`: when this device had last heard it before.
   */
  bringBack(theirs: readonly Change[], asOf: number): void {
    const gifts = theirs.flatMap(({ type, id, record: left = null }): Unit[] => {
      const record = this.serverRecord(this.types.get(type)!, id)
      if (!record || isEqual(record, left)) return []
      return [{ id: newObjectId(now()), changes: [{ type, id, record, asOf }], seen: this.seen }]
    })
    this.unsent.unshift(...gifts)
  }

  /** What these versions of the server's change in those that it had told before. */
  changedBy(theirs: readonly Change[]): Change[] {
    const commit: Commit = new Map()
    for (const { type: name, id, record = null } of theirs) {
      const type = this.types.get(name)!
      note(commit, type, id, { before: this.serverRecord(type, id), after: record as StoredRecord | null })
    }
    return changesOf(commit)
  }

  /** Checks a whole record before `receive` gets it, so that long news can be checked part by part. */
  check(change: Change): Change {
    const type = this.types.get(change.type)
    if (!type || !change.record) return change
    const shown = this.find(type, change.id)
    const sound = conform(type, change.record, this.complaints)
    const record = isEqual(shown, sound) ? shown! : sound
    this.checked.add(record)
    return { ...change, record }
  }

  /**
   * Takes in the server's news and drops the units that the server has stored or refused (`settled`). Records that the
   * device no longer needs are deleted, unless an unsent unit has changed them. Returns the changes for the app, and
   * the server's versions for the disk.
   */
  receive(
    news: readonly Change[],
    settled: ReadonlySet<string>,
    isWanted: (type: RecordType, record: StoredRecord) => boolean,
  ): { commit: Commit; confirmed: ServerRecord[] } {
    const arrived = this.byRecord([{ changes: news }])
    for (const [type, id] of this.byRecord(this.unsent.filter((unit) => settled.has(unit.id)))) {
      if (!arrived.of(type).has(id)) arrived.of(type).set(id, [])
    }
    const remaining = this.unsent.filter(({ id }) => !settled.has(id))
    this.unsent.splice(0, this.unsent.length, ...remaining)

    const unsentChanges = this.byRecord(remaining)
    const commit: Commit = new Map()
    const confirmed: ServerRecord[] = []
    for (const [type, id, changes] of arrived) {
      const latest = this.applied(type, this.serverRecord(type, id), changes)
      const own = unsentChanges.of(type).get(id)
      const record = latest && (own || isWanted(type, latest)) ? latest : null
      confirmed.push({ type, id, record })
      if (own) this.underneath.of(type).set(id, record)
      else this.underneath.of(type).delete(id)
      const before = this.find(type, id)
      const after = own ? this.applied(type, record, own) : record
      if (isEqual(before, after)) continue
      note(commit, type, id, { before, after })
      this.show(type, id, after)
    }
    return { commit, confirmed }
  }

  /** Whether a record has changes that the server may not have. */
  isUnsent(type: RecordType, id: string): boolean {
    return this.underneath.of(type).has(id)
  }

  /** Whether a record was created on this device and the server hasn't stored it yet. */
  isUnconfirmed(type: RecordType, id: string): boolean {
    return this.isUnsent(type, id) && !this.serverRecord(type, id)
  }

  /** The server's version of a record. */
  serverRecord(type: RecordType, id: string): StoredRecord | null {
    const underneath = this.underneath.of(type)
    return underneath.has(id) ? underneath.get(id)! : this.find(type, id)
  }

  /** All records of a collection, in the server's version. */
  *serverRecords(type: RecordType): IterableIterator<StoredRecord> {
    const underneath = this.underneath.of(type)
    for (const record of underneath.values()) if (record) yield record
    for (const [id, record] of this.table(type)) if (!underneath.has(id)) yield record
  }

  private table(type: RecordType): Map<string, StoredRecord> {
    const table = this.tables.get(type)
    if (!table) throw new Error(`${type.name} is not a collection of this database`)
    return table
  }

  private cover(type: RecordType, id: string, record: StoredRecord | null): void {
    const underneath = this.underneath.of(type)
    if (!underneath.has(id)) underneath.set(id, record)
  }

  private show(type: RecordType, id: string, record: StoredRecord | null): void {
    if (record) this.table(type).set(id, record)
    else this.table(type).delete(id)
  }

  /** The record after these changes, with wrong values left out and missing fields filled with nulls. */
  private applied(type: RecordType, before: StoredRecord | null, changes: readonly Change[]): StoredRecord | null {
    const last = changes.at(-1)?.record
    if (last && this.checked.has(last)) return last as StoredRecord
    const sound = (record: object) => conform(type, record, this.complaints, before) as unknown as StoredRecord
    const after = changes.reduce<StoredRecord | null>((current, { record, patch }) => {
      if (record) return sound(record)
      return patch && current ? merge(type, current, patch) : null
    }, before)
    return after && changes.at(-1)?.patch ? sound(after) : after
  }

  private byRecord(units: readonly Pick<Unit, 'changes'>[]): RecordMap<Change[]> {
    const all = new RecordMap<Change[]>()
    for (const change of units.flatMap(({ changes }) => changes)) {
      const type = this.types.get(change.type)
      if (!type) continue
      const changes = all.of(type).get(change.id)
      if (changes) changes.push(change)
      else all.of(type).set(change.id, [change])
    }
    return all
  }
}

/** A commit in the form in which it is sent: new records whole, changed ones as patches. */
export function changesOf(edits: Commit): Change[] {
  return [...edits].flatMap(([type, records]) =>
    [...records].flatMap(([id, { before, after, set }]): Change[] => {
      if (!after) return [{ type: type.name, id }]
      if (!before) return [{ type: type.name, id, record: after }]
      const changed = difference(type, before, after)
      const patch = set ? { ...changed, ...setting(type, after, set) } : changed
      return patch ? [{ type: type.name, id, patch }] : []
    }),
  )
}

/** Two commits as one. */
export function followedBy(commit: Commit, next: Commit): Commit {
  const both: Commit = new Map([...commit].map(([type, changes]) => [type, new Map(changes)]))
  for (const [type, changes] of next) {
    for (const [id, { before, after }] of changes) {
      const earlier = commit.get(type)?.get(id)
      note(both, type, id, { before: earlier ? earlier.before : before, after })
    }
  }
  return both
}

function note(commit: Commit, type: RecordType, id: string, change: RecordChange): void {
  const changes = commit.get(type)
  if (changes) changes.set(id, change)
  else commit.set(type, new Map([[id, change]]))
}
