import type { RecordFile, RowInPieces } from '../../platform/recordFiles'

/** A row to be stored. Its value becomes text only when the disk is ready for it; undefined deletes the row. */
export type Row = [key: string, value: object | null | undefined]

interface Options {
  urgent: boolean
  onSaved(rows: ReadonlyMap<Row[0], Row[1]>): void
  onFailure(error: unknown): void
}

/** Rows on their way to the disk. Those that come while others are being saved are saved together after them. */
export class RowQueue {
  /** Rows that aren't on the disk yet. */
  private unsaved = new Map<Row[0], Row[1]>()
  private current: Promise<void> = Promise.resolve()
  private next: Promise<void> | null = null

  constructor(
    private readonly file: RecordFile,
    private readonly options: Options,
  ) {}

  /** Rows that nobody waits for: they are saved with the next ones. */
  add(rows: Iterable<Row>): void {
    for (const [key, value] of rows) this.unsaved.set(key, value)
  }

  /** Resolves when all rows so far are on the disk, or when the disk has refused them. */
  save(): Promise<void> {
    return (this.next ??= this.current.then(() => (this.current = this.saveNow())))
  }

  /** Rows that a full disk has refused are kept and tried again with the next ones, which build on them. */
  async saveNow(): Promise<void> {
    const { urgent, onSaved, onFailure } = this.options
    const rows = this.unsaved
    this.unsaved = new Map()
    this.next = null
    if (!rows.size) return
    try {
      await this.file.save(asTexts(rows), { urgent })
      onSaved(rows)
    } catch (error) {
      this.unsaved = new Map([...rows, ...this.unsaved])
      onFailure(error)
    }
  }
}

export const asTexts = (rows: Iterable<Row>): Iterable<RowInPieces> => ({
  *[Symbol.iterator]() {
    for (const [key, value] of rows) {
      if (value === undefined) yield [key, null]
      else yield [key, Array.isArray(value) ? oneByOne(value) : [JSON.stringify(value)]]
    }
  },
})

/** Turning a long row into text in one go would hold up the screen. */
function* oneByOne(list: readonly unknown[]): Iterable<string> {
  yield '['
  for (const [index, element] of list.entries()) yield (index ? ',' : '') + JSON.stringify(element)
  yield ']'
}
