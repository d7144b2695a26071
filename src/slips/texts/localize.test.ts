/*
 * Checks the fixed receipt texts and the translation of names found in records, mostly in
 * Indonesian, including names that must come back unchanged.
 */
import { describe, expect, test } from 'vitest'
import { localiseDbNames, localiseDrawerNames, localiseFeeNames, localize } from './localize'
import { enKeys, idKeys } from './receiptTexts'

describe('receipt texts', () => {
  test('have every key in both languages', () => {
    // Comparing the key arrays also fixes their order, so a new key goes to the same place in both
    // lists.
    expect(Object.keys(idKeys)).toEqual(Object.keys(enKeys))
  })

  test.each([
    ['order_seq', 'id-ID', 'Pesanan No'],
    ['order_seq', 'id', 'Order No'],
    ['order_seq', undefined, 'Order No'],
    ['order_id', 'id-ID', 'order_id'],
    ['TABLE', 'en-US', 'TABLE'],
    ['constructor', 'en-US', 'constructor'],
    ['cash-in', 'id-ID', 'TUNAI-MASUK'],
  ])('localize %s in %s as %s', (key, language, text) => {
    expect(localize(key, language)).toBe(text)
  })

  // Drawer names must match in exact case. "Sub-Total" matches the part "total" only when case is
  // ignored, so nothing is replaced. With two known parts, the earlier one in `feedNameParts`
  // wins.
  test.each([
    [localiseDbNames, 'Table No', 'MEJA NO'],
    [localiseDbNames, 'Remarks', 'Remarks'],
    [localiseDrawerNames, 'cash-in', 'Tunai-Masuk'],
    [localiseDrawerNames, 'CASH-IN', 'CASH-IN'],
    [localiseFeeNames, 'Coupon Discount', 'Coupon Diskon'],
    [localiseFeeNames, 'DISCOUNT', 'DISCOUNT'],
    [localiseFeeNames, 'Sub-Total', 'Sub-Total'],
    [localiseFeeNames, 'Cash Returned', 'Tunai Dikembalikan'],
    [localiseFeeNames, 'Discount and Delivery Fee', 'Diskon and Delivery Fee'],
  ])('translate names found in records: %o of %s', (translate, name, text) => {
    expect(translate(name, 'id-ID')).toBe(text)
  })
})
