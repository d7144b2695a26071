import type { InputOf, RecordOf, RecordType } from '../../src/database/schema'
import { newObjectId } from '../../src/database/schema/objectId'
import { newRecord } from '../../src/database/schema/records'
import type { Editor } from '../sync'

/** Gathers records as the sample is built; `at` is the second at which a record came into being. */
export class Records {
  private readonly all: { type: RecordType; record: { _id: string } }[] = []

  add<T extends RecordType>(type: T, at: number, input: InputOf<T>): RecordOf<T> {
    const record = newRecord(type, { ...input, _id: newObjectId(at * 1000) })
    this.all.push({ type, record: record as unknown as { _id: string } })
    return record
  }

  of<T extends RecordType>(type: T): RecordOf<T>[] {
    return this.all.filter((entry) => entry.type === type).map(({ record }) => record as unknown as RecordOf<T>)
  }

  createIn(edit: Editor): void {
    for (const { type, record } of this.all) edit.create(type, record)
  }
}
