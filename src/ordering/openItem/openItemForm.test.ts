import { expect, test } from 'vitest'
import { kitchen_counter, menu_items } from '../../database/schema'
import { newRecord } from '../../database/schema/records'
import { choiceOf, formFor, maskQuantity, saleOf } from './openItemForm'

test.each([
  ['MY', '1..5', '1.5'],
  ['MY', '.5', '0.5'],
  ['MY', '2a.', '2.'],
  ['ID', '2,555', '2,55'],
  ['ID', '1.5', '1.5'],
  ['MY', '1。5', '1。5'],
])('in %s the typed quantity "%s" shows as "%s"', (country, typed, shown) => {
  expect(maskQuantity(typed, country)).toBe(shown)
})

test.each([
  ['ID', '15.000', '1,5', 22500],
  ['MY', '1,200.50', '2', 2401],
  ['MY', '12,50', '2', 0],
  ['MY', '12', '0.00', 0],
  ['ID', '15,000', '1', 15000],
  ['ID', '15.000', '1.5', 0],
  ['MY', '12', '95560017', 0],
])('in %s "%s" times "%s" is %d', (country, price, quantity, total) => {
  expect(saleOf({ price, quantity, counters: [] }, null, country).total).toBe(total)
})

test('a quantity that is none is answered with one that is', () => {
  const { problem } = saleOf({ price: '15.000', quantity: '1.5', counters: [] }, null, 'ID')
  expect(problem).toMatch(/1,5$/)
})

test('an earlier open item brings its price and those of its counters that still exist', () => {
  const counters = ['1', '2'].map((kitchen_counter_id) => newRecord(kitchen_counter, { kitchen_counter_id }))
  const item = newRecord(menu_items, { original_price: 15000, kitchen_counter_id: '2,9,1' })
  expect(formFor(choiceOf(item), counters, 'ID')).toEqual({
    price: '15.000',
    quantity: '',
    counters: counters.toReversed(),
  })
})
