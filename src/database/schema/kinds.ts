/** The words in which record types are declared. One declaration gives the TypeScript type, the check and the nulls. */

export type Scalar = 'string' | 'bool' | 'int' | 'double' | 'date' | 'objectId'

export interface RecordType<F extends Fields = Fields> {
  readonly name: string
  readonly fields: F
  /**
   * Fields that mean something only together, such as the kind and the amount of a discount: of two devices' changes one
   * holds whole.
   */
  readonly together?: readonly (readonly string[])[]
}

/** A record inside a record. Changes of several devices to it are merged field by field. */
export interface Embedded<T extends RecordType = RecordType> {
  readonly embedded: T
}

/**
 * A list inside a record. With a key, changes of several devices are merged element by element; without one, the last
 * written list wins.
 */
export interface List<E extends Scalar | RecordType = Scalar | RecordType> {
  readonly list: E
  readonly key: string | null
  /**
   * For elements that move to another list of the same record, such as dishes that are voided: the field with their
   * quantity, and the other list.
   */
  readonly tally?: { readonly units: string; readonly counterpart: string }
}

/**
 * A running total. Devices send the difference, never the result, so that two of them can add to it at the same time.
 */
export interface Total {
  readonly total: 'int' | 'double'
}

export type FieldKind = Scalar | Embedded | List | Total
export interface Fields {
  readonly [field: string]: FieldKind
}

type ScalarValue<K> = K extends 'bool' ? boolean : K extends 'int' | 'double' ? number : string

/** Every declared field is there; an unset one is null, an unset list is empty. */
export type FieldValue<K> =
  K extends List<infer E>
    ? (E extends RecordType ? RecordOf<E> : ScalarValue<E>)[]
    : K extends Embedded<infer T>
      ? RecordOf<T> | null
      : K extends Total
        ? number | null
        : ScalarValue<K> | null

export type RecordOf<T extends RecordType> = {
  -readonly [F in keyof T['fields']]: F extends '_id' ? string : FieldValue<T['fields'][F]>
}

/** What a write may hand in: any part of the record. */
export type InputOf<T extends RecordType> = { [F in keyof T['fields']]?: InputValue<T['fields'][F]> }
type InputValue<K> =
  K extends List<infer E>
    ? readonly (E extends RecordType ? InputOf<E> : ScalarValue<E>)[] | null
    : K extends Embedded<infer T>
      ? InputOf<T> | null
      : FieldValue<K>

/** A type that lives inside other records. */
export function embeddedType<const F extends Fields>(
  name: string,
  fields: F,
  together?: readonly (keyof F & string)[][],
): RecordType<F> {
  return { name, fields, together }
}

/** A synced collection; `_id` identifies its records everywhere. */
export function collection<const F extends Fields>(
  name: string,
  fields: F,
  together?: readonly (keyof F & string)[][],
): RecordType<F & { _id: 'objectId' }> {
  return { name, fields: { _id: 'objectId', ...fields }, together }
}

export function embedded<T extends RecordType>(type: T): Embedded<T> {
  return { embedded: type }
}

export function list<F extends Fields>(of: RecordType<F>, key: (keyof F & string) | null): List<RecordType<F>>
export function list<S extends Scalar>(of: S): List<S>
export function list(of: Scalar | RecordType, key: string | null = null): List {
  return { list: of, key }
}

export function tally<F extends Fields>(
  of: RecordType<F>,
  key: keyof F & string,
  units: keyof F & string,
  counterpart: string,
): List<RecordType<F>> {
  return { list: of, key, tally: { units, counterpart } }
}

export function total(kind: 'int' | 'double'): Total {
  return { total: kind }
}
