/*
 * Builds the sample day of two houses at chosen clock times and checks the orders and cash entries
 * it leaves in the records. `dayAt` starts from empty records each time, so the tests don't depend
 * on one another.
 */
import { describe, expect, test } from 'vitest'
import { applySettings } from '../../src/common/config'
import { awaitsAcceptance, isPastOrder, isRunningOrder } from '../../src/common/orderStatus'
import { cash_mgt_entry, order_detail } from '../../src/database/schema'
import { addDay, startOfDay } from './day'
import { tablesOf } from './floorPlan'
import { dapurPandan } from './houses/dapurPandan'
import { warungKemangi } from './houses/warungKemangi'
import { Records } from './records'
import { buildRestaurant } from './restaurant'

applySettings({ jwtEncryptionKey: 'k'.repeat(32), jwtEncryptionKeyIV: 'v'.repeat(16) })

describe.each([dapurPandan, warungKemangi])('$record.name', (house) => {
  // `past` is a function because an earlier shift is given relative to `now`; by default there was
  // none.
  function dayAt(time: string, past = (_now: number) => ({ end: 0, lastNumber: 0 })) {
    // Without a zone the text is read as local time; the result is in seconds.
    const now = new Date(`2026-03-06T${time}`).getTime() / 1000
    const records = new Records()
    const drawer = addDay(records, house, buildRestaurant(house, 0, now).setting, now, past(now))
    return { now, ...drawer, orders: records.of(order_detail), entries: records.of(cash_mgt_entry) }
  }

  test.each(['00:00:05', '00:40', '05:29', '05:31', '20:00'])('is in the middle of its evening at %s', (time) => {
    const { now, openedAt, orders, entries } = dayAt(time)
    const running = orders.filter(isRunningOrder)
    const late = running.filter(({ created_at }) => now - created_at! >= 30 * 60)
    const seated = running.filter(({ order_type }) => order_type === 0)

    // Comparing sets demands that each status occurs and that no other does.
    expect(new Set(orders.map(({ order_status }) => order_status))).toEqual(new Set([1, 2, 3, 4, 5, 6, 9, 11, 12]))
    expect(new Set(running.map(({ order_type }) => order_type))).toEqual(new Set([0, 1, 2]))
    expect(running.some(awaitsAcceptance)).toBe(true)
    expect(late).toHaveLength(5)
    // With 13 tables half is 6.5, so 6 or 7 seated orders pass; with 12 tables, 5 to 7.
    expect(Math.abs(seated.length - tablesOf(house).length / 2)).toBeLessThanOrEqual(1)
    const past = orders.filter(isPastOrder)
    const endings = past.map(({ finished_at }) => finished_at!)
    expect(endings).toEqual(endings.toSorted((one, other) => one - other))
    // Also fails if no order is past, as there is no last ending then.
    expect(endings.at(-1)).toBeLessThanOrEqual(now)
    // Only today's orders can be reverted.
    expect(past.filter(({ created_at }) => created_at! < startOfDay(now))).toEqual([])
    // Comparing with an empty list shows the offending entries when it fails.
    expect(entries.filter(({ created_at }) => created_at! < openedAt || created_at! > now)).toEqual([])
  })

  test('goes on after an earlier shift of the same day, without reaching into it', () => {
    // The earlier shift ended at 17:00 with number 45, so this one opens later and begins with 46.
    const { now, openedAt, orders } = dayAt('20:00', (now) => ({ end: now - 3 * 3600, lastNumber: 45 }))
    expect(openedAt).toBeGreaterThan(now - 3 * 3600)
    expect(orders[0].order_seq).toBe('1-46')
  })
})
