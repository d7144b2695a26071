import type { Reducer, UnknownAction } from '@reduxjs/toolkit'

/** What one action does to its slice, and how it carries its data. */
interface Entry<S> {
  /** The field that the action's `payload` replaces. */
  payload?: keyof S
  /** Fields that the action carries under their own names: the creator's arguments, in this order. */
  fields?: readonly (keyof S)[]
  /** More of them, which a sender may leave out: the field then takes its starting value. */
  optional?: readonly (keyof S)[]
  /** The flag that the action turns over. */
  toggle?: Flag<S>
  /** Fields that always take these values. */
  set?: { readonly [F in keyof S]?: S[F] extends (infer V)[] ? readonly V[] : S[F] }
  /** The fields to replace, where none of the above can say it; the action's annotation tells what it carries. */
  reduce?(action: never, state: S): Partial<S>
  /** The name of the function that builds the action. */
  creator?: string
  /** The action's `type`, where it differs from the name. */
  type?: string
}

type Flag<S> = { [F in keyof S]: S[F] extends boolean ? F : never }[keyof S]
type Table<S> = { readonly [name: string]: Entry<S> }

type TypeOf<Name, E> = E extends { type: infer Type extends string } ? Type : Name
type Part<S, F> = { [K in F & keyof S]: S[K] }

/** The action as it is dispatched: its `type` and the data that its entry asks for. */
type ActionOf<S, Name, E> = { type: TypeOf<Name, E> } & (E extends { payload: infer F extends keyof S }
  ? { payload: S[F] }
  : unknown) &
  (E extends { fields: readonly (infer F)[] } ? Part<S, F> : unknown) &
  (E extends { optional: readonly (infer F)[] } ? Partial<Part<S, F>> : unknown) &
  (E extends { reduce(action: infer Data, state: never): unknown } ? Data : unknown)

type Values<S, F extends readonly unknown[]> = { -readonly [I in keyof F]: S[F[I] & keyof S] }
type Arguments<S, E> = E extends { payload: infer F extends keyof S }
  ? [payload: S[F]]
  : [
      ...Values<S, E extends { fields: infer F extends readonly unknown[] } ? F : []>,
      ...Partial<Values<S, E extends { optional: infer F extends readonly unknown[] } ? F : []>>,
    ]

export interface Slice<S, T extends Table<S>> {
  reducer: Reducer<S, UnknownAction>
  types: { readonly [Name in keyof T]: TypeOf<Name, T[Name]> }
  creators: {
    readonly [Name in keyof T as T[Name] extends { creator: infer C extends string } ? C : never]: (
      ...values: Arguments<S, T[Name]>
    ) => ActionOf<S, Name, T[Name]>
  }
}

/** Every action that the slice handles. */
export type ActionsOf<Of> =
  Of extends Slice<infer S, infer T> ? { [Name in keyof T]: ActionOf<S, Name, T[Name]> }[keyof T] : never

/** A slice of the store, told as its fields at start and a table of its actions. */
export function defineSlice<S extends object, const T extends Table<S>>(start: () => S, table: T): Slice<S, T> {
  const entries = Object.entries<Entry<S>>(table).map(([name, entry]) => ({ type: name, ...entry, name }))
  const byType = new Map(entries.map((entry) => [entry.type, entry]))
  return {
    reducer(state = start(), action: UnknownAction) {
      const entry = byType.get(action.type)
      return entry ? { ...state, ...changes(entry, state, action, start) } : state
    },
    types: Object.fromEntries(entries.map(({ name, type }) => [name, type])),
    creators: Object.fromEntries(
      entries.flatMap((entry) => (entry.creator ? [[entry.creator, creator(entry.type, entry)]] : [])),
    ),
  } as unknown as Slice<S, T>
}

function changes<S>(entry: Entry<S>, state: S, action: UnknownAction, start: () => S): Partial<S> {
  const valueOf = (field: keyof S) => {
    const carried = action[field as string]
    return carried === undefined ? start()[field] : carried
  }
  return {
    ...(entry.payload && { [entry.payload]: action.payload }),
    ...Object.fromEntries(carriedFields(entry).map((field) => [field, valueOf(field)])),
    ...(entry.toggle && { [entry.toggle]: !state[entry.toggle] }),
    ...entry.set,
    ...entry.reduce?.(action as never, state),
  }
}

function creator<S>(type: string, entry: Entry<S>) {
  if (entry.payload) return (payload: unknown) => ({ type, payload })
  return (...values: unknown[]) => ({
    type,
    ...Object.fromEntries(carriedFields(entry).map((field, position) => [field, values[position]])),
  })
}

function carriedFields<S>({ fields = [], optional = [] }: Entry<S>): readonly (keyof S)[] {
  return [...fields, ...optional]
}
