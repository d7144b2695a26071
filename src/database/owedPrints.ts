import type { Editor } from './engine/editor'
import { order_detail, type Order } from './schema'

/** What has to come onto paper because an order was changed, or because staff want a counter's docket once more. */
export type OwedPrint =
  | { kind: 'acceptOrderPrint'; itr: number; staffName?: string | null; dishes?: readonly (string | null)[] }
  | { kind: 'declineOrderPrint'; itr: number; staffName?: string | null }
  | { kind: 'voidItem'; orderItemId: string; quantity: number; staffName?: string | null }
  | { kind: 'tableChangePrint' | 'finalBill' }
  | { kind: 'counterReceipt'; itr: number; counterId: string }

/**
 * Notes a print together with the open write. It is made once the write is stored, or after a restart if the app ends
 * before that.
 */
export function owePrint(edit: Editor, { _id }: Pick<Order, '_id'>, print: OwedPrint): void {
  edit.owe(order_detail, _id, print)
}
