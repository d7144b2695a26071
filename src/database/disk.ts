import type { RecordFile } from '../platform/recordFiles'
import type { Replica, ServiceRecord } from './replica'
import type { StoredRecord } from './results'
import { deepFreeze } from './schema/changes'
import type { RecordType } from './schema/kinds'
import { conform, type Complaints } from './schema/records'
import type { Cursor, Unit, Wanted } from './sync/protocol'

/** What the device remembers besides records and units. */
export interface Notes {
  /** Names this copy of the database to the service. */
  device: string
  /** How far the records follow the service; null when it has to send them from the start. */
  cursor: Cursor | null
  /** The first download is through: from then on the app can work with what there is. */
  isFilled: boolean
  /** What of each collection is here as a whole. */
  held: Wanted
  /** The conditions that this was fetched for, apart from the first id. */
  conditions: { readonly [type: string]: string }
  /** By how much the service's clock is ahead of this device's, in milliseconds. */
  clockOffset: number
  /** The service's clock when it last sent something. */
  heardAt: number
}

export interface Kept {
  records: ServiceRecord[]
  units: Unit[]
  notes: Notes | null
}

type Row = [key: string, text: string | null]

/** More changed records than this are put back into their collection's one row. */
const manyRows = 200

/**
 * The database on the device's disk. A collection is one long row, which browsers read several times faster than
 * thousands of short ones; records that changed since then have rows of their own beside it.
 *
 *     all/order_detail          [record, …]
 *     one/order_detail/65a…     record, or null when it is gone
 *     unit/0000000042           a write that the service may not have yet
 *     refused/65a…              a write that the service did not take
 *     notes, types
 */
export class Disk {
  private readonly loose = new Map<string, Set<string>>()
  private readonly unitRows = new Map<string, string>()
  private lastUnit = 0
  private isFormKept = false
  /** Rows that aren't on the disk yet, and whether one of them must last. */
  private owed = new Map<string, string | null>()
  private mustLast = false
  private current: Promise<void> = Promise.resolve()
  private next: Promise<void> | null = null

  constructor(
    private readonly file: RecordFile,
    private readonly schema: readonly RecordType[],
    private readonly onFailure: (error: unknown) => void,
  ) {}

  async load(complaints: Complaints): Promise<Kept> {
    const types = new Map(this.schema.map((type) => [type.name, type]))
    const records = new Map<string, ServiceRecord>()
    const units: Unit[] = []
    let notes: Notes | null = null
    let isOldForm = false

    // Keys come in order: the collections before the changes to them.
    for (const [key, text] of await this.file.readAll()) {
      const [kind, name, id] = key.split('/')
      const type = types.get(name)
      if (kind === 'all' && type) {
        for (const record of JSON.parse(text) as StoredRecord[]) {
          records.set(`${name}/${record._id}`, { type, id: record._id, record })
        }
      } else if (kind === 'one' && type) {
        records.set(`${name}/${id}`, { type, id, record: JSON.parse(text) as StoredRecord | null })
        this.looseOf(name).add(key)
      } else if (kind === 'unit') {
        const unit = JSON.parse(text) as Unit
        units.push(unit)
        this.unitRows.set(unit.id, key)
        this.lastUnit = Number(name)
      } else if (kind === 'notes') notes = JSON.parse(text) as Notes
      else if (kind === 'types') isOldForm = text !== JSON.stringify(this.schema)
    }
    this.isFormKept = !!notes && !isOldForm

    const kept = [...records.values()]
    for (const each of kept) {
      if (!each.record) continue
      each.record = isOldForm
        ? (conform(each.type, each.record, complaints) as unknown as StoredRecord)
        : deepFreeze(each.record)
    }
    // The service may know fields that the older form had no place for, so everything is fetched once more.
    if (isOldForm && notes) notes = { ...notes, cursor: null, held: {} }
    return { records: kept, units, notes }
  }

  /** Resolves when the unit is on the disk itself, or can't be: then the app goes on, and the service may have it. */
  keepUnit(unit: Unit): Promise<void> {
    const key = `unit/${String(++this.lastUnit).padStart(10, '0')}`
    this.unitRows.set(unit.id, key)
    return this.save([[key, JSON.stringify(unit)]], true)
  }

  /** What came from the service, together with how far that is: both or neither. */
  keepNews(
    confirmed: readonly ServiceRecord[],
    settled: Iterable<string>,
    notes: Notes,
    replica: Replica,
  ): Promise<void> {
    const rows: Row[] = []
    for (const { type, id, record } of confirmed) {
      const key = `one/${type.name}/${id}`
      const loose = this.looseOf(type.name)
      loose.add(key)
      if (loose.size <= manyRows) rows.push([key, JSON.stringify(record)])
    }
    for (const type of this.schema) {
      const loose = this.looseOf(type.name)
      if (loose.size <= manyRows) continue
      rows.push([`all/${type.name}`, JSON.stringify([...replica.serviceRecords(type)])])
      for (const key of loose) rows.push([key, null])
      loose.clear()
    }
    for (const id of settled) {
      const key = this.unitRows.get(id)
      if (key) rows.push([key, null])
      this.unitRows.delete(id)
    }
    rows.push(['notes', JSON.stringify(notes)])
    if (!this.isFormKept) rows.push(['types', JSON.stringify(this.schema)])
    this.isFormKept = true
    return this.save(rows, false)
  }

  keepRefused(unit: Unit): Promise<void> {
    return this.save([[`refused/${unit.id}`, JSON.stringify(unit)]], true)
  }

  close(): void {
    void this.saveOwed()
    this.file.close()
  }

  private save(rows: Row[], last: boolean): Promise<void> {
    for (const [key, text] of rows) this.owed.set(key, text)
    this.mustLast ||= last
    this.next ??= this.current.then(() => (this.current = this.saveOwed()))
    return this.next
  }

  /** Rows build on those before them: a disk that was full and takes some again gets what it had refused as well. */
  private async saveOwed(): Promise<void> {
    const [rows, last] = [this.owed, this.mustLast]
    this.owed = new Map()
    this.mustLast = false
    this.next = null
    if (!rows.size) return
    try {
      await this.file.save(rows, { last })
    } catch (error) {
      this.owed = new Map([...rows, ...this.owed])
      this.mustLast ||= last
      this.onFailure(error)
    }
  }

  private looseOf(name: string): Set<string> {
    let keys = this.loose.get(name)
    if (!keys) this.loose.set(name, (keys = new Set()))
    return keys
  }
}

/** Leaves in a file the writes that the service may not have, and the name under which they count once. */
export async function forgetRecords(file: RecordFile): Promise<void> {
  const rows = (await file.readAll()).flatMap(([key, text]): Row[] => {
    if (key !== 'notes') return /^(all|one)\//.test(key) ? [[key, null]] : []
    const notes: Notes = { ...JSON.parse(text), cursor: null, isFilled: false, held: {} }
    return [[key, JSON.stringify(notes)]]
  })
  await file.save(rows, { last: true })
}
