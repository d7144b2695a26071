/*
 * Builds the slips that tell the kitchen about a change of table. The order's dishes are routed
 * and split just as for dockets, but only the heads of the pieces are kept, and these are cut down
 * to one slip per printer.
 */
import { KeyName, SlipBit, type SlipField } from '../constants'
import { plainRecordOf } from '../layout/recordStyle'
import { centred, line_break, plain } from '../layout/rows'
import { orderBody } from '../orderBody'
import type { PrintDataRecord } from '../printRecord'
import { getPrintLanguage, type SlipRestaurant } from '../printSettings'
import type { SlipOrder } from '../slipInputs'
import { localize } from '../texts/localize'
import type { DocketHead } from './docket'
import { docketPieces } from './docketPieces'
import type { PrinterMappings } from './printerMappings'
import { countersToTell, getItemsList } from './routing'

/** Tells every docket printer of the kitchen where its dishes have moved. The older format has no such slip. */
export function generateTableTransfers(
  order: SlipOrder,
  restaurant: SlipRestaurant,
  mappings: PrinterMappings,
): PrintDataRecord[] {
  const kitchen = { restaurant, mappings }
  const routed = getItemsList(order.items ?? [], restaurant, mappings, countersToTell)
  // Going through the pieces also reaches counters that got merely a combo part, an option or an
  // add-on of a dish.
  const heads = routed.flatMap((copy) => docketPieces(copy, kitchen)).map(({ head }) => head)
  // Heads with label data belong to sticker printers, which get no transfer slip. They must go
  // before printers are compared, or one could displace a docket head with the same printer.
  return onePerPrinter(heads.filter(({ label }) => !label)).map((head) =>
    convertTableTransferObj(head, order, restaurant),
  )
}

/**
 * Two counters may share a printer, so names are compared and not ids; the first head wins and
 * gives the slip its ptr_id.
 */
function onePerPrinter(heads: readonly DocketHead[]): DocketHead[] {
  const printers = heads.map(({ printerName }) => printerName)
  return heads.filter(({ printerName }, index) => printers.indexOf(printerName) === index)
}

function convertTableTransferObj(
  { printerName, ptr_id }: DocketHead,
  order: SlipOrder,
  restaurant: SlipRestaurant,
): PrintDataRecord {
  const text = (key: SlipField) => localize(key, getPrintLanguage(restaurant))
  const { invoice_no, table = '' } = orderBody(order, restaurant, SlipBit.DOCKETS)
  // The last entry of old_tables is taken as the table just left; without one the slip shows a
  // blank.
  const oldTable = order.analytics?.old_tables?.at(-1)?.table_no ?? ''
  return plainRecordOf({ type: 'counter', printerName, ptr_id }, restaurant, [
    line_break(),
    centred(`${text(KeyName.INVOICE)}: ${invoice_no}`.toUpperCase(), plain),
    line_break(),
    centred(text(KeyName.TABLE_TRANSFER)),
    line_break(),
    centred(`${text(KeyName.OLD)}: ${oldTable} ----> ${text(KeyName.NEW)}: ${table} `, plain),
  ])
}
