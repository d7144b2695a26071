/*
 * Builds the master printer's slips for dishes that are called off, one for a void and one for
 * declined dishes. Both generators put their notes together first, let `masterSlipOf` turn order,
 * dishes and notes into one slip, and pass it to their own converter. The converters differ in the
 * heading and in whether notes are given as closing rows; `layOutCallOff` does the rest.
 */
import { KeyName, SlipBit } from '../constants'
import { appendCounterFooter } from '../layout/freeLines'
import { centred, line_break } from '../layout/rows'
import type { SlipRecord } from '../oldRecord'
import { orderBody } from '../orderBody'
import { getPrintLanguage, type SlipRestaurant } from '../printSettings'
import type { SlipOrder } from '../slipInputs'
import { swapQtyWithaddonName } from '../texts/itemTexts'
import { localize } from '../texts/localize'
import { layOutCallOff, masterLine, masterPrinter, noteRows, type MasterSlip } from './masterSlip'
import { reasonNote, type DeclinedItem } from './reasonNote'

/** The void of one dish, for the master printer. */
export function generateVoidMasterReceipt(
  order: SlipOrder,
  restaurant: SlipRestaurant,
  dish: DeclinedItem,
): SlipRecord {
  const language = getPrintLanguage(restaurant)
  const notes = [
    localize(KeyName.ITEM_VOIDED, language),
    ...reasonNote(dish.decline_reason?.decline_reason, language),
    localize(KeyName.CANCELED_ITEMS_TEXT, language),
  ]
  return convertVoidMasterObj(masterSlipOf(order, restaurant, [dish], notes), restaurant)
}

/** The declined dishes of a batch and why they were declined, for the master printer. */
export function generateDeclineMasterReceipt(
  order: SlipOrder,
  restaurant: SlipRestaurant,
  dishes: readonly DeclinedItem[],
  round: number,
): SlipRecord {
  const language = getPrintLanguage(restaurant)
  // The order counts: `convertDeclineMasterObj` skips the first note and prints from the second
  // on. From the second batch on, the last text speaks of items and not of the order.
  const notes = [
    localize(KeyName.DECLINED_ORDER, language),
    `${localize(KeyName.REASON, language)}: ${reasonFor(dishes, language)}`,
    localize(round > 1 ? KeyName.ITEMS_DECLINED_TEXT : KeyName.ORDER_DECLINED_TEXT, language),
  ]
  return convertDeclineMasterObj(masterSlipOf(order, restaurant, dishes, notes), restaurant)
}

/**
 * One reason has to stand for all dishes. If none has the code `notAvailable`, the last dish's own
 * text is used, or '' if it has none. If only some have it, a general text says so: codes 1 and 5
 * give "some items", 1 and 1 the plural text, a single 1 the singular. A dish without a reason
 * counts among the others.
 */
function reasonFor(dishes: readonly DeclinedItem[], language: string): string {
  const others = dishes.filter(({ decline_reason }) => decline_reason?.decline_item_code !== notAvailable)
  if (others.length === dishes.length) return others.at(-1)?.decline_reason?.decline_reason ?? ''
  if (others.length) return localize(KeyName.SOME_ITEMS_NOT_AVAILABLE_TEXT, language)
  const text = dishes.length > 1 ? KeyName.ITEMS_NOT_AVAILABLE_TEXT : KeyName.ITEM_NOT_AVAILABLE_TEXT
  return localize(text, language)
}

const notAvailable = 1

function masterSlipOf(
  order: SlipOrder,
  restaurant: SlipRestaurant,
  dishes: readonly DeclinedItem[],
  notes: string[],
): MasterSlip {
  // `dishes` must not be empty: the first one gives the batch for the whole slip, with 1 where it
  // has none. Date and time are taken out of the body so that they can go back in under other
  // names.
  const { date, time, ...body } = orderBody(order, restaurant, SlipBit.MASTER_DOCKET, dishes[0].itr ?? 1)
  return {
    type: 'counter',
    counterName: localize(KeyName.MASTER_DOCKET, getPrintLanguage(restaurant)),
    ...masterPrinter(restaurant),
    note: appendCounterFooter(notes, restaurant),
    // Under these names only the old layout prints date and time.
    body: { ...body, Date: date, Time: time },
    allergic_items: order.allergic_items ?? [],
    items: dishes.map((dish) => ({
      ...masterLine(dish, restaurant),
      addon: swapQtyWithaddonName(dish.addons_name),
      variant: dish.new_variation_name || dish.variation_name || '',
      strike: 1,
    })),
  }
}

const fields = [KeyName.INVOICE, KeyName.PAX, KeyName.STAFF_NAME, KeyName.CUSTOMER_NAME, KeyName.TABLE]

/**
 * The heading is the fixed word "VOID", where a declined order shows the slip's localized name.
 * The notes stay on the slip but aren't passed as closing rows.
 */
function convertVoidMasterObj(slip: MasterSlip, restaurant: SlipRestaurant): SlipRecord {
  return layOutCallOff(slip, restaurant, { heading: [line_break(), centred('VOID')], fields })
}

function convertDeclineMasterObj(slip: MasterSlip, restaurant: SlipRestaurant): SlipRecord {
  const heading = [line_break(), centred(slip.counterName.toUpperCase())]
  return layOutCallOff(slip, restaurant, {
    heading,
    fields,
    closing: noteRows(slip.note.slice(1), restaurant),
  })
}
