import type { RecordFile, RowInPieces } from '../../platform/recordFiles'
import { deepFreeze } from '../schema/changes'
import type { RecordType } from '../schema/kinds'
import { conform, type Complaints } from '../schema/records'
import type { Replica, ServiceRecord } from './replica'
import type { StoredRecord } from './results'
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

/** A row's text is made when the disk is ready for it; undefined removes the row. */
type Row = [key: string, value: object | null | undefined]

/** More changed records than this are put back into their collection's long rows. */
const manyRows = 200
const recordsPerLongRow = 100

/**
 * The database on the device's disk. A collection is a few long rows, which browsers read several times faster than
 * thousands of short ones; records that changed since then have rows of their own beside it.
 *
 *     all/order_detail/3        [record, …]
 *     one/order_detail/65a…     record, or null when it is gone
 *     unit/0000000042           a write that the service may not have yet
 *     refused/65a…              a write that the service did not take
 *     notes, types
 */
export class Disk {
  /** The keys in use under each "all/…" and "one/…". */
  private readonly keys = new Map<string, Set<string>>()
  private readonly unitRows = new Map<string, string>()
  private lastUnit = 0
  private isFormKept = false
  /** Rows that aren't on the disk yet, and whether one of them must last. */
  private owed = new Map<Row[0], Row[1]>()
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
      if (type) this.keysOf(kind, type).add(key)
      if (kind === 'all' && type) {
        for (const record of JSON.parse(text) as StoredRecord[]) {
          records.set(`${name}/${record._id}`, { type, id: record._id, record })
        }
      } else if (kind === 'one' && type) {
        records.set(`${name}/${id}`, { type, id, record: JSON.parse(text) as StoredRecord | null })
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

  /**
   * Resolves when the unit is on the disk itself, or can't be: then the app goes on, and the service may have it.
   * Until it is `due` it only goes along with other rows, so a later unit is never there without it.
   */
  keepUnit(unit: Unit, due?: Promise<void>): Promise<void> {
    const key = `unit/${String(++this.lastUnit).padStart(10, '0')}`
    this.unitRows.set(unit.id, key)
    this.owed.set(key, unit)
    return due ? due.then(() => this.save([], true)) : this.save([], true)
  }

  /** What came from the service, together with how far that is: both or neither. */
  keepNews(
    confirmed: readonly ServiceRecord[],
    settled: Iterable<string>,
    notes: Notes,
    replica: Replica,
  ): Promise<void> {
    const rows: Row[] = []
    for (const type of new Set(confirmed.map((each) => each.type))) {
      const changed = confirmed.filter((each) => each.type === type)
      const loose = this.keysOf('one', type)
      if (loose.size + changed.length > manyRows) {
        rows.push(...this.repack(type, [...replica.serviceRecords(type)]))
        continue
      }
      for (const { id, record } of changed) {
        const key = `one/${type.name}/${id}`
        loose.add(key)
        rows.push([key, record])
      }
    }
    for (const id of settled) {
      const key = this.unitRows.get(id)
      if (key) rows.push([key, undefined])
      this.unitRows.delete(id)
    }
    rows.push(['notes', notes])
    if (!this.isFormKept) rows.push(['types', this.schema])
    this.isFormKept = true
    return this.save(rows, false)
  }

  keepRefused(unit: Unit): Promise<void> {
    return this.save([[`refused/${unit.id}`, unit]], true)
  }

  close(): void {
    void this.saveOwed()
    this.file.close()
  }

  private save(rows: Row[], last: boolean): Promise<void> {
    for (const [key, value] of rows) this.owed.set(key, value)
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
      await this.file.save(asTexts(rows), { last })
    } catch (error) {
      this.owed = new Map([...rows, ...this.owed])
      this.mustLast ||= last
      this.onFailure(error)
    }
  }

  /** A whole collection, in place of all the rows that it had. */
  private repack(type: RecordType, records: readonly StoredRecord[]): Row[] {
    const [long, loose] = [this.keysOf('all', type), this.keysOf('one', type)]
    const rows = [...long, ...loose].map((key): Row => [key, undefined])
    long.clear()
    loose.clear()
    for (let start = 0; start < records.length; start += recordsPerLongRow) {
      const key = `all/${type.name}/${long.size}`
      long.add(key)
      rows.push([key, records.slice(start, start + recordsPerLongRow)])
    }
    return rows
  }

  private keysOf(kind: string, { name }: RecordType): Set<string> {
    let keys = this.keys.get(`${kind}/${name}`)
    if (!keys) this.keys.set(`${kind}/${name}`, (keys = new Set()))
    return keys
  }
}

function* asTexts(rows: Iterable<Row>): Iterable<RowInPieces> {
  for (const [key, value] of rows) {
    if (value === undefined) yield [key, null]
    else yield [key, Array.isArray(value) ? oneByOne(value) : [JSON.stringify(value)]]
  }
}

/** A long row takes too long to be turned into text in one go. */
function* oneByOne(list: readonly object[]): Iterable<string> {
  yield '['
  for (const [index, element] of list.entries()) yield (index ? ',' : '') + JSON.stringify(element)
  yield ']'
}

/** Leaves in a file the writes that the service may not have, and the name under which they count once. */
export async function forgetRecords(file: RecordFile): Promise<void> {
  const rows = (await file.readAll()).flatMap(([key, text]): Row[] => {
    if (key !== 'notes') return /^(all|one)\//.test(key) ? [[key, undefined]] : []
    return [[key, { ...(JSON.parse(text) as Notes), cursor: null, isFilled: false, held: {} } satisfies Notes]]
  })
  await file.save(asTexts(rows), { last: true })
}
