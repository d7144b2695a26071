/*
 * Lists the dishes of an order on one slip for the master printer, leaving out declined ones.
 * `generateMasterOrderReceipt` chooses and marks the dishes, gathers them with notes and allergies
 * into a slip, and has `convertMasterObj` lay it out. The headline for a scheduled order is added
 * to the finished record.
 */
import { isDeclined } from '../../common/orderStatus'
import { KeyName, SlipBit } from '../constants'
import { appendCounterFooter } from '../layout/freeLines'
import { centred, titled } from '../layout/rows'
import type { SlipRecord } from '../oldRecord'
import { orderBody } from '../orderBody'
import { getPrintLanguage, type SlipRestaurant } from '../printSettings'
import type { SlipOrder } from '../slipInputs'
import { countOf } from '../texts/itemTexts'
import { localize } from '../texts/localize'
import { scheduleOf } from './counterSlip'
import { fullHead, layOutMasterSlip, masterLine, masterPrinter, noteRows, type MasterSlip } from './masterSlip'

export interface MasterListOptions {
  /** Lists the dishes up to this batch, its own marked as new, in place of all. */
  readonly round?: number | null
  /** Why the list is printed. */
  readonly typeText?: string
  /** The device that asked for the list. */
  readonly deviceIdentifier?: string
}

/** All dishes of an order on one slip, for whoever watches over the whole order. */
export function generateMasterOrderReceipt(
  order: SlipOrder,
  restaurant: SlipRestaurant,
  { round, typeText, deviceIdentifier }: MasterListOptions = {},
): SlipRecord {
  // Without a round, or with 0, all batches are listed. A dish without a batch counts as the
  // first: round 2 takes dishes with no `itr`, 1 or 2, but not 3.
  const listed = (order.items ?? []).filter((item) => !isDeclined(item) && (!round || (item.itr ?? 1) <= round))
  const items = listed.map((item) => {
    const line = masterLine(item, restaurant)
    // Nothing is marked in round 1, where every dish would be new. In round 2 a tea of batch 2
    // becomes "Tea (NEW)".
    return round && round > 1 && item.itr === round ? { ...line, name: `${line.name} (NEW)` } : line
  })
  // `no_of_items` counts the listed lines, so it leaves out declined dishes and later batches.
  const slip: MasterSlip = {
    type: 'counter',
    counterName: localize(KeyName.MASTER_ORDER_LIST, getPrintLanguage(restaurant)),
    ...masterPrinter(restaurant),
    note: appendCounterFooter(typeText ? [`Type: ${typeText}`] : [], restaurant),
    body: { ...orderBody(order, restaurant, SlipBit.MASTER_LIST), no_of_items: countOf(items) },
    allergic_items: order.allergic_items ?? [],
    items,
  }
  const headline = scheduleOf(order, restaurant, round ?? 1)
  // The key is left out altogether when there is no headline.
  return { ...convertMasterObj(slip, restaurant, deviceIdentifier), ...(headline && { headline }) }
}

function convertMasterObj(slip: MasterSlip, restaurant: SlipRestaurant, deviceIdentifier?: string): SlipRecord {
  const allergies = slip.allergic_items.join(', ').toUpperCase()
  // `closing` and `deviceIdentifier` stand after the spread, so they win over fields of the same
  // name from `fullHead`.
  return layOutMasterSlip(slip, restaurant, {
    ...fullHead(slip, 'MASTER ORDER LIST', KeyName.NO_OF_ITEMS),
    closing: [
      ...noteRows(slip.note, restaurant),
      ...titled(localize(KeyName.ALLERGIES, getPrintLanguage(restaurant)), allergies ? [centred(allergies)] : []),
    ],
    deviceIdentifier,
  })
}
