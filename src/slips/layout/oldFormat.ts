/*
 * Converts slips into the shape that the old fixed layouts read, bills through one function and
 * dockets, labels and master slips through the other. Both rename the body's keys by a table and
 * copy a dish's `measure` to `unit`. Amounts on bills become text in the country's number format,
 * while quantities on dockets become whole numbers. The slips passed in stay unchanged, as each
 * step builds new objects.
 */
import { getInternationalizedNumber } from '../../common/numberTexts'
import type { BillRow, BillSlip } from '../bills/billSlip'
import { KeyName } from '../constants'
import type { OldReceiptObject } from '../oldRecord'
import { ownEntry } from '../ownEntry'
import type { SlipBody } from './rows'

type Names = Readonly<Record<string, string>>

const billFields: Names = {
  order_type: 'Type',
  table: 'Table',
  invoice_no: 'Invoice_No',
  order_seq: 'Order_seq',
  date: 'Date',
  time: 'Time',
  staff_name: 'sname',
  customer_name: 'uname',
  pax: 'PAX',
  payment_type: 'Payment_Type',
}
/**
 * Dockets use the bill's names and add one for the guest's phone.
 */
const docketFields: Names = { ...billFields, customer_phone: 'mob' }

const billRowNames: Names = {
  'Sub-Total': 'Subtotal',
  total: 'Total Payable',
  payment_mode: 'Payment Mode',
}

/** A bill as the old layouts read it. */
export function convertToOldReceiptObj(slip: BillSlip, country?: string | null): OldReceiptObject {
  const { body, order } = slip
  const items = order.items.map((item) => ({
    ...withMeasure(item),
    price: getInternationalizedNumber(item.price, country),
    amount: getInternationalizedNumber(item.amount, country),
  }))
  // `body` and `order` must follow the spread to replace the slip's own. Date holds both parts,
  // such as "2024-03-05 07:40 PM", and Time still holds the time alone.
  return {
    ...slip,
    body: keyCorrection(billFields, { ...body, date: `${body.date} ${body.time}` }),
    order: { ...order, items, bill: order.bill.map((row) => valueCorrectionBill(row, country)) },
  }
}

interface CounterForm {
  readonly type: string
  readonly printerName: string
  readonly body: SlipBody
  readonly items: readonly { readonly qty: number | string; readonly measure?: string }[]
  readonly note?: readonly string[]
  readonly allergic_items?: readonly string[]
  /** Dockets have these beside their body. */
  readonly counter_name?: string
  readonly order_seq?: string | null
  readonly order_type?: string
  readonly counterName?: string
}

/** A docket, label or master slip as the old layouts read it. */
export function convertToOldCounterObj({ counter_name, ...slip }: CounterForm): OldReceiptObject {
  // The body's values step in only where the slip's own are undefined; a null `order_seq` stays
  // null.
  const { order_seq = slip.body.order_seq, order_type = slip.body.order_type } = slip
  return {
    ...slip,
    counterName: counter_name ?? slip.counterName,
    body: keyCorrection(docketFields, { ...slip.body, order_seq, order_type }),
    items: slip.items.map((line) => ({ ...withMeasure(line), qty: Math.trunc(Number(line.qty)) })),
    allergic_items: slip.allergic_items ?? [],
    note: slip.note ?? [],
  }
}

/** The quantity of a weighed dish counts grams: with "(x 100gm)" below it, 600 would read as sixty kilos. */
function withMeasure<Line extends { readonly measure?: string }>(line: Line): Line {
  return line.measure ? { ...line, unit: line.measure } : line
}

/**
 * Keys without an entry in `names` pass through unchanged, so no field is lost.
 */
function keyCorrection(names: Names, body: SlipBody): SlipBody {
  return Object.fromEntries(Object.entries(body).map(([key, value]) => [ownEntry(names, key) ?? key, value]))
}

function valueCorrectionBill({ name, value }: BillRow, country?: string | null): BillRow {
  // Later checks compare the old name, so `payment_mode` has to become "Payment Mode" first.
  const oldName = ownEntry(billRowNames, name) ?? name
  // The old layout looks for this very spelling to head the bill as unpaid.
  if (value === KeyName.UNPAID) return { name: oldName, value: 'Unpaid' }
  // These two rows hold words or codes, which must not go through number formatting.
  const isText = oldName === 'Payment Mode' || oldName === 'Transaction ID'
  return { name: oldName, value: isText ? value : getInternationalizedNumber(value, country) }
}
