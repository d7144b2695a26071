/*
 * Turns dishes that are off into struck-out dockets for the counters concerned. The dishes take
 * the same way as new ones, through getItemsList, docketPieces and docketsOf, so that parts sent
 * to other counters are called off there too. The dockets then become master slips, which
 * formatCounterObj prepares for the print type before they are laid out.
 */
import { KeyName, PrintType, SlipBit } from '../constants'
import { appendCounterFooter } from '../layout/freeLines'
import type { SlipRecord } from '../oldRecord'
import { orderBody } from '../orderBody'
import { getPrintLanguage, type SlipRestaurant } from '../printSettings'
import type { SlipOrder } from '../slipInputs'
import { countOf } from '../texts/itemTexts'
import { localize } from '../texts/localize'
import { docketsOf } from './docket'
import { formatCounterObj } from './docketFormats'
import { docketPieces } from './docketPieces'
import { fullHead, layOutCallOff, noteRows, type MasterSlip } from './masterSlip'
import type { PrinterMappings } from './printerMappings'
import { reasonNote, type DeclinedItem } from './reasonNote'
import { countersToTell, getItemsList } from './routing'

/** Tells every counter that prepares some dishes that they are off: voided by staff, or declined with their batch. */
export function generateVoidAndCancelCounterReceipt(
  order: SlipOrder,
  dishes: readonly DeclinedItem[],
  printType: typeof PrintType.VOID | typeof PrintType.DECLINE,
  restaurant: SlipRestaurant,
  mappings: PrinterMappings,
): SlipRecord[] {
  const language = getPrintLanguage(restaurant)
  const isVoid = printType === PrintType.VOID
  // One reason stands for all the dishes: the last dish that carries a decline_reason decides. If
  // its text is empty, reasonNote adds no line, even when an earlier dish has one.
  const reason = dishes.findLast(({ decline_reason }) => decline_reason)?.decline_reason?.decline_reason
  // The order counts: layOutCallOff makes the first entry the headline, and the rest is printed
  // below the dishes.
  const note = [
    localize(isVoid ? KeyName.VOID_ITEM : KeyName.CANCEL_ITEM, language),
    ...reasonNote(reason, language),
    localize(isVoid ? KeyName.COUNTER_CANCEL_TEXT : KeyName.COUNTER_DECLINE_TEXT, language),
  ]
  const common = {
    type: 'counter',
    note: appendCounterFooter(note, restaurant),
    allergic_items: order.allergic_items ?? [],
  } as const
  // The list must not be empty, as the first dish gives the batch for the whole slip; a dish
  // without one counts as batch 1.
  const body = orderBody(order, restaurant, SlipBit.DOCKETS, dishes[0].itr ?? 1)

  // Declined dishes are struck out like voided ones, so this is true for both print types.
  const kitchen = { restaurant, mappings, isVoid: true }
  const pieces = getItemsList(dishes, restaurant, mappings, countersToTell).flatMap((copy) =>
    docketPieces(copy, kitchen),
  )
  // The count of voided items covers the lines of this docket alone, so counters may show
  // different numbers for the same order.
  const slips = docketsOf(pieces).map(({ head, lines }) => ({
    ...common,
    counterName: head.counterName,
    printerName: head.printerName,
    ptr_id: head.ptr_id,
    body: { ...body, noOfItemsVoid: countOf(lines) },
    items: lines,
  }))
  return formatCounterObj(slips, printType, restaurant).map((slip) => convertVoidAndCancelCounterObj(slip, restaurant))
}

function convertVoidAndCancelCounterObj(slip: MasterSlip, restaurant: SlipRestaurant): SlipRecord {
  // The title is skipped here because layOutCallOff reads it from slip.note itself; otherwise it
  // would print again among the notes.
  const [, ...notes] = slip.note
  return layOutCallOff(slip, restaurant, {
    ...fullHead(slip, slip.counterName.toUpperCase(), KeyName.NO_OF_ITEMS_VOIDED),
    closing: noteRows(notes, restaurant),
  })
}
