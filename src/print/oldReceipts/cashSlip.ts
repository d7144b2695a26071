/*
 * Lists whichever known figures the record holds, one to a line, between a heading and a space for
 * the signature.
 */
import { hasText, textOf, type Page } from './lines'
import type { OldRecord } from './records'

/**
 * The order here is the order on paper, and satisfies makes the compiler reject a field that
 * OldRecord lacks.
 */
const figures = [
  ['Date: ', 'date'],
  ['Time: ', 'time'],
  ['STAFF: ', 'name'],
  ['AMOUNT: ', 'amount'],
  ['CASH FLOAT: ', 'opening_cash_float'],
  ['TOTAL CASH IN: ', 'total_cash_in'],
  ['CASH IN SALES: ', 'cash_in_sales'],
  ['CASH IN OTHERS: ', 'cash_in_others'],
  ['TOTAL CASH OUT: ', 'total_cash_out'],
  ['NET CASH BALANCE: ', 'net_cash_balance'],
  ['EXPECTED CASH IN DRAWER: ', 'expected_cash_in_drawer'],
  ['REASON:', 'reason'],
  ['NOTE:', 'note'],
] as const satisfies readonly (readonly [string, keyof OldRecord])[]

/** A cash entry or the cashier report, with room to sign. */
export function cashierReceiptPrint(record: OldRecord, { itemTag, rule }: Page): string {
  // An empty counterName doesn't fall back to the type, and leaves the slip without a title.
  const heading = record.counterName ?? record.type
  const title = hasText(heading) ? `{B}{H1}{C}${textOf(heading)}\n` : ''
  // Only null and undefined drop a line, so an amount of 0 is still printed.
  const lines = figures
    .filter(([, field]) => record[field] != null)
    .map(([label, field]) => `${itemTag}${label}${textOf(record[field])}\n`)
  const signature = `.\n{H3}SIGNED BY:\n   \n   \n   \n   .\n${rule}\n   \n   `
  // Tags are upper-cased along with the text, which suits readMarkup, as it knows them in capitals
  // only.
  return (title + lines.join('') + signature).toUpperCase()
}
