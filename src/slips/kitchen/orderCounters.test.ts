/*
 * Checks that the counters offered for printing a docket again agree with the dockets that then
 * come out. Both tests share one order of three dishes in batch 1, and printAgain turns a
 * counter's id into the plain text of its slips.
 */
import { expect, test } from 'vitest'
import { restaurantWith, textOf } from '../fixtures'
import { generateCounterReceipt } from './counterReceipt'
import { generateOrderPrintPopUpResponse } from './orderCounters'
import { createPrinterMappingsHelper } from './printerMappings'

const counters = ['hot', 'bar'].map((id) => ({ kitchen_counter_id: id, counter_name: id, printer_name: id, status: 1 }))
/**
 * The soup names a counter that isn't in counters. Having a list of its own, it doesn't fall back
 * to the sub-category's hot counter.
 */
const menu = [
  { id: 'soup', kitchen_counter_id: 'gone' },
  { id: 'set', kitchen_counter_id: 'hot' },
  { id: 'tea', kitchen_counter_id: 'bar' },
]
const subcategories = [{ id: 'mains', kitchen_counters: [counters[0]] }]
const line = (id: string) => ({ item_id: id, item_name: id, item_quantity: 1, itr: 1, subcategory_id: 'mains' })
/**
 * The Milo belongs to the bar although its dish goes to hot, so the bar's docket must hold it as
 * well as the tea.
 */
const combo = { is_combo_item: 1, combo_items: [{ item_name: 'Milo', quantity: '1', kitchen_counter_id: 'bar' }] }
const items = [line('soup'), { ...line('set'), ...combo }, line('tea')]

const printAgain = (counterId: string) => {
  const mappings = createPrinterMappingsHelper(counters, menu, subcategories)
  return generateCounterReceipt({ items }, restaurantWith({}), mappings, { batch: 1, counterId }).map(textOf).join()
}

test('a dish whose counters are gone stands under "Unmapped Items" and prints from there', () => {
  const [{ data }] = generateOrderPrintPopUpResponse(items, counters, menu, subcategories)
  expect(data.map(({ counter_id }) => counter_id)).toEqual(['default', 'hot', 'bar'])
  expect(printAgain('default')).toContain('SOUP')
  expect(printAgain('hot')).not.toContain('SOUP')
})

test('a docket that is printed again lacks nothing that other counters sent to it', () => {
  expect(printAgain('bar')).toMatch(/MILO[^]*TEA/)
})
