/*
 * Follows dishes from the order to paper: getItemsList picks the counters, docketPieces splits off
 * what other counters prepare, and docketsOf gathers the pieces into dockets, while
 * separateStickerPrinterObjects turns a piece into labels. In the fixtures an item's id spells out
 * its counters, so "12 1" stands for a dish that the menu gives to 12 and then 1. Counters 1, 2
 * and 12 print dockets and S prints labels.
 */
import { describe, expect, test } from 'vitest'
import { docketsOf } from './docket'
import { docketPieces, type Kitchen } from './docketPieces'
import { separateStickerPrinterObjects } from './labels'
import type { KitchenCounterRecord, PrinterMappings } from './printerMappings'
import { countersToTell, getItemsList, type SlipItem } from './routing'

const counter = (id: string, more: KitchenCounterRecord = {}): KitchenCounterRecord => {
  return { kitchen_counter_id: id, counter_name: `Counter ${id}`, printer_name: `printer ${id}`, ...more }
}
const kitchenCounterMap = new Map([
  ['1', counter('1')],
  ['2', counter('2')],
  ['12', counter('12')],
  ['S', counter('S', { is_sticker_printer: 1 })],
])
const restaurant = { printer: 'front desk' }

/** Dishes are mapped by their ids, which list their counters; counters 8 and 9 are gone. */
const mappingsFor = (items: SlipItem[]): PrinterMappings => {
  // A counter that is gone stays in the map with undefined as its record, as
  // createPrinterMappingsHelper leaves it. The map's size then still tells such a dish from one
  // that the menu gives no counters.
  const countersOf = (ids: string) => new Map(ids.split(' ').map((id) => [id, kitchenCounterMap.get(id)]))
  const itemPrinterMap = new Map(items.flatMap(({ item_id }) => (item_id ? [[item_id, countersOf(item_id)]] : [])))
  const subcategoryPrinterMap = new Map([['soups', [counter('2'), kitchenCounterMap.get('S')!]]])
  return { kitchenCounterMap, itemPrinterMap, subcategoryPrinterMap }
}
/**
 * These mappings know no dishes, so a combo part finds no menu entry to fall back on unless a test
 * passes mappings of its own.
 */
const kitchen: Kitchen = { restaurant, mappings: mappingsFor([]) }
const route = (...items: SlipItem[]) => getItemsList(items, restaurant, mappingsFor(items))

describe('a dish goes', () => {
  const countersOf = (item: SlipItem) => route(item).map((copy) => copy.counter.kitchen_counter_id)

  test('to its own counters in the order of the menu, else to those of its sub-category', () => {
    expect(countersOf({ item_id: '12 1', subcategory_id: 'soups' })).toEqual(['12', '1'])
    expect(countersOf({ subcategory_id: 'soups' })).toEqual(['2', 'S'])
  })

  test('to the printer of the restaurant when no counter takes it, and no order line gets lost', () => {
    // Counters 8 and 9 collapse into one "Invalid Counters" head for each order line, and the
    // sub-category is not asked although it has counters. The empty item has neither and lands in
    // the unmapped bucket.
    const gone = { item_id: '8 9', subcategory_id: 'soups' }
    const atFrontDesk = { printerName: 'front desk', ptr_id: 'master' }
    const invalid = { ...atFrontDesk, kitchen_counter_id: 'default_override', counterName: 'Invalid Counters' }
    const unmapped = { ...atFrontDesk, kitchen_counter_id: 'default', counterName: 'Unmapped Items' }
    expect(route(gone, gone, {}).map((copy) => copy.counter)).toEqual([invalid, invalid, unmapped])
  })

  test('by its news to every counter that has its docket, though the menu has moved it since', () => {
    // The menu now says 12, while the docket went to 1, 12 and 9. Counter 12 comes first and only
    // once, 1 is added from the docket, and 9 is dropped because it has no record.
    const moved = { item_id: '12', kitchen_counter_id: '1,12,9' }
    const told = getItemsList([moved], restaurant, mappingsFor([moved]), countersToTell)
    expect(told.map((copy) => copy.counter.kitchen_counter_id)).toEqual(['12', '1'])
  })

  test('with its code where the kitchen wants codes', () => {
    const item = { item_name: 'Laksa', item_code: 'C12' }
    // The code becomes part of item_name during routing, so later steps find the finished name on
    // the routed copy.
    const nameWith = (item_code: number) =>
      getItemsList([item], { settings: { menu: { item_code } } }, mappingsFor([]))[0].item.item_name
    expect([nameWith(16), nameWith(8)]).toEqual(['(C12) Laksa', 'Laksa'])
  })
})

