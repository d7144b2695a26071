import { AppConstants } from '../../common/appConstants'
import { KeyName, SlipBit } from '../constants'
import { appendCounterFooter } from '../layout/freeLines'
import type { SlipBody } from '../layout/rows'
import { customerPhone, invoiceNumber } from '../orderBody'
import { getPrintLanguage, type SlipRestaurant } from '../printSettings'
import type { SlipOrder } from '../slipInputs'
import { countOf } from '../texts/itemTexts'
import { localize } from '../texts/localize'
import { addDateTime, wantedFor } from '../texts/orderDateTime'
import { getOrderTypeString } from '../texts/orderTexts'
import { askedForAs, type Docket, type DocketLine } from './docket'

/** A kitchen docket before it is laid out. */
export interface CounterSlip {
  readonly type: 'counter'
  readonly counter_name: string
  readonly printerName: string
  readonly ptr_id: string
  readonly counter_id: string
  readonly order_seq?: string | null
  readonly order_type: string
  readonly headline?: string
  readonly note: readonly string[]
  readonly body: SlipBody
  readonly allergic_items: readonly string[]
  readonly items: readonly DocketLine[]
  /** The format that the lines are in. */
  readonly code?: string
}

/** Makes the slips of an order's dockets, with all of a docket's lines or only some. */
export function counterSlips(order: SlipOrder, restaurant: SlipRestaurant) {
  const { order_seq, allergic_items = [] } = order
  const { order_type } = getOrderTypeString(order, restaurant)

  return ({ itr, head, lines }: Docket, items: readonly DocketLine[] = lines): CounterSlip => ({
    type: 'counter',
    counter_name: head.counterName,
    printerName: head.printerName,
    ptr_id: head.ptr_id,
    counter_id: askedForAs(head),
    order_seq,
    order_type,
    headline: scheduleOf(order, restaurant, itr),
    note: appendCounterFooter(
      [...bucketNote(head.kitchen_counter_id, restaurant), ...batchNotes(order, itr, lines)],
      restaurant,
    ),
    body: { ...docketBody(order, restaurant, itr), no_of_items: countOf(items) },
    allergic_items,
    items,
  })
}

export function docketBody(order: SlipOrder, restaurant: SlipRestaurant, batch: number) {
  const { table_id, table_no } = getOrderTypeString(order, restaurant)
  const { date, time, datetime } = addDateTime(order, restaurant, batch)
  const isAtTable = table_id !== 'takeaway' && table_id !== 'pickup'
  return {
    table: (isAtTable && table_no) || undefined,
    invoice_no: invoiceNumber(order, restaurant, SlipBit.DOCKETS),
    date,
    time,
    date_time: datetime,
    pax: String(order.pax || ''),
    staff_name: order.sname,
    customer_name: order.name ?? '',
    customer_phone: customerPhone(order),
  }
}

/** Among the details of an order its date reads as the one of its bill. */
export function scheduleOf(order: SlipOrder, restaurant: SlipRestaurant, batch: number): string | undefined {
  const wanted = wantedFor(order, restaurant, batch)
  const title = localize(KeyName.SCHEDULED_FOR, getPrintLanguage(restaurant)).toUpperCase()
  // On narrow paper it breaks between the two.
  return wanted ? `${title}\n${wanted.time}, ${wanted.date}` : undefined
}

/** Someone has to find out why these dishes came out at the front desk. */
function bucketNote(counterId: string, restaurant: SlipRestaurant): string[] {
  const language = getPrintLanguage(restaurant)
  if (counterId === 'default') return [localize(KeyName.UNMAPPED_ITEM_TEXT, language)]
  return counterId === 'default_override' ? [localize(KeyName.INVALID_COUNTER_TEXT, language)] : []
}

/**
 * Guests and a till without a network may add a batch each, and give both the same number. Its notes are the guests'.
 */
export function batchNotes(order: SlipOrder, batch: number, lines: readonly DocketLine[]): string[] {
  const { items, void_items, special_notes } = order
  const byGuests = [...(items ?? []), ...(void_items ?? [])].filter(
    ({ itr, order_by }) => (itr ?? 1) === batch && order_by === AppConstants.kOrderByUser,
  )
  const isTheirs = lines.some(({ dish }) => byGuests.some(({ order_item_id }) => order_item_id === dish))
  if (byGuests.length && !isTheirs) return []
  const notes = (special_notes ?? []).filter(({ itr }) => itr === batch)
  return notes.map(({ note }) => note?.trim() ?? '').filter(Boolean)
}
