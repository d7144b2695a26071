import type { RecordFile } from '../../platform/recordFiles'
import { deepFreeze } from '../schema/changes'
import type { RecordType } from '../schema/kinds'
import { conform, type Complaints } from '../schema/records'
import type { Debt } from './debt'
import { RecordRows } from './recordRows'
import type { Replica, ServerRecord } from './replica'
import type { StoredRecord } from './results'
import { asTexts, RowQueue, type Row } from './rowQueue'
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
  /** By how much the server's clock is ahead of this device's, in milliseconds. */
  clockOffset: number
  /** The server's clock when it last sent something. */
  heardAt: number
}

export interface Kept {
  records: ServerRecord[]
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
 *     refused/65a…              a write that the server did not take
 *     settled                   keys of units that these records include, though their own rows may still be there
 *     notes, types
 *
 * What staff write is saved apart from these, and so never waits for news, however much of it arrives:
 *
 *     unit/0000000042/65a…      a write that the server may not have yet
 *     debt/65a…-0               what a write has left to do
 *
 * If the page ends meanwhile, a unit is there without the news that it builds on. The server sends those again.
 * A unit leaves only after the news that include it are safe, also from a power cut: without both, a payment would be
 * missing until the server is there.
 */
export class Disk {
  private readonly recordRows: ReadonlyMap<string, RecordRows>
  private readonly unitRows = new Map<string, string>()
  private lastUnit = 0
  private isFormKept = false
  private readonly news: RowQueue
  private readonly writes: RowQueue
  /** Units that the news on the disk include. These name them until their own rows are gone, or they would count twice. */
  private readonly settled = new Set<string>()

  constructor(
    private readonly file: RecordFile,
    private readonly schema: readonly RecordType[],
    onFailure: (error: unknown) => void,
  ) {
    this.recordRows = new Map(schema.map((type) => [type.name, new RecordRows(type)]))
    this.news = new RowQueue(file, {
      urgent: false,
      onSaved: (rows) => this.remove((rows.get('settled') ?? []) as string[]),
      onFailure,
    })
    this.writes = new RowQueue(file, {
      urgent: true,
      onSaved: (rows) => {
        for (const [key, value] of rows) if (value === undefined) this.settled.delete(key)
      },
      onFailure,
    })
  }

  async load(complaints: Complaints): Promise<Kept> {
    const types = new Map(this.schema.map((type) => [type.name, type]))
    const records = new Map<string, ServerRecord>()
    const units: Unit[] = []
    const debts: Debt[] = []
    let notes: Notes | null = null
    let form = ''

    // Sorted by key: the collections ("all/…") come before the changes to them ("one/…"), and what is settled before the
    // units.
    for (const [key, text] of await this.file.readAll()) {
      const [kind, name, id] = key.split('/')
      const type = types.get(name)
      if (kind === 'all' && type) {
        const row = JSON.parse(text) as StoredRecord[]
        this.recordRows.get(name)!.addLong(key, row)
        for (const record of row) records.set(`${name}/${record._id}`, { type, id: record._id, record })
      } else if (kind === 'one' && type) {
        const record = JSON.parse(text) as StoredRecord | null
        if (record || records.has(`${name}/${id}`)) {
          this.recordRows.get(name)!.addLoose(id)
          records.set(`${name}/${id}`, { type, id, record })
          // That it is gone needn't be told of a record that no long row has.
        } else this.news.add([[key, undefined]])
      } else if (kind === 'settled') {
        const settled = JSON.parse(text) as string[]
        for (const each of settled) this.settled.add(each)
        this.remove(settled)
      } else if (kind === 'unit' && !this.settled.has(key)) {
        const unit = JSON.parse(text) as Unit
        units.push(unit)
        this.unitRows.set(unit.id, key)
        this.lastUnit = Number(name)
      } else if (kind === 'debt') debts.push(JSON.parse(text) as Debt)
      else if (kind === 'notes') notes = JSON.parse(text) as Notes
      else if (kind === 'types') form = text
    }
    this.isFormKept = form === JSON.stringify(this.schema)
    const isOldForm = form !== '' && !this.isFormKept

    const inForm = (type: RecordType, record: StoredRecord) =>
      isOldForm ? (conform(type, record, complaints) as unknown as StoredRecord) : deepFreeze(record)
    const kept = [...records.values()]
    for (const each of kept) if (each.record) each.record = inForm(each.type, each.record)
    for (const debt of debts) debt.record = inForm(types.get(debt.type)!, debt.record)
    // The server may know fields that the older declaration lacked, so everything is fetched once more. The cursor still
    // tells what these records include, and whether the server has lost any.
    if (isOldForm && notes) notes = { ...notes, held: {} }
    return { records: kept, units, debts, notes }
  }