describe('what other counters prepare', () => {
  /** What each counter reads when two laksa go to the counters `own`. */
  const paperFor = (own: string, item: SlipItem, more: Partial<Kitchen> = {}) => {
    // The quantity of 2 matters below: whatever leaves the dish for another counter is multiplied
    // by it. The fields of item come last and can override these defaults.
    const copies = route({ item_id: own, item_name: 'Laksa', item_quantity: 2, itr: 1, ...item })
    const pieces = copies.flatMap((copy) => docketPieces(copy, { ...kitchen, ...more }))
    const dockets = docketsOf(pieces).map(({ head, lines }) => {
      // Empty fields are left out, so an expected text shows just what the line carries, in this
      // order.
      const texts = lines.map(({ qty, name, combo_name, addon, variant, note }) =>
        [qty, name, combo_name, addon, variant, note].filter(Boolean).join(' | '),
      )
      return [head.kitchen_counter_id, texts]
    })
    return Object.fromEntries(dockets)
  }

  test('leaves the options of a dish once, and never for a counter that has the dish', () => {
    const item = {
      variation_name: 'Large,Extra Large,Egg,Hot',
      variant_printer: [
        { name: ' large', kc_id_list: ['2 '] },
        { name: 'Egg', kc_id_list: ['12', '2', '9'] },
        { name: 'Hot', kc_id_list: ['8', '9'] },
      ],
    }
    // Names match whole, ignoring case and outer spaces, so "large" takes Large away but not Extra
    // Large. Counter 12 has the dish and keeps Egg, which counter 1 leaves to others. Hot stays on
    // both dockets because its counters are gone. Counter 2 gets one line, although the dish
    // stands at two counters.
    expect(paperFor('1 12', item)).toEqual({
      1: ['2 | Laksa | Extra Large,Hot'],
      12: ['2 | Laksa | Extra Large,Egg,Hot'],
      2: ['2 | large, Egg | Laksa'],
    })
    // Counter S prints labels, yet the head of an option sent there has no label data, so the
    // option prints as a docket.
    const toLabels = { ...item, variant_printer: [{ name: 'Egg', kc_id_list: ['S'] }] }
    const [copy] = route({ item_id: '1', ...toLabels })
    const [, { head }] = docketPieces(copy, kitchen)
    expect([head.kitchen_counter_id, head.label]).toEqual(['S', undefined])
  })

  test('takes the parts of a combo along; its own counters list theirs under the dish', () => {
    const combo_items = [
      { item_name: 'Rice', quantity: '1', kitchen_counter_id: '1' },
      { item_name: 'Satay', quantity: '3', kitchen_counter_id: ' 2, 1' },
      { item_name: 'Tea', quantity: '1', kitchen_counter_id: 'S' },
      { item_name: 'Sweet', quantity: '1', kitchen_counter_id: null },
      { item_name: 'Soup', quantity: '1', kitchen_counter_id: '8,9' },
    ]
    const combo = { is_combo_item: 1, combo_items, special_note: 'no nuts' }
    const atFrontDesk = { default: ['2 | Sweet | no nuts'], default_override: ['2 | Soup | no nuts'] }
    // Under the dish a part shows its count per combo, so counter 1 reads (3) Satay. On its own at
    // counter 2 it shows the total, 3 x 2 = 6. Counter 12 has the dish but none of the parts.
    // Sweet names no counter and Soup only lost ones, hence the two buckets at the front desk.
    expect(paperFor('1 12', combo)).toEqual({
      1: ['2 | Laksa | (1) Rice, (3) Satay | no nuts'],
      12: ['2 | Laksa | no nuts'],
      2: ['6 | Satay | no nuts'],
      S: ['2 | Tea | no nuts'],
      ...atFrontDesk,
    })
    // The first counter prints labels, but the other parts still have to be cooked.
    expect(paperFor('S 12', combo)).toEqual({
      S: ['2 | Laksa | no nuts', '2 | Tea | no nuts'],
      12: ['2 | Laksa | no nuts'],
      1: ['2 | Rice | no nuts', '6 | Satay | no nuts'],
      2: ['6 | Satay | no nuts'],
      ...atFrontDesk,
    })
    // The dish itself is in the bucket for lost counters here, and so is the soup, which therefore
    // stands under the dish instead of on a line of its own.
    expect(paperFor('9', { ...combo, combo_items: [combo_items[4]] })).toEqual({
      default_override: ['2 | Laksa | (1) Soup | no nuts'],
    })
  })

  test.each(['', '8,9'])(
    'goes where the dish alone would go if a part of a combo names no counter that is left: "%s"',
    (ids) => {
      const combo_items = [{ item_name: 'Satay', mapped_item_id: '2 12', kitchen_counter_id: ids }]
      // The part's own menu entry has to be supplied, since route knows just the dish that was
      // ordered. It leads to 2 and 12: counter 12 has the dish and lists the satay under it,
      // counter 2 gets a separate line.
      const mappings = mappingsFor([{ item_id: '2 12' }])
      expect(paperFor('1 12', { is_combo_item: 1, combo_items }, { mappings })).toEqual({
        1: ['2 | Laksa'],
        12: ['2 | Laksa | (1) Satay'],
        2: ['2 | Satay'],
      })
    },
  )

  test('takes along the add-ons with a printer of their own, from label counters too', () => {
    const addons = [
      { name: 'Egg', qty: 2 },
      { name: 'Rice', qty: 3, printer: 'far' },
      { name: 'Roti', printer: 'printer 12' },
    ]
    // Rice goes to its own printer as 3 x 2 = 6 and leaves the dish. Roti names the printer of
    // counter 12, which has the dish, so it stays on that docket and is missing from counter 1.
    expect(paperFor('1 12', { addons })).toEqual({
      1: ['2 | Laksa | 2x Egg'],
      12: ['2 | Laksa | 2x Egg, Roti'],
      far: ['6 | Rice'],
    })
    // No counter of the dish uses printer 12 now, so Roti needs a docket there. Without a qty it
    // counts once per dish, which makes 2.
    expect(paperFor('S', { addons })).toEqual({
      S: ['2 | Laksa | 2x Egg'],
      far: ['6 | Rice'],
      'printer 12': ['2 | Roti'],
    })
    // Add-ons known only as text name no printer and stay with the dish.
    expect(paperFor('1', { addons_name: 'Egg x1,Rice x2' })).toEqual({ 1: ['2 | Laksa | Egg x1, Rice x2'] })
  })

  test('is struck out everywhere when the dish is voided', () => {
    const [copy] = route({ item_id: 'S', addons: [{ name: 'Rice', printer: 'far' }] })
    const pieces = docketPieces(copy, { ...kitchen, isVoid: true })
    expect(pieces.map(({ line }) => line.strike)).toEqual([1, 1])
  })
})

