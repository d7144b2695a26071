/*
 * Checks the markup that GlobalPrintingConfig makes of small records, without a printer or a
 * store. Each test splits or searches that markup as text, so tags, blanks and line order can be
 * compared. The cases centre on tight columns, absent or null fields, and notes with line breaks.
 */
import { expect, test } from 'vitest'
import type { PrintCell, PrintDataRecord } from '../slips/printRecord'
import { GlobalPrintingConfig } from './renderRecord'

// Large type leaves 16 columns here. Fixed widths 7 and 10 overrun them by one, so the amount
// gives up one of its five blanks and KETAM gets a line above. Credit Card is right-aligned, which
// marks it as a value, so it follows its label.
test.each<[PrintCell[], string[]]>([
  [
    [{ name: 'AMOUNT TO BE PAID:' }, { name: 'RM 92.20', fw: 11, fa: 'r' }],
    ['AMOUNT TO BE PAID:', '       RM 92.20'],
  ],
  [
    [
      { name: 'PAYMENT MODE:', fw: 15, fa: 'l' },
      { name: 'Credit Card', fa: 'r' },
    ],
    ['PAYMENT MODE:', 'Credit Card'],
  ],
  [
    [
      { name: '500 gm', fw: 7, fa: 'l' },
      { name: 'KETAM', fa: 'l' },
      { name: '75.00', fw: 10, fa: 'r' },
    ],
    ['KETAM', '500 gm     75.00'],
  ],
])('in large type on 58 mm paper a row keeps its words whole and in their order (%#)', (value, lines) => {
  const { printDesign } = GlobalPrintingConfig({ p_width: 48, data: [{ key: '', value, fs: 'l' }] }, {}, null, '')
  expect(
    printDesign
      .replaceAll('{H3}', '')
      .split('\n')
      .map((line) => line.trimEnd())
      .filter(Boolean),
  ).toEqual(lines)
})

test('a blank stands between a name and its amount, however long both are', () => {
  // Names run from 1 to 48 characters. The amount fills its 11 columns and brings no padding, so
  // the blank has to come out of the name's width.
  const names = Array.from({ length: 48 }, (_, length) => `${'N'.repeat(length)}:`)
  const data = names.map((name) => ({ value: [{ name }, { name: 'Rp -3.253,8', fw: 11, fa: 'r' }], fs: 's' }))
  const { printDesign } = GlobalPrintingConfig({ p_width: 72, data } as never, {}, null, '')
  expect(printDesign.match(/ Rp -3\.253,8/g)).toHaveLength(names.length)
})

test('a record of the server prints whatever its rows leave out, and not at all without rows', () => {
  const markupOf = (record: unknown) => GlobalPrintingConfig(record as PrintDataRecord, {}, null, '').printDesign
  // Destructuring defaults replace undefined but not null, so null fields need a row of their own
  // beside the empty one.
  const gaps = { key: null, value: null, fs: null, ft: null, fa: null }
  const data = [{}, gaps, { key: '_line_', value: null }, { value: [{ name: null, fw: 6 }, {}] }, { value: 'Kopi' }]
  expect(markupOf({ data })).toMatch(/\n-{46}\n.*\nKopi\n$/)
  expect(() => markupOf({ ptr_name: '10.0.0.1:9100' })).toThrow()
})

test('a note keeps its line breaks, and its type on every line', () => {
  const note = 'KURANG PEDAS\nTANPA MINYAK BEKAS UDANG'
  const data = [
    { value: [{ name: note }, { name: '2', fw: 4, fa: 'r' }], fs: 'l' },
    { value: [{ name: note }], fs: 'l' },
    { value: note, fs: 'l' },
  ] as const
  const { printDesign } = GlobalPrintingConfig({ p_width: 72, data } as never, {}, null, '')
  // Shrinks the padding before a closing quantity to one blank, so only the wrapping is compared.
  const lines = printDesign.split('\n').map((line) => line.replace(/ +(\d?)$/, ' $1').trimEnd())
  const whole = ['{H3}KURANG PEDAS', '{H3}TANPA MINYAK BEKAS UDANG']
  expect(lines.filter(Boolean)).toEqual([
    '{H3}KURANG PEDAS',
    '{H3}TANPA MINYAK BEKAS',
    '{H3}UDANG 2',
    ...whole,
    ...whole,
  ])
})
