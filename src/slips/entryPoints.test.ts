/*
 * Checks entry points of the slips by their results: which counters get a dish, what the QR code
 * of a table carries, and what a drawer opened by hand records. Counters, restaurant and clock
 * come from the fixtures, and tests change copies of them, so none depends on another having run.
 * QR slips are compared as the lines of text that `textOf` makes of them.
 */
import { describe, expect, test } from 'vitest'
import {
  cashDrawerKick,
  createPrinterMappingsHelper,
  generateDynamicQrPrintData,
  generateOrderPrintPopUpResponse,
} from '.'
import { counters, minutes, restaurant, restaurantWith, textOf } from './fixtures'

describe('who cooks what', () => {
  const [hot, cold, bar] = counters
  // The untidy lists are deliberate input: blanks around ids and empty places between commas must
  // vanish, and a list of blanks must count as none, which sends "tea" to its sub-category.
  const menuItems = [
    { id: 'nasi', kitchen_counter_id: ' hot ,, gone,cold' },
    { id: 'tea', kitchen_counter_id: ' ', subcategory_id: 'drinks' },
    { id: 'other', subcategory_id: 'others' },
  ]
  // Differs from the fixture's bar in name, printer and status, so that the test can tell which of
  // the two records a value came from.
  const drinks = { kitchen_counter_id: 'bar', counter_name: 'Drinks', printer_name: 'own', status: 6 }
  const subcategories = [{ id: 'drinks', kitchen_counters: [drinks, { ...hot, status: 9 }] }]

  test('is indexed by dish and sub-category', () => {
    const mappings = createPrinterMappingsHelper(counters, menuItems, subcategories)
    expect([...mappings.itemPrinterMap.keys()]).toEqual(['nasi', 'tea'])
    expect([...mappings.itemPrinterMap.get('tea')!.keys()]).toEqual(['bar'])
    // A counter that doesn't exist keeps its place with undefined, so "gone" can still be told
    // from a dish without any counter.
    expect([...mappings.itemPrinterMap.get('nasi')!]).toEqual([
      ['hot', hot],
      ['gone', undefined],
      ['cold', cold],
    ])
    // Name and printer are the sub-category's own, the sticker flag comes from the full list of
    // counters. The hot counter, at status 9 here, is left out, while status 6 stays.
    expect(mappings.subcategoryPrinterMap.get('drinks')).toMatchObject([
      { counter_name: 'Drinks', printer_name: 'own', is_sticker_printer: 1 },
    ])
  })

  test('is told for each batch of an order', () => {
    const items = [
      { itr: 2, item_id: 'tea', subcategory_id: 'drinks' },
      { itr: 1, item_id: 'nasi', subcategory_id: 'drinks' },
      { itr: 1, item_id: 'nasi' },
      { itr: 2, item_id: 'other' },
    ]
    // A second counter with the id "hot" comes last; the expected names show that the first one
    // counts.
    const twin = { ...bar, kitchen_counter_id: 'hot', counter_name: 'Cold Kitchen' }
    expect(generateOrderPrintPopUpResponse(items, [...counters, twin], menuItems, subcategories)).toEqual([
      {
        itr: 1,
        data: [
          { counter_name: 'Hot Kitchen', counter_id: 'hot' },
          { counter_name: 'Cold Kitchen', counter_id: 'cold' },
        ],
      },
      {
        itr: 2,
        data: [
          { counter_name: 'Bar', counter_id: 'bar' },
          { counter_name: 'Unmapped Items', counter_id: 'default' },
        ],
      },
    ])
  })
})

describe('the code to order at a table', () => {
  const codeFor = (at = restaurant) =>
    generateDynamicQrPrintData(at, 't7', '7a', minutes(150), 'https://guests', 'id-ID', '', 400)

  test('expires', () => {
    expect(textOf(codeFor()!).split('\n')).toEqual([
      'to 10.0.0.1:9100',
      'heading Scan untuk Pesan <lbc>',
      `qrString https://guests/dynamic/set_restaurant_qr.php?restaurant_id=rest-0001&tid=t7&validity=rest${minutes(150)}0001 <sbc>`,
      'tableInfo 7A <lbc>',
      'validUpto Berlaku hingga Mar 05, 2024, 09:30:00 PM <sbc>',
    ])
  })

  // Here the heading is small and the expiry takes two lines, label first.
  test('fits narrow paper', () => {
    const text = textOf(codeFor({ ...restaurantWith({ p_width: 48 }), printer: '00:11:22:AA:BB:CC' })!)
    expect(text).toContain('heading Scan untuk Pesan <sbc>')
    expect(text).toContain('validUpto Berlaku hingga  <sbc>\nvalidUpto Mar 05, 2024, 09:30:00 PM <sbc>')
  })

  test('comes from the kiosk in a food court', () => {
    const stall = { ...restaurant, foodcourt: 'court-1', nameid: 'cafe' }
    // Without the kiosk setting a stall of a food court gets no code at all.
    expect(codeFor(stall)).toBeNull()
    const kiosk = { ...stall, settings: { global: { is_kiosk: 1 } } }
    expect(textOf(codeFor(kiosk)!)).toContain('https://guests/fc/cafe?tid=t7&validity=')
  })
})

test('a drawer opened by hand leaves an entry', () => {
  // Time and id maker are passed in, so that the entry is the same on every run.
  const kick = cashDrawerKick(restaurant, [{}], 'Siti', 'Change', null, minutes(0), () => '01234')
  expect(kick).toMatchObject({
    status: 1,
    message: 'Drawer opened successfully',
    data: { txn_id: '01234', type: 'drawer-kick', amount: null },
  })
  expect(cashDrawerKick(restaurant, [], 'Siti')).toEqual({ status: 0, message: '', txn_id: '', data: {} })
})
