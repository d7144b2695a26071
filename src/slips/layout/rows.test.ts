/*
 * Checks the row builders together with the default field table: dishes, header and footer fields,
 * font scaling and printer settings. Most cases turn the rows into short strings with `textOf` and
 * compare whole lists, so a missing, extra or misplaced row fails as well. Style is checked apart,
 * on single rows.
 */
import { describe, expect, test } from 'vitest'
import type { PrintLine } from '../printRecord'
import { DefaultConfigurablePrintSettings } from './fieldTables'
import { addItems } from './itemRows'
import { changeFontSize, insertFpAndThaiLanguageSupport } from './recordStyle'
import { formatv2, insertCustomHeaderAndFooter, insertHeaders, insertOrderSequence, line_break } from './rows'

/**
 * Joins the cells of a row with "|" and puts "~" after each struck cell, so "HOT~|~" is a row with
 * both cells struck.
 */
const textOf = ({ value }: PrintLine) =>
  typeof value === 'string' ? value : value?.map((cell) => cell.name + (cell.strike ? '~' : '')).join('|')
const withPrint = (print: object) => ({ settings: { print } })
const dockets = DefaultConfigurablePrintSettings.counter_receipt!

describe('the dishes of a slip', () => {
  const rice = { name: 'Nasi crème', qty: 2, addon: '(Cheese, Egg)', variant: 'Large,Hot', note: 'no oil' }

  test('stand under a heading, each with add-ons, options and note', () => {
    // The second dish has no name, so its quantity 3 moves to the option row. The è stays small
    // because only a to z are raised.
    const rows = addItems([rice, { name: '', qty: 3, variant: 'Iced' }], {}, dockets, 'id-ID', true)
    expect(rows.map(textOf)).toEqual([
      'NAMA ITEM|QTY',
      '-',
      'NASI CRèME|2',
      'ADD-ON: (CHEESE, EGG)|',
      'VARIAN: LARGE,HOT|',
      'NOTE: NO OIL|',
      ' ',
      'VARIAN: ICED|3',
      ' ',
    ])
    expect(rows[2]).toMatchObject({ fs: 'm', ft: 'b', fa: 'l' })
  })

  test('split add-ons and options, put the quantity first and strike dishes out as the restaurant asks', () => {
    // 3 sets the split bit of both kinds, and "l" puts the quantity before the name.
    const restaurant = withPrint({ split_addon_variant: 3, qty_align: 'l' })
    const rows = addItems([{ ...rice, strike: 1, combo_name: '(1) Tea' }], restaurant)
    expect(rows.map(textOf)).toEqual([
      'ITEM NAME',
      '-',
      '2 x NASI CRèME~',
      '(1) TEA~|',
      'ADDON: CHEESE~|~',
      '       EGG~|~',
      'VARIANT: LARGE~|~',
      '        HOT~|~',
      'NOTE: NO OIL|',
    ])
  })
})

describe('the fields of a slip', () => {
  // A blank name, a date of 0 and a missing `time` all count as nothing to say and give no row.
  const body = { order_seq: '12', invoice_no: '#a1', table: 7, pax: 4, customer_name: ' ', date: 0, old_table: '3' }

  test('print label and value where there is something to say', () => {
    const headers = insertHeaders({ body }, ['table', 'customer_name', 'date', 'time'], 'id-ID')
    expect(headers.map(textOf)).toEqual(['MEJA NO: 7'])
    expect(insertOrderSequence(12)).toEqual(formatv2('', [{ name: 'ORDER NO: #12' }], 's', 'b', 'c'))
  })

  test("follow the restaurant's field table", () => {
    const print = (table: object, section: 'h' | 'f', bits: number | 'NA' = 4) =>
      insertCustomHeaderAndFooter(table, section, { body }, bits).map(textOf)
    // The rows follow the order of the table, not of `body`. `pax` has a value but is hidden by
    // default.
    expect(print(dockets, 'h')).toEqual(['ORDER NO: 12', 'INVOICE NO: #A1', 'TABLE NO: 7'])
    expect(print(dockets, 'f')).toEqual([])

    const pax = { name: 'Guests', section: 'f' }
    // An empty setting shows its field in the header for every order, labelled with its key. An
    // `o_type` of 0 shows it for none.
    const own = { pax, old_table: {}, table: { o_type: 1 }, invoice_no: { o_type: 0 } }
    expect([print(own, 'h'), print(own, 'f')]).toEqual([['OLD_TABLE: 3'], ['Guests: 4']])
    // For bits 4 the table is left out, as 1 & 4 is 0; for bits 1 it is shown, as 1 & 1 is 1.
    expect(print(own, 'h', 1)).toEqual(['OLD_TABLE: 3', 'TABLE: 7'])
    const unset = { show: null, o_type: null, section: null }
    // With "NA" only fields without an `o_type` can appear; null counts as unset.
    expect(print({ table: unset, pax: null }, 'h', 'NA')).toEqual(['TABLE: 7'])
  })
})

test('enlarges sized rows and passes on what the printer needs', () => {
  const rows = () => ({ data: [formatv2('', 'a'), formatv2('', 'b', 'm'), formatv2('', 'c', 'l'), line_break()] })
  const sizes = (slip_font?: string) => changeFontSize(rows(), { slip_font }).data!.map((row) => row.fs)
  // The separator has no size and must not get one.
  expect(sizes('m')).toEqual(['m', 'l', 'l', undefined])
  expect(sizes('l')).toEqual(['l', 'l', 'l', undefined])
  expect(sizes('x')).toEqual(['s', 'm', 'l', undefined])

  const record = {}
  insertFpAndThaiLanguageSupport(record, withPrint({ feed_point: 3, char_page_code: 21, language_code: 0 }))
  // A language code of 0 counts as unset, so the record has no such key.
  expect(record).toEqual({ fp: 3, char_page_code: 21 })
})
