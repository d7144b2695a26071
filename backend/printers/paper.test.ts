/*
 * Checks slips from record to paper: a record becomes markup, the encoder turns that into printer
 * bytes, and PaperFeeder reads them back as prints. Most tests go through `paperOf`, which boils
 * the prints down to short strings; those on widths and codes look at the prints or the markup
 * themselves.
 */
import { expect, test } from 'vitest'
import { columnsOf } from '../../src/print/escpos/columns'
import { encodeMarkup } from '../../src/print/escpos/encodeMarkup'
import { GlobalPrintingConfig } from '../../src/print/renderRecord'
import type { PrintCell, PrintDataRecord, PrintLine } from '../../src/slips/printRecord'
import { PaperFeeder, type Print } from './paper'
import { modulesOf } from './qrCode'

const user = { restaurant_settings: { print: { font_size: 's' } } }
const item = (quantity: string, name: string, amount: string, style: Partial<PrintLine> = {}): PrintLine => ({
  ...style,
  value: [{ name: quantity, fw: 6, fa: 'l' }, { name }, { name: amount, fw: 10, fa: 'r' }] satisfies PrintCell[],
})

/** Prints a record and reads the paper: text with "^" for tall, "*" for bold, "_" for underlined runs. */
function paperOf(record: PrintDataRecord): string[] {
  const { printDesign, printPaymentQR, isThaiPrintEnabled } = GlobalPrintingConfig(record, {}, user, '')
  const prints: Print[] = []
  // A `p_width` of 72 gives 48 columns, and one of 48 gives 32.
  const columns = Number(record.p_width) / 1.5
  // Stands in for a real canvas: 8 by 1 pixels of 4 bytes each make the 32 bytes.
  const drawText = (text: string) => ({ width: 8, height: 1, data: new Uint8ClampedArray(32).fill(text.length) })
  const bytes = encodeMarkup(printDesign + printPaymentQR, { columns, thai: isThaiPrintEnabled, drawText })
  const feeder = new PaperFeeder(
    (print) => prints.push(print),
    () => {},
  )
  // Bytes arrive cut anywhere.
  for (let at = 0; at < bytes.length; at += 7) feeder.feed(Uint8Array.from(bytes.slice(at, at + 7)))
  return prints.map((print) => {
    if (print.kind !== 'line') return `<${print.kind}>`
    // The mark follows each underlined run, so it also shows where the underline stops.
    const text = print.runs.map((run) => run.text + (run.underline ? '_' : '')).join('')
    // An empty line has no runs. Height and bold are read from the first run alone, so a later
    // change of style within a line doesn't show.
    const first = print.runs[0]
    return `${first?.height > 1 ? '^' : ''}${first?.bold ? '*' : ''}${text}`
  })
}

test('columns of a bill stand straight on wide and narrow paper', () => {
  const data: PrintLine[] = [
    { value: 'KEDAI KOPI', fs: 'm', ft: 'b', fa: 'c' },
    { key: '_line_', value: '-' },
    item('2', 'Nasi Lemak Ayam Goreng Berempah Istimewa', '24.00'),
    item('1', 'Chef’s “Kopi” – Susu…', '9,50'),
  ]
  expect(paperOf({ ptr_name: '10.0.0.1:9100', p_width: 72, data })).toEqual([
    '',
    '^*KEDAI KOPI',
    '-'.repeat(46),
    '2     Nasi Lemak Ayam Goreng Berempah',
    '      Istimewa                            24.00',
    '1     Chef\'s "Kopi" - Susu...              9,50',
  ])
  // Leaves out the empty line, the title and the rule, which come before the items.
  expect(paperOf({ ptr_name: '10.0.0.1:9100', p_width: 48, data }).slice(3)).toEqual([
    '2     Nasi Lemak Ayam',
    '      Goreng Berempah',
    '      Istimewa            24.00',
    '1     Chef\'s "Kopi" -',
    '      Susu...              9,50',
  ])
})

test('a line of 42 characters has room for letters of 13 dots', () => {
  const areas: number[] = []
  const feeder = new PaperFeeder(
    (print) => print.kind === 'line' && areas.push(print.area),
    () => {},
  )
  const drawText = () => ({ width: 0, height: 0, data: new Uint8ClampedArray() })
  feeder.feed(Uint8Array.from(encodeMarkup('Laksa\n', { columns: 63 / 1.5, thai: false, drawText })))
  // The 576 dots of the whole paper, shared by 42 characters, leave 13 whole dots for each. The
  // area is then 546, which the feeder can only have from a command in the bytes.
  expect(areas).toEqual([42 * 13])
})

