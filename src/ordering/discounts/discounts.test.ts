/*
 * Checks the rules behind the discount popups without drawing them: how a form is filled, switched
 * between tabs and turned into a stored discount, and which presets are on offer when. The forms
 * are immutable, so the shared ones below serve many tests, and each step builds on the form that
 * the one before returned.
 */
import { describe, expect, test } from 'vitest'
import { discount, order_detail, type InputOf, type ItemDiscount } from '../../database/schema'
import { newRecord } from '../../database/schema/records'
import * as rules from './form'
import { matching, presetsOnOffer, refusalOf } from './presets'

const malaysia = { country: 'MY' }
const flat = rules.openDiscount(null, 'flat')
const percentage = rules.showTab(flat, 'percentage')

/**
 * On offer at any hour of 2025 up to the last midnight in UTC, unless the given fields override
 * that; each case changes just what it is about.
 */
const preset = (fields: InputOf<typeof discount>) =>
  newRecord(discount, {
    coupon_id: '7',
    code: 'TEA (2+1)',
    discount_type: 'percentage',
    value: 25,
    applied_for: 3,
    status: 1,
    visible: 1,
    start_date: '2025-01-01T00:00:00Z',
    end_date: '2025-12-31T00:00:00Z',
    ...fields,
  })

describe('the form', () => {
  test.each([
    [flat, 'MY', '1,250.5', 1250.5],
    [flat, 'ID', '15.000', 15_000],
    [flat, 'MY', '12,50', null],
    [flat, 'ID', '12.5', null],
    [flat, 'MY', '12.', null],
    [flat, 'MY', '', null],
    [percentage, 'ID', '12.5', 12.5],
    [percentage, 'MY', '100', 100],
    [percentage, 'MY', '150', null],
    [percentage, 'MY', '0,010', null],
  ])('typed value %#', (form, country, typed, applied) => {
    // The country decides what a dot means in an amount: for ID "15.000" is fifteen thousand and
    // "12.5" is refused, yet as a percentage "12.5" is accepted there too.
    const after = rules.typeValue(form, typed, { country })
    // Null in the table stands for a form that can't be applied, whatever value it holds.
    expect(rules.canApply(after) ? after.value : null).toBe(applied)
  })

  test('a quick value is filled in as staff would type it, and is no more than the dish costs', () => {
    expect(rules.chooseValue(flat, 15_000, { country: 'ID' })).toMatchObject({
      value: 15_000,
      typed: '15.000',
      error: null,
    })
    const bounds = { ...malaysia, dish: { original_price: 10 } }
    // An amount equal to the price still passes; only more than the price is refused.
    expect([10, 15].map((value) => rules.canApply(rules.chooseValue(flat, value, bounds)))).toEqual([true, false])
    // The price limits amounts only: 15 percent is fine on a dish that costs 10.
    expect(rules.canApply(rules.chooseValue(percentage, 15, bounds))).toBe(true)
  })

  test('another tab drops the value, and a reason counts on its own tab only', () => {
    const filled = rules.giveReason(rules.chooseValue(flat, 10, malaysia), 'Celebrations', false)
    const terms = { name: 'By Restaurant', type: 'fixed', value: 10, reason: 'Celebrations' }
    expect(rules.asBillDiscount(filled)).toEqual({ ...terms, id: 'mm_discount' })
    expect(rules.asTopup(filled)).toEqual({ ...terms, id: 'mm_topup' })

    const other = rules.showTab(filled, 'percentage')
    // The reason was given on the flat tab, so it is left out of a percentage discount.
    expect(rules.asBillDiscount(rules.chooseValue(other, 5, malaysia))).toMatchObject({
      type: 'per',
      value: 5,
      reason: '',
    })
    // Going back doesn't restore the 10, so there is nothing to apply, but the reason counts again
    // on its own tab.
    const back = rules.showTab(other, 'flat')
    expect([rules.canApply(back), rules.reasonOf(back)]).toEqual([false, 'Celebrations'])
    // The form has room for one reason: "Late", given on the percentage tab, has replaced
    // "Celebrations", so the flat tab has none left.
    expect(rules.reasonOf(rules.showTab(rules.giveReason(other, 'Late', true), 'flat'))).toBe('')
  })

  test('a preset stays chosen until the search or the tab changes', () => {
    const chosen = { ...rules.openDiscount(null, 'presets'), preset: preset({}) }
    expect(rules.asBillDiscount(chosen)).toMatchObject({ id: '7', name: 'TEA (2+1)', type: 'per', isPreset: true })
    expect(rules.canApply(rules.searchPresets(chosen, 'x'))).toBe(false)
    expect(rules.asBillDiscount(rules.showTab(chosen, 'flat')).id).toBe('mm_discount')
  })

  test.each([
    ['mm_discount', 'fixed', 'flat', 10],
    ['mm_discount', 'fixed', 'presets', 0],
    ['mm_discount', 'per', 'flat', 0],
    ['7', 'fixed', 'flat', 0],
  ] as const)("a bill's %s of the type %s, opened on %s", (coupon_id, dtype, tab, value) => {
    // The value survives only if the discount was entered by staff and its type belongs to the tab
    // that is opened. A percentage of 10 opened on flat becomes 0 rather than an amount of 10, and
    // a preset's value is never taken over.
    expect(rules.openDiscount(newRecord(order_detail, { coupon_id, dtype, dvalue: 10 }), tab)).toMatchObject({
      tab,
      value,
    })
  })

  test("a dish's discount opens on its own tab, and is removed from there", () => {
    const given: ItemDiscount = { type: 'percent', value: 10, qty: 2, reason: 'item-level', amount: 2, given_by: null }
    const form = rules.openDishDiscount(given)
    // The stored "item-level" only means that no reason was given, so it comes back as an empty
    // one.
    expect(rules.asDishDiscount(form, 2)).toEqual({ type: 'percent', value: 10, qty: 2, reason: '' })
    expect([form, rules.showTab(form, 'flat')].map((each) => rules.showRemove(each, given))).toEqual([true, false])
    expect(rules.showRemove(percentage, null)).toBe(false)
  })

  test('an amount off a fish is for all its grams', () => {
    const bounds = { ...malaysia, dish: { original_price: 60 } }
    const given = rules.asDishDiscount(rules.chooseValue(flat, 10, bounds), 600, 600)
    // Each gram carries 10 / 600, about 0.0167, and 600 of them make 10 again, apart from what
    // floating point loses.
    expect(given.value * given.qty).toBeCloseTo(10)
    // Opening it again multiplies by the same 600 units and rounds, so staff see the 10 that they
    // entered.
    expect(rules.openDishDiscount({ ...given, amount: 10, given_by: null }, 600).value).toBe(10)
  })
})

