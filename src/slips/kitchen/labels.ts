import { ReceiptType } from '../constants'
import type { SlipBody } from '../layout/rows'
import type { SlipRestaurant } from '../printSettings'
import type { SlipOrder } from '../slipInputs'
import { quantityText } from '../texts/itemTexts'
import { batchNotes, docketBody, scheduleOf } from './counterSlip'
import { portionsOf, type DocketLine, type DocketPiece, type LabelSettings } from './docket'

/** One label, for one unit of a dish. */
export interface StickerSlip extends LabelSettings {
  readonly type: typeof ReceiptType.STICKER_PRINTER
  readonly counterName: string
  readonly printerName: string
  readonly ptr_id: string
  readonly counter_id: string
  readonly headline?: string
  /** With the fields of a docket, for the old format: it has no layout of its own for labels. */
  readonly body: SlipBody & {
    readonly order_seq: string
    readonly customer_name: string
    readonly date_time: string
    /** Which unit of how many, "2/3", or how much of a dish by weight or volume, "250 gm". */
    readonly no_of_items: string
  }
  /** What the guest has asked for with the whole order: who works from labels has no other paper. */
  readonly note: readonly string[]
  readonly allergic_items: readonly string[]
  readonly items: readonly [DocketLine]
}

/** The labels of a dish at a label counter, one for each portion. */
export function separateStickerPrinterObjects(
  { itr, head, line }: DocketPiece,
  order: SlipOrder,
  restaurant: SlipRestaurant,
): StickerSlip[] {
  const { label, kitchen_counter_id, counterName, printerName } = head
  if (!label) return []
  const body = {
    ...docketBody(order, restaurant, itr),
    order_seq: order.order_seq ?? '',
  }
  return portionsOf(line, '1').map((portion, index, { length }) => ({
    type: ReceiptType.STICKER_PRINTER,
    counterName,
    printerName,
    ptr_id: kitchen_counter_id,
    counter_id: kitchen_counter_id,
    headline: scheduleOf(order, restaurant, itr),
    ...label,
    body: { ...body, no_of_items: portion === line ? quantityText(line) : `${index + 1}/${length}` },
    note: batchNotes(order, itr, [line]),
    allergic_items: order.allergic_items ?? [],
    items: [portion],
  }))
}