test('makes one label for each portion', () => {
  const [{ counter: head }] = route({ item_id: 'S' })
  const line = { name: 'Tea', qty: 2, addon: '', variant: 'Iced', note: '' }
  const order = { order_seq: '12', name: 'Aida', created_at: 1709636940 }
  // The size of 48 by 40 is the default that routing fills in, as counter S has none. The order
  // was made at 11:09 AM UTC and the label shows a time eight hours ahead.
  const [first, ...others] = separateStickerPrinterObjects({ itr: 1, head, line }, order, {})
  expect(others.map((label) => label.body.no_of_items)).toEqual(['2/2'])
  expect(first).toMatchObject({
    type: 'sticker_printer',
    counterName: 'Counter S',
    printerName: 'printer S',
    ptr_id: 'S',
    sticker_width: '48',
    sticker_height: '40',
    auto_cut_enabled: 0,
    is_single_roll: 0,
    body: { order_seq: '12', customer_name: 'Aida', date_time: '2024-03-05 07:09 PM', no_of_items: '1/2' },
    items: [{ ...line, qty: '1' }],
  })

  // A measured quantity is an amount and not a count of portions: 250 ml makes one label, not 250.
  const juice = { ...line, qty: 250, measure: 'ml' }
  const labels = separateStickerPrinterObjects({ itr: 1, head, line: juice }, order, {})
  expect(labels.map((label) => label.body.no_of_items)).toEqual(['250 ml'])
})
