import type { RecordType } from '../schema/kinds'
import type { Replica, ServerRecord } from './replica'
import type { StoredRecord } from './results'
import type { Row } from './rowQueue'

interface LongRow {
  readonly key: string
  readonly ids: Set<string>
  /** Those of its records that have changed since it was written, and so have rows of their own. */
  readonly loose: Set<string>
}

const recordsPerLongRow = 100
/** Once so much of it has changed, a long row is written anew. */
const share = 1 / 4

/**
 * Where the records of a collection lie on the disk. Browsers read a few long rows several times faster than thousands of
 * short ones, so each record has its place in a long row. A changed one gets a row of its own, until enough of its
 * neighbours have changed too. What is written follows from what has changed, however much is held.
 */
export class RecordRows {
  private readonly places = new Map<string, LongRow>()
  private latest: LongRow | null = null
  private count = 0

  constructor(private readonly type: RecordType) {}

  /** Notes a long row that is on the disk. */
  addLong(key: string, records: readonly StoredRecord[]): void {
    this.count = Math.max(this.count, Number(key.split('/')[2]) + 1)
    this.latest = { key, ids: new Set(records.map(({ _id }) => _id)), loose: new Set() }
    for (const id of this.latest.ids) this.places.set(id, this.latest)
  }

  /** Notes a record that has a row of its own on the disk. */
  addLoose(id: string): void {
    this.placeOf(id).loose.add(id)
  }

  /** The rows to be written for records that have changed. */
  write(changed: readonly ServerRecord[], replica: Replica): Row[] {
    const byPlace = new Map<LongRow, ServerRecord[]>()
    for (const each of changed) {
      const place = this.placeOf(each.id)
      if (!byPlace.get(place)?.push(each)) byPlace.set(place, [each])
    }
    return [...byPlace].flatMap(([place, records]) => {
      if (place.loose.size + records.length >= place.ids.size * share) return this.pack(place, replica)
      for (const { id } of records) place.loose.add(id)
      return records.map(({ id, record }): Row => [this.looseKey(id), record])
    })
  }

  /** Writes a long row anew, in place of the rows beside it. */
  private pack({ key, ids, loose }: LongRow, replica: Replica): Row[] {
    const records: StoredRecord[] = []
    for (const id of ids) {
      const record = replica.serverRecord(this.type, id)
      if (record) records.push(record)
      else {
        ids.delete(id)
        this.places.delete(id)
      }
    }
    const beside = [...loose].map((id): Row => [this.looseKey(id), undefined])
    loose.clear()
    return [[key, records.length ? records : undefined], ...beside]
  }

  /** A deleted record keeps its place until its long row is written anew: there it still stands. */
  private placeOf(id: string): LongRow {
    const place = this.places.get(id) ?? this.placeForOneMore()
    place.ids.add(id)
    this.places.set(id, place)
    return place
  }

  private placeForOneMore(): LongRow {
    if (!this.latest || this.latest.ids.size >= recordsPerLongRow) {
      this.latest = { key: `all/${this.type.name}/${this.count++}`, ids: new Set(), loose: new Set() }
    }
    return this.latest
  }

  private looseKey = (id: string): string => `one/${this.type.name}/${id}`
}
