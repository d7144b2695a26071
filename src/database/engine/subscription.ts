import type { RecordType } from '../schema/kinds'

/** What the device holds of a collection: the records that match. */
export interface Subscription {
  readonly name: string
  readonly type: RecordType
  readonly where: { readonly [field: string]: string }
  /** From which id on, for a device that began its work at this time of the service's clock. */
  since?(time: number): string
}
