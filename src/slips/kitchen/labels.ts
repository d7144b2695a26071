import { ReceiptType } from '../constants'
import type { SlipRestaurant } from '../printSettings'
import { addDateTime, type OrderTimes } from '../texts/orderDateTime'
import { portionsOf, type DocketLine, type DocketPiece, type LabelSettings } from './docket'

/** One label, for one unit of a dish. */
export interface StickerSlip extends LabelSettings {
  readonly type: typeof ReceiptType.STICKER_PRINTER
  readonly counterName: string
  readonly printerName: string
  readonly ptr_id: string
  readonly body: {
    readonly order_seq: string
    readonly customer_name: string
    readonly date_time: string
    /** Which unit of how many, "2/3", or how much of a dish by weight or volume, "250 gm". */
    readonly no_of_items: string
  }
  readonly items: readonly [DocketLine]
}

interface LabelledOrder extends OrderTimes {
  readonly order_seq?: string | null
  readonly name?: string | null
}

/** The labels of a dish at a label counter, one for each portion. */
export function separateStickerPrinterObjects(
  { head, line }: DocketPiece,
  order: LabelledOrder,
  restaurant: SlipRestaurant,
): StickerSlip[] {
  const { label, kitchen_counter_id, counterName, printerName } = head
  if (!label) return []
  const body = {
    order_seq: order.order_seq ?? '',
    customer_name: order.name ?? '',
    date_time: addDateTime(order, restaurant).datetime,
  }
  return portionsOf(line, '1').map((portion, index, { length }) => ({
    type: ReceiptType.STICKER_PRINTER,
    counterName,
    printerName,
    ptr_id: kitchen_counter_id,
    ...label,
    body: { ...body, no_of_items: line.measure ? `${line.qty} ${line.measure}` : `${index + 1}/${length}` },
    items: [portion],
  }))
}
