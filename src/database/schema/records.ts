import type { FieldKind, InputOf, RecordOf, RecordType, Scalar } from './kinds'

/** Called for values of the wrong kind, and for fields that the type doesn't declare. */
export interface Complaints {
  /** A refused value leaves its field unset, unless this throws. */
  wrong(message: string): void
  undeclared(message: string): void
}

/**
 * Makes a complete, frozen record of an input: every declared field is there, null if it isn't set. Parts that are the
 * same object as in `before` are not checked again, so checking an edit costs no more than the edit.
 */
export function conform<T extends RecordType>(
  type: T,
  input: object,
  complaints: Complaints,
  before: object | null = null,
): RecordOf<T> {
  if (input === before) return input as RecordOf<T>
  const given = input as Values
  const known = (before ?? {}) as Values
  const record = { ...blankOf(type) }
  for (const [field, kind] of fieldsOf(type)) {
    const value = given[field]
    record[field] =
      value !== undefined && value === known[field]
        ? value
        : conformField(kind, value, complaints, known[field], () => `${type.name}.${field}`)
  }
  for (const field in given) {
    if (!(field in type.fields)) complaints.undeclared(`${type.name} has no field ${field}`)
  }
  return Object.freeze(record) as RecordOf<T>
}

/** A new record or part of one: what isn't given is null, or an empty list. */
export function newRecord<T extends RecordType>(type: T, input: InputOf<T>): RecordOf<T> {
  return conform(type, input, strict)
}

export const strict: Complaints = {
  wrong: (message) => {
    throw new TypeError(message)
  },
  undeclared: () => {},
}

export type Values = { [field: string]: unknown }

const entries = new WeakMap<RecordType, [string, FieldKind][]>()

export function fieldsOf(type: RecordType): [string, FieldKind][] {
  let fields = entries.get(type)
  if (!fields) entries.set(type, (fields = Object.entries(type.fields)))
  return fields
}

const blanks = new WeakMap<RecordType, Values>()

/**
 * An empty record to copy. All copies then have the same hidden layout in the JavaScript engine; records built field by
 * field would take three times the memory.
 */
function blankOf(type: RecordType): Values {
  let blank = blanks.get(type)
  if (!blank) blanks.set(type, (blank = Object.fromEntries(fieldsOf(type).map(([field]) => [field, null]))))
  return blank
}

type Name = () => string

function conformField(kind: FieldKind, value: unknown, complaints: Complaints, before: unknown, name: Name): unknown {
  if (typeof kind === 'string') return conformScalar(kind, value, complaints, name)
  if ('total' in kind) return conformScalar(kind.total, value, complaints, name)
  if ('embedded' in kind) return conformEmbedded(kind.embedded, value, complaints, before, name)

  if (value == null) return emptyList
  if (!Array.isArray(value)) return refuse(complaints, name, 'a list', value) ?? emptyList
  const { list } = kind
  if (typeof list === 'string') {
    const scalars = value.map((element) => conformScalar(list, element, complaints, name))
    return Object.freeze(scalars.filter((element) => element !== null))
  }
  const known = Array.isArray(before) ? new Set(before) : null
  const elements = value.map((element, index) =>
    known?.has(element)
      ? element
      : conformEmbedded(list, element, complaints, before && (before as unknown[])[index], name),
  )
  return Object.freeze(elements.filter((element) => element !== null))
}

const emptyList: readonly never[] = Object.freeze([])

function conformEmbedded(
  type: RecordType,
  value: unknown,
  complaints: Complaints,
  before: unknown,
  name: Name,
): unknown {
  if (value == null) return null
  if (typeof value !== 'object' || Array.isArray(value)) return refuse(complaints, name, 'a record', value)
  return conform(type, value, complaints, before as object | null)
}

function conformScalar(kind: Scalar, value: unknown, complaints: Complaints, name: Name): unknown {
  if (value == null) return null
  const sound = scalars[kind](value)
  return sound === undefined ? refuse(complaints, name, kind, value) : sound
}

/** Characters that databases refuse: the zero character, and half an emoji, which is left where a text was cut. */
const unstorable = /[\0\p{Surrogate}]/gu

/** The value as it is stored, or undefined when it isn't of the kind. */
const scalars: { [K in Scalar]: (value: unknown) => unknown } = {
  string: (value) => (typeof value === 'string' ? value.replace(unstorable, '') : undefined),
  bool: (value) => (typeof value === 'boolean' ? value : undefined),
  int: (value) => (Number.isSafeInteger(value) ? value : undefined),
  double: (value) => (Number.isFinite(value) ? value : undefined),
  date: (value) => {
    const time = typeof value === 'string' || value instanceof Date ? new Date(value) : null
    return time && !Number.isNaN(time.getTime()) ? time.toISOString() : undefined
  },
  objectId: (value) => (typeof value === 'string' && /^[0-9a-f]{24}$/i.test(value) ? value.toLowerCase() : undefined),
}

function refuse(complaints: Complaints, name: Name, expected: string, value: unknown): null {
  const given =
    typeof value === 'string' ? `the text "${value.slice(0, 40)}"` : Array.isArray(value) ? 'a list' : String(value)
  complaints.wrong(`${name()} takes ${expected}, not ${given}`)
  return null
}
