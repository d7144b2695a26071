import type { RecordFile, RowInPieces } from '../../platform/recordFiles'
import { deepFreeze } from '../schema/changes'
import type { RecordType } from '../schema/kinds'
import { conform, type Complaints } from '../schema/records'
import type { Debt } from './debt'
import { RecordRows, type Row } from './recordRows'
import type { Replica, ServiceRecord } from './replica'
import type { StoredRecord } from './results'
import type { Cursor, Unit, Wanted } from './sync/protocol'

/** What the device remembers besides records and units. */
export interface Notes {
  /** The name by which the server knows this copy of the database. */
  device: string
  /** How far this copy has received the server's units; null when the server has to send everything. */
  cursor: Cursor | null
  /** The first download has been completed, so the app can work without the server. */
  isFilled: boolean
  /** The collections that are complete here, each from which id on. */
  held: Wanted
  /** For which conditions they were fetched. If those change, the collection is fetched anew. */
  conditions: { readonly [type: string]: string }
  /** By how much the service's clock is ahead of this device's, in milliseconds. */
  clockOffset: number
  /** The service's clock when it last sent something. */
  heardAt: number
}

export interface Kept {
  records: ServiceRecord[]
  units: Unit[]
  debts: Debt[]
  notes: Notes | null
}

/**
 * The database on the device's disk. A collection is a few long rows; records that have changed since those were written
 * have rows of their own beside them.
 *
 *     all/order_detail/3        [record, …]
 *     one/order_detail/65a…     record, or null when it is gone
 *     unit/0000000042           a write that the service may not have yet
 *     debt/65a…-0               what a write has left to do
 *     refused/65a…              a write that the service did not take
 *     notes, types
 */
export class Disk {
  private readonly recordRows: ReadonlyMap<string, RecordRows>
  private readonly unitRows = new Map<string, string>()
  private lastUnit = 0
  private isFormKept = false
  /** Rows that aren't on the disk yet. */
  private unsaved = new Map<Row[0], Row[1]>()
  private mustLast = false
  private current: Promise<void> = Promise.resolve()
  private next: Promise<void> | null = null

  constructor(
    private readonly file: RecordFile,
    private readonly schema: readonly RecordType[],
    private readonly onFailure: (error: unknown) => void,
  ) {
    this.recordRows = new Map(schema.map((type) => [type.name, new RecordRows(type)]))
  }

  async load(complaints: Complaints): Promise<Kept> {
    const types = new Map(this.schema.map((type) => [type.name, type]))
    const records = new Map<string, ServiceRecord>()
    const units: Unit[] = []
    const debts: Debt[] = []
    let notes: Notes | null = null
    let isOldForm = false

    // Keys are sorted: the collections ("all/…") come before the changes to them ("one/…").
    for (const [key, text] of await this.file.readAll()) {
      const [kind, name, id] = key.split('/')
      const type = types.get(name)
      if (kind === 'all' && type) {
        const row = JSON.parse(text) as StoredRecord[]
        this.recordRows.get(name)!.addLong(key, row)
        for (const record of row) records.set(`${name}/${record._id}`, { type, id: record._id, record })
      } else if (kind === 'one' && type) {
        this.recordRows.get(name)!.addLoose(id)
        records.set(`${name}/${id}`, { type, id, record: JSON.parse(text) as StoredRecord | null })
      } else if (kind === 'unit') {
        const unit = JSON.parse(text) as Unit
        units.push(unit)
        this.unitRows.set(unit.id, key)
        this.lastUnit = Number(name)
      } else if (kind === 'debt') debts.push(JSON.parse(text) as Debt)
      else if (kind === 'notes') notes = JSON.parse(text) as Notes
      else if (kind === 'types') isOldForm = text !== JSON.stringify(this.schema)
    }
    this.isFormKept = !!notes && !isOldForm

    const inForm = (type: RecordType, record: StoredRecord) =>
      isOldForm ? (conform(type, record, complaints) as unknown as StoredRecord) : deepFreeze(record)
    const kept = [...records.values()]
    for (const each of kept) if (each.record) each.record = inForm(each.type, each.record)
    for (const debt of debts) debt.record = inForm(types.get(debt.type)!, debt.record)
    // The server may know fields that the older declaration lacked, so everything is fetched once more.
    if (isOldForm && notes) notes = { ...notes, cursor: null, held: {} }
    return { records: kept, units, debts, notes }
  }

