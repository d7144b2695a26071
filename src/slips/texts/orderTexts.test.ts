/*
 * Checks which moment dates a slip and how an order's kind and number are worded. The date cases
 * build on one rule: the batch decides, and the wanted time of a scheduled order counts for its
 * first batch alone.
 */
import { describe, expect, test } from 'vitest'
import { addDateTime } from './orderDateTime'
import { getModifiedOrderNo, getOrderTypeString, getOrderTypeText } from './orderTexts'

describe('what slips say about an order', () => {
  test("dates it by the first dish of its latest batch, in the restaurant's zone", () => {
    const evening = Date.UTC(2024, 2, 5, 11, 9) / 1000
    const items = [
      { itr: 1, created_at: 1 },
      { itr: 2, created_at: evening },
      { itr: 2, created_at: 2 },
    ]
    // The order is scheduled, yet its `time_epoch` of 4 must not show, because the latest batch is
    // already the second.
    const order = { created_at: 3, scheduled: 1, time_epoch: 4, items }
    expect(addDateTime(order, {})).toEqual({ datetime: '2024-03-05 07:09 PM', date: '2024-03-05', time: '07:09 PM' })
    expect(addDateTime({ ...order, items: [] }, { time_zone: 'UTC' }).datetime).toBe('1970-01-01 12:00 AM')
  })

  test('dates what guests order for later by the time for which they want it', () => {
    // Each is 11:00 UTC, 7 PM in the default zone, so the calendar day is the same in both.
    const [thursday, friday, saturday] = [5, 6, 7].map((day) => Date.UTC(2024, 2, day, 11) / 1000)
    const first = { itr: 1, created_at: thursday }
    const order = { created_at: thursday, scheduled: 1, time_epoch: saturday, items: [first] }
    expect(addDateTime(order, {}).date).toBe('2024-03-07')
    const addedTo = { ...order, items: [first, { itr: 2, created_at: friday }] }
    // Batch 1 keeps the wanted Saturday, while batch 2, added on Friday, has the time at which it
    // was ordered.
    expect([1, 2].map((batch) => addDateTime(addedTo, {}, batch).date)).toEqual(['2024-03-07', '2024-03-06'])
  })

  test('dates a docket that is printed again, or calls a dish off, by the batch that it is about', () => {
    const [lunch, tea, dinner] = [4, 8, 11].map((hour) => Date.UTC(2024, 2, 5, hour) / 1000)
    const items = [
      { itr: 1, created_at: lunch },
      { itr: 3, created_at: dinner },
    ]
    // Batch 2 is found only among the voided dishes, so both lists have to be searched for its
    // time.
    const order = { created_at: lunch, items, void_items: [{ itr: 2, created_at: tea }] }
    // Without a batch the highest `itr` in `items` counts, here 3, which is why the last two times
    // agree.
    const times = [1, 2, 3, undefined].map((batch) => addDateTime(order, {}, batch).time)
    expect(times).toEqual(['12:00 PM', '04:00 PM', '07:00 PM', '07:00 PM'])
  })

  test('names its kind, or the platform it came from', () => {
    const takeaway = { order_type: 2, table_id: 'takeaway', table_no: '7' }
    expect(getOrderTypeString(takeaway, {}).order_type).toBe('Takeaway')
    expect(getOrderTypeString({ ...takeaway, table_id: 'pickup' }, {}, 'id-ID').order_type).toBe('PICK UP (PU)')
    expect(getOrderTypeString({ ...takeaway, platform: 'grabfood' }, {})).toMatchObject({
      order_type: 'Grabfood',
      table_no: '',
    })
    // The type comes as the string "2" and is turned into a number first; the second argument asks
    // for upper case.
    expect(getOrderTypeText('2', 2, 'takeaway')).toBe('TAKEAWAY')
    const numbers = { order_no: 'X7', op_no: 'GF-123', order_id: 'o1' }
    expect(getModifiedOrderNo({ ...numbers, platform: 'grab' })).toBe('X7 ( GF-123 )')
    expect(getModifiedOrderNo({ ...numbers, platform: 'foodpanda' })).toBe('X7 ( o1 )')
  })
})