test('amounts stand below each other whatever the script of the names', () => {
  const data = ['Tom Yam', 'ต้มยำกุ้ง'].map((name) => item('1', name, '9.50'))
  const lines = paperOf({ p_width: 72, char_page_code: 21, data })
  // The first line is empty. The others are measured in columns, since the number of characters in
  // a Thai text needn't match its width.
  expect(lines.slice(1).map(columnsOf)).toEqual([47, 47])
  for (const name of ['冬阴功汤', '宫保鸡丁配白饭和酸辣汤加一杯热茶', 'கோழி பிரியாணி மற்றும் தேநீர்', 'ناسي لمق']) {
    // Texts in such scripts may reach the paper as pictures, which have no characters to count, so
    // the last line of the markup is measured instead.
    const { printDesign } = GlobalPrintingConfig({ p_width: 72, data: [item('1', name, '9.50')] }, {}, user, '')
    expect(columnsOf(printDesign.trimEnd().split('\n').at(-1)!)).toBe(47)
  }
})

test('a large row that leaves no room for the name prints it on lines of its own', () => {
  // Quantity and amount ask for 6 and 10 columns. Small letters would leave 16 of the 32 to the
  // name, but large ones use up the whole row.
  expect(paperOf({ p_width: 48, data: [item('2', 'Roti Canai', '5.00', { fs: 'l' })] })).toEqual([
    '',
    '^Roti Canai',
    '^2           5.00',
  ])
})

test('what guests type prints as text whatever the region, and never commands it', () => {
  const data: PrintLine[] = [{ value: 'No {QR[x:9]} {B}chilli\u001B@' }, { value: '少辣' }, { value: 'Café' }]
  // The braces come out as typed, and the escape character becomes a space; followed by "@" it
  // would have reset the printer.
  expect(paperOf({ p_width: 72, data })).toEqual(['', 'No {QR[x:9]} {B}chilli @', '<picture>', '<picture>'])
})

test('struck dishes are underlined and the pay code follows the slip', () => {
  const data: PrintLine[] = [
    {
      value: [
        { name: 'Teh Tarik', strike: 1 },
        { name: '1', fw: 6, fa: 'r', strike: 1 },
      ],
      fs: 'm',
    },
    { key: 'qrString', value: [{ name: 'https://pay.example/1', qrsize: 400 }] },
  ]
  expect(paperOf({ ptr_name: '10.0.0.1:9100', p_width: 72, data })).toEqual([
    '',
    `^Teh Tarik_${' '.repeat(37)}1_`,
    '',
    '<feed>',
    '<qr>',
    '<feed>',
  ])
})

test('a text whose column would be too narrow for its words gets a line of its own', () => {
  const data: PrintLine[] = [{ fs: 'l', value: [{ name: 'TO BE PAID: ' }, { name: 'RM 9.90', fw: 11, fa: 'r' }] }]
  const lines = paperOf({ ptr_name: '10.0.0.1:9100', p_width: 48, data })
  // Marks of style and blanks at the ends are taken off, so this checks only how the text is split
  // into lines.
  expect(lines.map((line) => line.replace(/^\^\*?/, '').trim())).toEqual(['', 'TO BE PAID:', 'RM 9.90'])
})

test('a code fits on the paper and is as large as can be, also where its printer encodes digits as bytes', () => {
  const drawText = () => ({ width: 0, height: 0, data: new Uint8ClampedArray() })
  // These are addresses of 40 to 130 characters, filled up with digits. An encoder with a shorter
  // form for digits would make some of these codes smaller than `modulesOf` does.
  const contents = Array.from({ length: 91 }, (_, more) => {
    return 'https://order.example/?id='.padEnd(40 + more, '0123456789')
  })
  // The second number is the widest a code may get: all 384 dots of the narrow paper, but on the
  // wide one the 550 that the markup asks for.
  for (const [columns, edge] of [
    [32, 384],
    [48, 550],
  ]) {
    for (const content of contents) {
      const prints: Print[] = []
      const feeder = new PaperFeeder(
        (print) => prints.push(print),
        () => {},
      )
      const bytes = encodeMarkup(`{C}{QR[${content}:550]}\n`, { columns, thai: false, drawText })
      feeder.feed(Uint8Array.from(bytes))
      const code = prints.find((print) => print.kind === 'qr')
      expect(code, `${content.length} characters on ${columns} columns`).toMatchObject({ content })
      const { size } = modulesOf(content)
      // 40 bytes need 29 modules a side: 384 dots allow 13 for each, and 550 would allow 18 but
      // stop at 16. 130 bytes need 49 modules, which get 7 and 11.
      expect(code!.dots).toBe(Math.min(16, Math.floor(edge / size)))
    }
  }
})