  /**
   * Resolves when the unit and what it owes are safely on the disk, or when the disk has refused them: then the app goes
   * on, because the server may still get the unit. Until `due` they are stored only if something else is, so that no
   * later unit can be there without them. A unit that is there already moves to the end.
   */
  keepUnit(unit: Unit | null, debts: readonly Debt[], due?: Promise<unknown>): Promise<void> {
    if (unit) {
      const earlier = this.unitRows.get(unit.id)
      if (earlier) this.unsaved.set(earlier, undefined)
      const key = `unit/${String(++this.lastUnit).padStart(10, '0')}`
      this.unitRows.set(unit.id, key)
      this.unsaved.set(key, unit)
    }
    for (const debt of debts) this.unsaved.set(`debt/${debt.id}`, debt)
    return due ? due.then(() => this.save([], true)) : this.save([], true)
  }

  /**
   * Stores the server's news and the new position together, or neither: otherwise news would be lost or taken in twice.
   */
  keepNews(
    confirmed: readonly ServiceRecord[],
    settled: Iterable<string>,
    notes: Notes,
    replica: Replica,
  ): Promise<void> {
    const rows = [...this.recordRows].flatMap(([name, recordRows]) => {
      const changed = confirmed.filter(({ type }) => type.name === name)
      return recordRows.write(changed, replica)
    })
    for (const id of settled) {
      const key = this.unitRows.get(id)
      if (key) rows.push([key, undefined])
      this.unitRows.delete(id)
    }
    rows.push(['notes', notes])
    // With a cursor the server has sent everything. Until then records of an older form may lie on the disk.
    if (!this.isFormKept && notes.cursor !== null) {
      rows.push(['types', this.schema])
      this.isFormKept = true
    }
    return this.save(rows, false)
  }

  strikeOff({ id }: Debt): void {
    void this.save([[`debt/${id}`, undefined]], false)
  }

  keepRefused(unit: Unit): Promise<void> {
    return this.save([[`refused/${unit.id}`, unit]], true)
  }

  close(): void {
    void this.saveRows()
    this.file.close()
  }

  private save(rows: Row[], last: boolean): Promise<void> {
    for (const [key, value] of rows) this.unsaved.set(key, value)
    this.mustLast ||= last
    this.next ??= this.current.then(() => (this.current = this.saveRows()))
    return this.next
  }

  /** Rows that a full disk has refused are kept and tried again with the next ones, which build on them. */
  private async saveRows(): Promise<void> {
    const [rows, last] = [this.unsaved, this.mustLast]
    this.unsaved = new Map()
    this.mustLast = false
    this.next = null
    if (!rows.size) return
    try {
      await this.file.save(asTexts(rows), { last })
    } catch (error) {
      this.unsaved = new Map([...rows, ...this.unsaved])
      this.mustLast ||= last
      this.onFailure(error)
    }
  }
}

const asTexts = (rows: Iterable<Row>): Iterable<RowInPieces> => ({
  *[Symbol.iterator]() {
    for (const [key, value] of rows) {
      if (value === undefined) yield [key, null]
      else yield [key, Array.isArray(value) ? oneByOne(value) : [JSON.stringify(value)]]
    }
  },
})

/** Turning a long row into text in one go would hold up the screen. */
function* oneByOne(list: readonly object[]): Iterable<string> {
  yield '['
  for (const [index, element] of list.entries()) yield (index ? ',' : '') + JSON.stringify(element)
  yield ']'
}

/**
 * Empties a database but for its unsent writes and its device's name, by which the server recognises a write that it
 * has already.
 */
export async function forgetRecords(file: RecordFile): Promise<void> {
  const rows = (await file.readAll()).flatMap(([key, text]): Row[] => {
    if (key !== 'notes') return /^(all|one|debt)\//.test(key) ? [[key, undefined]] : []
    return [[key, { ...(JSON.parse(text) as Notes), cursor: null, isFilled: false, held: {} } satisfies Notes]]
  })
  await file.save(asTexts(rows), { last: true })
}
