import type { RecordType } from '../schema/kinds'

/** What the device holds of a collection: the records that match. */
export interface Subscription {
  readonly name: string
  readonly type: RecordType
  readonly where: { readonly [field: string]: string }
  /** Records with the same value in this field, of whichever collection, never show one changed without the other. */
  readonly tiedBy?: string
  /** From which id on, for a device that began its work at this time of the service's clock. */
  since?(time: number): string
}
