import type { RecordType } from './schema/kinds'

/** What the device holds of a collection: the records that match, from an id on if the condition names one. */
export interface Subscription {
  readonly name: string
  readonly type: RecordType
  readonly where: { readonly [field: string]: string | { readonly atLeast: string } }
}