describe('presets', () => {
  // Slots count minutes from midnight: 600 to 720 runs from 10:00 up to but not including 12:00,
  // so 11:59 (719) is in and 12:00 (720) is out. The slot from 0 checks that half past midnight
  // counts as 30 and not as 750.
  const mornings = {
    timing: {
      mon: {
        slots: [
          { start: 0, end: 60 },
          { start: 600, end: 720 },
        ],
      },
    },
  }
  // Equal dates stand for the whole UTC day, so midnight passes although it is before the noon
  // given here.
  const oneDay = { start_date: '2025-03-03T12:00:00Z', end_date: '2025-03-03T12:00:00Z' }

  test.each([
    [mornings, '2025-03-03T10:00+08:00', true],
    [mornings, '2025-03-03T11:59+08:00', true],
    [mornings, '2025-03-03T12:00+08:00', false],
    [mornings, '2025-03-03T00:30+08:00', true],
    [mornings, '2025-03-04T10:00+08:00', false],
    [oneDay, '2025-03-03T00:00Z', true],
    [oneDay, '2025-03-04T00:00Z', false],
    [{}, '2026-01-01T00:00Z', false],
    [{ start_date: '' }, '2025-03-03T00:00Z', false],
    [{ applied_for: 2 }, '2025-03-03T00:00Z', false],
    [{ visible: 0 }, '2025-03-03T00:00Z', false],
  ])('on offer %#', (fields, time, isOffered) => {
    // The offset +08:00 is that of Kuala Lumpur, so the hours in the table are the ones on the
    // restaurant's clock. 3 March 2025 is a Monday.
    expect(presetsOnOffer([preset(fields)], 'Asia/Kuala_Lumpur', Date.parse(time)).length > 0).toBe(isOffered)
  })

  test('the search is literal and ignores case', () => {
    // As a regular expression, the first search would be invalid and the second would match
    // everything.
    expect(['a (2+', '.*'].map((search) => matching([preset({})], search).length)).toEqual([1, 0])
  })

  test('a limited preset needs an order and the server', () => {
    const limited = preset({ coupon_limit: { enabled: 1 } })
    // A cart is refused even when online. An order is refused only while offline.
    expect([refusalOf(limited, true, true), refusalOf(limited, false, false), refusalOf(limited, false, true)]).toEqual(
      ['promotionUsageLimitErrorMsg', 'cantApplyCouponInDeviceOfflineErrorMsg', null],
    )
  })
})
