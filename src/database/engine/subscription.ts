import type { RecordType } from '../schema/kinds'
import type { Source } from './editor'
import type { StoredRecord } from './results'

/** Which records of a collection the device needs. */
export interface Subscription {
  readonly name: string
  readonly type: RecordType
  readonly where: { readonly [field: string]: string }
  /**
   * Records with the same value in this field belong together, even from different collections: an order never appears
   * with its old bill.
   */
  readonly tiedBy?: string
  /** Which of them devices write: a server that has lost records gets these back from whichever device holds them. */
  readonly comesBack?: { readonly [field: string]: unknown }
  /**
   * The lowest id that the device needs, given the server's time at which it began its work. Ids contain their time of
   * creation, so this leaves out older days.
   */
  since?(time: number): string
  /**
   * Records that the device needs though their ids are lower: what hasn't ended, and what belongs to it. Device and
   * server each ask their own records.
   */
  lasting?: Lasting
}

export type Lasting = (records: Source, since: string) => readonly StoredRecord[]
