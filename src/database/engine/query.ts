import type { RecordOf, RecordType } from '../schema/kinds'

type Stored = { _id: string }
export type Row<T extends RecordType> = RecordOf<T> & Stored

/** Conditions that must all hold: equal to a value, one of several, or within a range, such as ids of some days. */
export type Where<T extends RecordType> = {
  [F in keyof RecordOf<T>]?: RecordOf<T>[F] | readonly RecordOf<T>[F][] | Range
}

export interface Range {
  atLeast?: string | number
  below?: string | number
}

export interface Query<T extends RecordType> {
  where?: Where<T>
  /**
   * Records with equal values keep their order, and nulls come first. Without `sort` records come in the order of their
   * ids.
   */
  sort?: keyof RecordOf<T> & string
  descending?: boolean
}

export function matcher(where: object = {}): (record: object) => boolean {
  const tests = Object.entries(where)
    .filter(([, condition]) => condition !== undefined)
    .map(test)
  return (record) => tests.every((holds) => holds(record))
}

export function order({ sort, descending }: { sort?: string; descending?: boolean }): (a: Stored, b: Stored) => number {
  if (!sort) return byId
  const direction = descending ? -1 : 1
  return (a, b) => direction * compare(valueOf(a, sort), valueOf(b, sort)) || byId(a, b)
}

type Fields = { [field: string]: unknown }

/** A record from before a field was declared lacks it, which is the same as null. */
const valueOf = (record: object, field: string) => (record as Fields)[field] ?? null

function test([field, condition]: [string, unknown]): (record: object) => boolean {
  if (Array.isArray(condition)) return (record) => condition.includes(valueOf(record, field))
  if (condition !== null && typeof condition === 'object') {
    const { atLeast, below } = condition as Range
    const isIn = (value: string | number | null) =>
      value !== null && (atLeast === undefined || value >= atLeast) && (below === undefined || value < below)
    return (record) => isIn(valueOf(record, field) as string | number | null)
  }
  return (record) => valueOf(record, field) === condition
}

const byId = (a: Stored, b: Stored) => (a._id < b._id ? -1 : a._id > b._id ? 1 : 0)

function compare(a: unknown, b: unknown): number {
  if (a === b) return 0
  if (a === null) return -1
  if (b === null) return 1
  return (a as number) < (b as number) ? -1 : (a as number) > (b as number) ? 1 : 0
}
