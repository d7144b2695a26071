import type { FieldKind, List, RecordType } from './kinds'
import { fieldsOf, type Values } from './records'
import { moves, withMoves, withoutOverdrafts } from './tallies'

/**
 * What an edit changed inside a record, field by field, so that edits of several devices come together:
 * - a plain value, or a list without a key: the new value;
 * - a running total: what was added to it, or in brackets what it was set to;
 * - a record inside the record: its own patch, or the whole of it in brackets when there was none;
 * - a list with a key: what happened to its elements, or all of them when it was set.
 */
export type Patch = { readonly [field: string]: unknown }

interface ListPatch {
  drop?: string[]
  change?: { [key: string]: Patch }
  /** Whole elements; new ones go to the end. */
  add?: Values[]
  /** Of a tally: the units that came or went. */
  move?: Values[]
  /** All keys in their new order, when that isn't what the other steps lead to. */
  order?: string[]
}

export function difference(type: RecordType, before: object, after: object): Patch | null {
  if (before === after) return null
  let patch: Values | null = null
  for (const [field, kind] of fieldsOf(type)) {
    const [old, now] = [(before as Values)[field], (after as Values)[field]]
    if (old === now) continue
    const change = fieldDifference(kind, old, now)
    if (change !== undefined) (patch ??= {})[field] = change
  }
  for (const group of (patch && type.together) ?? []) {
    if (group.some((field) => field in patch!)) Object.assign(patch!, setting(type, after, group))
  }
  return patch
}

/** The patch that sets these fields to what they hold in `record`, whatever they held before. */
export function setting(type: RecordType, record: object, fields: Iterable<string>): Patch {
  return Object.fromEntries(
    [...fields].map((field) => {
      const [kind, value] = [type.fields[field], (record as Values)[field]]
      const isPlain = value === null || typeof kind === 'string' || 'list' in kind
      return [field, isPlain ? value : [value]]
    }),
  )
}

/** The record with the patch on it, frozen; everything that the patch doesn't touch is shared. */
export function merge<T extends object>(type: RecordType, record: T, patch: Patch): T {
  const merged = { ...record } as Values
  for (const field in patch) {
    if (Object.hasOwn(type.fields, field)) merged[field] = mergeField(type.fields[field], merged[field], patch[field])
  }
  return deepFreeze(withoutOverdrafts(type, merged)) as T
}

export function isEqual(a: unknown, b: unknown): boolean {
  if (a === b) return true
  if (a === null || b === null || typeof a !== 'object' || typeof b !== 'object') return false
  if (Array.isArray(a)) {
    return Array.isArray(b) && a.length === b.length && a.every((each, index) => isEqual(each, b[index]))
  }
  const keys = Object.keys(a)
  return keys.length === Object.keys(b).length && keys.every((key) => isEqual((a as Values)[key], (b as Values)[key]))
}

export function deepFreeze<T>(value: T): T {
  if (value === null || typeof value !== 'object' || Object.isFrozen(value)) return value
  for (const key in value) deepFreeze(value[key])
  return Object.freeze(value)
}

function fieldDifference(kind: FieldKind, old: unknown, now: unknown): unknown {
  if (typeof kind === 'string') return now
  if ('total' in kind) return now === null ? null : round((now as number) - ((old as number | null) ?? 0))
  if ('embedded' in kind) {
    if (now === null) return null
    return old === null ? [now] : (difference(kind.embedded, old as object, now as object) ?? undefined)
  }
  return isEqual(old, now) ? undefined : listDifference(kind, old as Values[], now as Values[])
}

function mergeField(kind: FieldKind, value: unknown, change: unknown): unknown {
  if (change === null || typeof kind === 'string') return change
  if ('total' in kind) {
    return Array.isArray(change) ? change[0] : round(((value as number | null) ?? 0) + (change as number))
  }
  if ('embedded' in kind) {
    if (Array.isArray(change)) return deepFreeze(change[0])
    return value == null ? null : merge(kind.embedded, value as object, change as Patch)
  }
  if (Array.isArray(change)) return deepFreeze(change)
  // The server's older records lack the lists that came later.
  return mergeList(kind, (value ?? []) as Values[], change as ListPatch)
}

/** Rounds away the errors of binary fractions (0.1 + 0.2). */
const round = (amount: number) => Math.round(amount * 1e6) / 1e6

const keyOf =
  ({ key }: List) =>
  (element: Values) =>
    String(element[key!])

function listDifference(kind: List, old: Values[], now: Values[]): Values[] | ListPatch {
  const { list: type, key } = kind
  if (key === null || typeof type === 'string' || !haveOwnKeys(old, key) || !haveOwnKeys(now, key)) return now
  const idOf = keyOf(kind)
  const known = new Map(old.map((element) => [idOf(element), element]))
  const kept = new Set(now.map(idOf))
  const move = moves(kind, old, now)
  const moved = new Set(move.map(idOf))

  const drop = [...known.keys()].filter((id) => !kept.has(id) && !moved.has(id))
  const add = now.filter((element) => !known.has(idOf(element)) && !moved.has(idOf(element)))
  const change: { [key: string]: Patch } = {}
  for (const element of now) {
    const before = known.get(idOf(element))
    const units = kind.tally?.units
    const patch = before && difference(type, before, units ? { ...element, [units]: before[units] } : element)
    if (patch) change[idOf(element)] = patch
  }
  const expected = [...new Set([...known.keys(), ...add.map(idOf), ...moved])].filter((id) => kept.has(id))
  const order = now.map(idOf)
  return {
    ...(drop.length && { drop }),
    ...(Object.keys(change).length && { change }),
    ...(add.length && { add }),
    ...(move.length && { move }),
    ...(!isEqual(order, expected) && { order }),
  }
}

function mergeList(kind: List, list: Values[], patch: ListPatch): Values[] {
  const { drop = [], change = {}, add = [], move = [], order } = patch
  const [type, idOf] = [kind.list as RecordType, keyOf(kind)]
  let merged = list
    .filter((element) => !drop.includes(idOf(element)))
    .map((element) => (Object.hasOwn(change, idOf(element)) ? merge(type, element, change[idOf(element)]) : element))
  for (const element of add) {
    const place = merged.findIndex((each) => idOf(each) === idOf(element))
    merged.splice(place < 0 ? merged.length : place, place < 0 ? 0 : 1, deepFreeze(element))
  }
  merged = withMoves(kind, merged, move)
  if (order) {
    // The device that sorted the list didn't know of elements that another has added meanwhile: they stay at the end.
    const places = new Map(order.map((id, index) => [id, index]))
    const place = (element: Values) => places.get(idOf(element)) ?? order.length
    merged.sort((a, b) => place(a) - place(b))
  }
  return deepFreeze(merged)
}

function haveOwnKeys(list: Values[], key: string): boolean {
  const keys = list.map((element) => element[key])
  return !keys.includes(null) && new Set(keys).size === list.length
}
