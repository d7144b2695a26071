import { roundUptoN } from '../../common/money'
import { KeyName, type PrintLanguage } from '../constants'
import type { SlipBody } from '../layout/rows'
import { getPrintLanguage, getSettingVal, type SlipRestaurant } from '../printSettings'
import { localize } from '../texts/localize'
import { sumOf } from './billItems'
import type { BillItem, BillRow, BillSlip } from './billSlip'

/** One bill for guests who pay several orders together: the first, with the next one added. */
export function mergeReceiptData(first: BillSlip, next: BillSlip, restaurant: SlipRestaurant): BillSlip {
  const { allergic_items, items, bill } = first.order
  return {
    ...first,
    body: { ...first.body, ...joinedFields(first.body, next.body, restaurant) },
    order: {
      ...first.order,
      allergic_items: [...new Set([...allergic_items, ...next.order.allergic_items])],
      items: mergeLines(items, next.order.items, joinItems),
      bill: mergeRows(bill, next.order.bill, getPrintLanguage(restaurant)),
    },
  }
}

function joinedFields(first: SlipBody, next: SlipBody, restaurant: SlipRestaurant): SlipBody {
  const fields: string[] = [KeyName.TABLE, KeyName.INVOICE, KeyName.NO_OF_ITEMS, KeyName.ORDER_SEQ]
  if (getSettingVal(restaurant, 'pax') === 1) fields.push(KeyName.PAX)
  if (getSettingVal(restaurant, 'uname') === 1) fields.push(KeyName.CUSTOMER_NAME)
  return Object.fromEntries(fields.map((field) => [field, joinTexts(first[field], next[field])]))
}

/** Each further line goes into the first of the own lines that can take it, else it follows them. */
function mergeLines<T>(own: readonly T[], further: readonly T[], join: (line: T, next: T) => T | null): T[] {
  const lines = [...own]
  for (const next of further) {
    const isTaken = own.some((_, index) => {
      const joined = join(lines[index], next)
      if (joined) lines[index] = joined
      return joined
    })
    if (!isTaken) lines.push(next)
  }
  return lines
}

/** What was paid in a way that the bill names already goes to that way; only new ways join the first. */
function mergeRows(own: readonly BillRow[], further: readonly BillRow[], language: PrintLanguage): BillRow[] {
  const ways = own.flatMap((_, index) => wayOf(own, index) ?? [])
  const homeOf = (way: string) => ways.find((known) => namesIn(known).includes(way)) ?? ways[0]
  const linesOf = (rows: readonly BillRow[]) =>
    rows.map((row, index) => ({ row, way: wayOf(rows, index), section: sectionOf(rows, index, language) }))
  const lines = mergeLines(linesOf(own), linesOf(further), (line, next) => {
    const row = next.way === undefined || line.way === homeOf(next.way) ? joinRows(line.row, next.row) : null
    return row && { ...line, row }
  })
  return lines.sort((one, other) => one.section - other.section).map(({ row }) => row)
}

const Section = { Fees: 0, Total: 1, Payments: 2, GivenBack: 3, Balance: 4 }

/** Where a row belongs, also one that only a later order has. */
function sectionOf(rows: readonly BillRow[], index: number, language: PrintLanguage): number {
  const total = rows.findLastIndex(({ name }) => name === KeyName.TOTAL)
  if (index <= total) return index < total ? Section.Fees : Section.Total
  if (rows[index].name === localize(KeyName.REFUND_GIVEN, language)) return Section.GivenBack
  const balances = [KeyName.AMOUNT_TO_BE_PAID, KeyName.AMOUNT_TO_REFUND].map((name) => localize(name, language))
  return balances.includes(rows[index].name) ? Section.Balance : Section.Payments
}

/** The way to pay that a row names, or whose amount it gives: that stands right under the name. */
function wayOf(rows: readonly BillRow[], index: number): string | undefined {
  const named = [rows[index], rows[index - 1]].find((row) => row?.name === KeyName.FINAL_BILL_PAYMENT_MODE)
  return named && String(named.value)
}

const namesIn = (list: BillRow['value']) => String(list).split(', ')

function joinItems(item: BillItem, next: BillItem): BillItem | null {
  if (item.measure || item.name !== next.name || item.price !== next.price || item.variant !== next.variant) return null
  return { ...item, ...sumOf(item, next), unit: next.unit }
}

const addUp = (one: BillRow['value'], next: BillRow['value']) => roundUptoN(Number(one) + Number(next))

function joinRows(row: BillRow, next: BillRow): BillRow | null {
  const names = [row.name, next.name]
  const value = () => addUp(row.value, next.value)
  if (names.every((name) => name.toLowerCase().includes(KeyName.DISCOUNT))) return { name: 'Discount', value: value() }
  if (['Payment Mode', 'Transaction ID'].some((text) => names.every((name) => name.includes(text)))) {
    // One payment of several bills stands on each of them.
    return { ...row, value: joinTexts(...new Set([row.value, next.value].flatMap(namesIn))) }
  }
  if (row.name !== next.name) return null
  return row.name === KeyName.PAYMENT_MODE ? joinPaidMarks(row, next) : { ...row, value: value() }
}

/** One unpaid order leaves the whole bill unpaid. */
function joinPaidMarks(row: BillRow, next: BillRow): BillRow | null {
  if (next.value !== KeyName.UNPAID) return row
  return row.value === KeyName.PAID ? next : null
}

function joinTexts(...texts: readonly SlipBody[string][]): string {
  return texts.filter(Boolean).join(', ')
}
