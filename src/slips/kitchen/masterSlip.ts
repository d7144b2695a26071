import { measureOf } from '../../billing/measures'
import { ItemCodeBit, KeyName, type SlipField } from '../constants'
import { addItems } from '../layout/itemRows'
import { convertToOldCounterObj } from '../layout/oldFormat'
import { recordOf } from '../layout/recordStyle'
import {
  centred,
  formatv2,
  insertHeaders,
  insertOrderSequence,
  line_break,
  titled,
  type SlipBody,
} from '../layout/rows'
import type { SlipRecord } from '../oldRecord'
import type { PrintLine } from '../printRecord'
import { getPrintLanguage, getSettingVal, usesOldFormat, type SlipRestaurant } from '../printSettings'
import { receiptPrinterOf } from '../receiptPrinter'
import { comboText, dishName, getUnit } from '../texts/itemTexts'
import { localize } from '../texts/localize'
import type { DocketLine } from './docket'
import type { SlipItem } from './routing'

/** A slip in the one look that all restaurants share: master lists, and all that says that dishes are off. */
export interface MasterSlip {
  readonly type: 'counter'
  readonly counterName: string
  readonly printerName: string
  readonly ptr_id: string
  readonly note: readonly string[]
  readonly body: SlipBody
  readonly allergic_items: readonly string[]
  readonly items: readonly DocketLine[]
}

export function masterPrinter(restaurant: SlipRestaurant): Pick<MasterSlip, 'printerName' | 'ptr_id'> {
  const printerName = getSettingVal(restaurant, 'master_docket_printer') || restaurant.printer || 'Cashier'
  return { printerName, ptr_id: 'master' }
}

/** A dish as master slips list it, whatever the counters make of it. */
export function masterLine(item: SlipItem, restaurant: SlipRestaurant): DocketLine {
  return {
    name: dishName(item, restaurant, ItemCodeBit.KITCHEN),
    qty: item.item_quantity ?? 0,
    unit: getUnit(item),
    measure: measureOf(item),
    addon: item.addons_name ?? '',
    variant: item.variation_name ?? '',
    note: item.special_note ?? '',
    combo_name: item.is_combo_item ? comboText(item.combo_items) : '',
  }
}

interface MasterLayout {
  /** Above the order's number. */
  readonly heading: readonly PrintLine[]
  readonly fields: readonly SlipField[]
  /** Below the dishes. */
  readonly closing?: readonly PrintLine[]
  /** The device that asked for the slip, when its own receipt printer is to print it. */
  readonly deviceIdentifier?: string
}

export function layOutMasterSlip(
  slip: MasterSlip,
  restaurant: SlipRestaurant,
  { heading, fields, closing = [], deviceIdentifier }: MasterLayout,
): SlipRecord {
  if (usesOldFormat(restaurant)) return convertToOldCounterObj(slip)
  const language = getPrintLanguage(restaurant)
  const { order_seq } = slip.body
  const printerName = receiptPrinterOf(deviceIdentifier, restaurant, slip.printerName)
  return recordOf({ ...slip, printerName }, restaurant, [
    ...heading,
    line_break(),
    ...(order_seq ? [insertOrderSequence(order_seq, null, language), line_break()] : []),
    ...insertHeaders(slip, fields, language),
    line_break(),
    ...addItems(slip.items, restaurant, null, language),
    ...closing,
  ])
}

/** The same for a slip that says that dishes are off. Below its title it looks much like an order. */
export function layOutCallOff(slip: MasterSlip, restaurant: SlipRestaurant, layout: MasterLayout): SlipRecord {
  const [title] = slip.note
  return { ...layOutMasterSlip(slip, restaurant, layout), headline: title.toUpperCase() }
}

/** The head of a slip that tells all about its order; `count` is the field that counts its dishes. */
export function fullHead({ body }: MasterSlip, title: string, count: SlipField): MasterLayout {
  const { INVOICE, DATE, TIME, PAX, STAFF_NAME, CUSTOMER_NAME, TABLE } = KeyName
  return {
    heading: [centred(title), line_break(), centred(String(body.order_type).toUpperCase())],
    fields: [INVOICE, count, DATE, TIME, PAX, STAFF_NAME, CUSTOMER_NAME, TABLE],
  }
}

export function noteRows(notes: readonly string[], restaurant: SlipRestaurant): PrintLine[] {
  const lines = notes.map((note) => formatv2('', [{ name: note.toUpperCase() }]))
  return titled(localize(KeyName.NOTES, getPrintLanguage(restaurant)), lines)
}
