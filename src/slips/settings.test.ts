/*
 * Checks the slip helpers with small plain objects: how print settings fall back to defaults, what
 * slips say about an order, how far a bill is paid, and how amounts, addresses and notes are
 * shaped. The functions get their whole input as arguments, so the cases share no state and can
 * run in any order.
 */
import { describe, expect, test } from 'vitest'
import { getIsPaid, getRoundOffValue } from './amounts'
import { DefaultConfigurablePrintSettings } from './layout/fieldTables'
import { appendCounterFooter, separateAddress } from './layout/freeLines'
import { getPrintLanguage, getSettingVal } from './printSettings'
import { addDateTime } from './texts/orderDateTime'
import { getModifiedOrderNo, getOrderTypeString, getOrderTypeText } from './texts/orderTexts'

describe('print settings', () => {
  const withPrint = (print: object) => ({ settings: { print } })

  test('read as their defaults until the restaurant sets them', () => {
    // The empty `format_code` counts as unset just like null, because most settings are read with
    // `||`.
    for (const restaurant of [null, {}, { settings: null }, withPrint({ master_docket: null, format_code: '' })]) {
      expect(getSettingVal(restaurant, 'master_docket')).toBe(0)
      expect(getSettingVal(restaurant, 'format_code')).toBe(0)
      expect(getSettingVal(restaurant, 'response_format')).toBeNull()
      expect(getSettingVal(restaurant, 'configurable_settings')).toBe(DefaultConfigurablePrintSettings)
      expect(getPrintLanguage(restaurant)).toBe('en-US')
    }
    // Zero must survive here: `response_format` falls back only on null or a negative number,
    // since 0 selects the old layouts.
    expect(getSettingVal(withPrint({ response_format: 0 }), 'response_format')).toBe(0)
    expect(getSettingVal({ settings: { menu: { item_code: 16 } } }, 'item_code')).toBe(16)
  })

  test('print a platform number only for orders that came from a platform by themselves', () => {
    const restaurant = withPrint({ show_op_order_id: 15 })
    const bits = (order?: object) => getSettingVal(restaurant, 'show_op_order_id', order)
    expect(bits({ platform: 'grabfood', order_by: 'auto' })).toBe(15)
    // In turn: no order at all, the restaurant's own channel, and a platform order that staff
    // typed in.
    expect([bits(), bits({ platform: 'corvana', order_by: 'auto' }), bits({ platform: 'grab', order_by: 'MM' })])
      .toEqual([0, 0, 0])
  })
})

describe('what slips say about an order', () => {
  test("dates it by the first dish of its latest batch, in the restaurant's zone", () => {
    // 11:09 UTC reads as 07:09 PM below, so a restaurant without a `time_zone` is taken to be
    // eight hours ahead of UTC.
    const evening = Date.UTC(2024, 2, 5, 11, 9) / 1000
    // Two dishes share the highest `itr`, 2; the first of them in the list gives the time, not the
    // earlier one.
    const items = [{ itr: 1, created_at: 1 }, { itr: 2, created_at: evening }, { itr: 2, created_at: 2 }]
    const order = { created_at: 3, scheduled: 1, time_epoch: 4, items }
    expect(addDateTime(order, {})).toEqual({ datetime: '2024-03-05 07:09 PM', date: '2024-03-05', time: '07:09 PM' })
    // Without dishes the latest batch counts as 0, so the scheduled `time_epoch` of 4 seconds
    // applies.
    expect(addDateTime({ ...order, items: [] }, { time_zone: 'UTC' }).datetime).toBe('1970-01-01 12:00 AM')
  })

  test('names its kind, or the platform it came from', () => {
    const takeaway = { order_type: 2, table_id: 'takeaway', table_no: '7' }
    expect(getOrderTypeString(takeaway, {}).order_type).toBe('Takeaway')
    expect(getOrderTypeString({ ...takeaway, table_id: 'pickup' }, {}, 'id-ID').order_type).toBe('PICK UP (PU)')
    expect(getOrderTypeString({ ...takeaway, platform: 'grabfood' }, {}))
      .toMatchObject({ order_type: 'Grabfood', table_no: '' })
    expect(getOrderTypeText('2', 2, 'takeaway')).toBe('TAKEAWAY')
    const numbers = { order_no: 'X7', op_no: 'GF-123', order_id: 'o1' }
    expect(getModifiedOrderNo({ ...numbers, platform: 'grab' })).toBe('X7 ( GF-123 )')
    expect(getModifiedOrderNo({ ...numbers, platform: 'foodpanda' })).toBe('X7 ( o1 )')
  })
})

test('tells how far a bill is paid', () => {
  const states = [{ balance: '0' }, { balance: 10, paid: 0 }, { balance: 10, paid: 5 }, { balance: -2 }, {}, null]
  expect(states.map(getIsPaid)).toEqual([3, 1, 2, 4, 1, 0])
  // Without a balance, an amount paid doesn't make the bill part-paid.
  expect(getIsPaid({ balance: null, paid: 5 })).toBe(1)
})

// Halves go up, towards positive infinity: -0.75 is -1.5 units of 0.5 and becomes -1 unit, -0.5. A
// unit of 0 rounds to whole numbers. The last two sums carry binary noise: 0.1 + 0.2 is slightly
// above 0.3, and rounding up must not turn that into 0.4.
test.each([
  [1.25, 0.5, false, 1.5],
  [1.2, 0.5, false, 1],
  [1.2, 0.5, true, 1.5],
  [1e-9, 0.5, false, 0],
  [-0.75, 0.5, false, -0.5],
  [2.5, 0, false, 3],
  [-1.1 + -1.2, 0.05, false, -2.3],
  [0.1 + 0.2, 0.1, true, 0.3],
])('rounds %f to a multiple of %f (up: %s)', (value, unit, roundUp, result) => {
  expect(getRoundOffValue(value, unit, roundUp)).toBeCloseTo(result, 10)
})

test('breaks an address at its commas', () => {
  expect(separateAddress(['Kedai'], 'No 5, Jalan Ampang, Kuala Lumpur'))
    .toEqual(['Kedai', 'No 5, Jalan Ampang', 'Kuala Lumpur'])
  // A first piece this long stays on its own line, whereas the short "No 5" above is joined with
  // the piece after it.
  const longFirstLine = 'Lot 1.23 First Floor The Long Mall'
  expect(separateAddress([], `${longFirstLine}, KL`)).toEqual([longFirstLine, 'KL'])
  expect(separateAddress([], null)).toEqual([])
})

test("closes notes with the restaurant's lines, but makes none of them alone", () => {
  // The blank entry must be dropped, or it would print as an empty line.
  const restaurant = { settings: { print: { counter_footer: ['Thank you', '  ', 'Visit again'] } } }
  expect(appendCounterFooter(['Extra spicy'], restaurant)).toEqual(['Extra spicy', 'Thank you', 'Visit again'])
  expect(appendCounterFooter([], restaurant)).toEqual([])
})