  /**
   * Resolves when the unit and what it owes are safely on the disk, or when the disk has refused them: then the app goes
   * on, because the server may still get the unit. Until `due` they are stored only if another write is, so that no
   * later unit can be there without them. A unit that is there already moves to the end.
   */
  keepUnit(unit: Unit | null, debts: readonly Debt[], due?: Promise<unknown>): Promise<void> {
    if (unit) {
      const earlier = this.unitRows.get(unit.id)
      if (earlier) this.remove([earlier])
      const key = `unit/${String(++this.lastUnit).padStart(10, '0')}/${unit.id}`
      this.unitRows.set(unit.id, key)
      this.writes.add([[key, unit]])
    }
    this.writes.add(debts.map((debt) => [`debt/${debt.id}`, debt]))
    return due ? due.then(() => this.writes.save()) : this.writes.save()
  }

  /**
   * Stores the server's news and the new position together, or neither: otherwise news would be lost or taken in twice.
   * From then on the units that they settle count as part of them.
   */
  keepNews(
    confirmed: readonly ServerRecord[],
    settled: Iterable<string>,
    notes: Notes,
    replica: Replica,
  ): Promise<void> {
    for (const [name, recordRows] of this.recordRows) {
      const changed = confirmed.filter(({ type }) => type.name === name)
      this.news.add(recordRows.write(changed, replica))
    }
    for (const id of settled) {
      const key = this.unitRows.get(id)
      if (key) this.settled.add(key)
      this.unitRows.delete(id)
    }
    this.news.add([
      ['settled', [...this.settled]],
      ['notes', notes],
    ])
    // Until the server has sent everything, records of an older form may lie on the disk.
    if (!this.isFormKept && Object.keys(notes.held).length) {
      this.news.add([['types', this.schema]])
      this.isFormKept = true
    }
    return this.news.save()
  }

  strikeOff({ id }: Debt): void {
    this.remove([`debt/${id}`])
    void this.writes.save()
  }

  /** Stored with the next news, which settle the unit. */
  keepRefused(unit: Unit): void {
    this.news.add([[`refused/${unit.id}`, unit]])
  }

  close(): void {
    void this.writes.saveNow()
    void this.news.saveNow()
    this.file.close()
  }

  /** The rows go with the next that are saved. Earlier versions kept units and debts among the news. */
  private remove(keys: readonly string[]): void {
    const rows = keys.map((key): Row => [key, undefined])
    this.writes.add(rows)
    this.news.add(rows)
  }
}

/**
 * Empties a database but for its unsent writes and its device's name, by which the server recognises a write that it
 * has already.
 */
export async function forgetRecords(file: RecordFile): Promise<void> {
  const { notes, settled = '[]', ...others } = Object.fromEntries(await file.readAll())
  const isSettled = new Set(JSON.parse(settled) as string[])
  const gone = Object.keys(others)
    .filter((key) => /^(all|one|debt)\//.test(key) || isSettled.has(key))
    .map((key): Row => [key, undefined])
  const left = notes && ({ ...(JSON.parse(notes) as Notes), cursor: null, isFilled: false, held: {} } satisfies Notes)
  await file.save(asTexts(left ? [...gone, ['notes', left]] : gone), { urgent: false })
  await file.save(asTexts(gone), { urgent: true })
}
