/*
 * Runs `formatCounterObj` over small dockets and compares the lines that come out, then checks the
 * texts of `getUnit` and `getAllergicItemsList`. The shared docket holds a struck set of two with
 * add-ons, a tea and a fish by weight, so that splitting, add-ons and measures all come into play.
 * Print types 3 and 5 read the void settings here, 4 the ordinary ones.
 */
import { expect, test } from 'vitest'
import { getAllergicItemsList, getUnit } from '../texts/itemTexts'
import { formatCounterObj } from './docketFormats'

const line = (name: string, qty: number, addon = '', strike?: 1) => {
  return { name, qty, addon, variant: '', note: '', strike }
}
const set = { ...line('Set', 2, '1x Egg, 1x Sambal', 1), combo_name: '(1) Rice' }
const items = [set, line('Tea', 1), { ...line('Fish', 600), measure: 'gm' }]
const docket = { type: 'counter', ptr_id: 'K1', items }
const label = { type: 'sticker_printer', ptr_id: 'S', items: [line('Tea', 1)] }

test.each([
  ['001', ['2 Set', '1 Tea', '600 Fish', '2 1x Egg', '2 1x Sambal']],
  ['002', ['1 Set', '1 1x Egg', '1 1x Sambal', '1 Set', '1 1x Egg', '1 1x Sambal', '1 Tea', '600 Fish']],
  ['003', ['1 Set+1x Egg, 1x Sambal', '1 Set+1x Egg, 1x Sambal', '1 Tea', '600 Fish']],
  ['004', ['2 Set+1x Egg, 1x Sambal', '1 Tea', '600 Fish']],
])('lays dockets out by format %s', (code, lines) => {
  const restaurant = { settings: { print: { format_code: code, void_format_code: code } } }
  const [formatted, untouched] = formatCounterObj([docket, label], 4, restaurant)
  expect(formatted.items.map(({ qty, name, addon }) => `${qty} ${name}${addon && `+${addon}`}`)).toEqual(lines)
  // Add-on lines take over the strike of their dish, so all but the tea and the fish are struck:
  // in format 001 that makes 5 - 2 = 3, the set, its egg and its sambal.
  expect(formatted.items.filter(({ strike }) => strike)).toHaveLength(lines.length - 2)
  expect(formatted.items[0]).toMatchObject({ combo_name: '(1) Rice' })
  expect(untouched).toEqual(label)
  // `code` is set only where a format was applied, and '004' names none. Print type 3 is laid out
  // by the void format but carries no code.
  expect(formatted).toMatchObject(code === '004' ? {} : { code })
  expect(formatCounterObj([docket], 3, restaurant)[0]).not.toHaveProperty('code')
})

test('a barcode that was stored as a quantity stays one line', () => {
  const restaurant = { settings: { print: { format_code: '002' } } }
  // 95560017 is above 999, the most that `portionsOf` splits, so the dish keeps its quantity and
  // its add-on line takes over the same number.
  const [{ items }] = formatCounterObj([{ ...docket, items: [line('Tea', 95560017, 'Ice')] }], 4, restaurant)
  expect(items.map(({ qty, name }) => `${qty} ${name}`)).toEqual(['95560017 Tea', '95560017 Ice'])
})

test('prints a docket for each line where the restaurant wants that', () => {
  const restaurant = { settings: { print: { void_separate_docket: 1 } } }
  // The second docket has no lines, so splitting by line leaves nothing of it.
  const separate = formatCounterObj([docket, { ...docket, items: [] }], 5, restaurant)
  expect(separate.map(({ items }) => items.map(({ name }) => name))).toEqual([['Set'], ['Tea'], ['Fish']])
  expect(formatCounterObj([docket], 4, restaurant)).toEqual([docket])
})

test('writes units and allergies', () => {
  // A base quantity of 1 shows the unit alone, and the unit "number" shows only the quantity.
  const units = [{ base_qty: 500, unit: 'g' }, { base_qty: 1, unit: 'kg' }, { base_qty: '2', unit: 'number' }, {}]
  expect(units.map(getUnit)).toEqual(['(x 500g)', 'kg', '(x 2)', ''])

  const subcat = [{ subcat_name: 'Peanut' }, { subcat_name: 'Cashew' }]
  const categories = [
    { cat_name: 'Nuts', subcat },
    { cat_name: 'Dairy', subcat: [] },
  ]
  expect(getAllergicItemsList({ is_allergy: 1, categories })).toEqual(['Nuts-(Peanut, Cashew)', 'Dairy'])
  expect(getAllergicItemsList({ is_allergy: 0, categories })).toEqual([])
})
