/*
 * Checks the filter for configured methods and the cash suggestions on plain records, without a
 * store or a screen.
 */
import { expect, test } from 'vitest'
import { payment_config, rd, type InputOf } from '../../database/schema'
import { newRecord } from '../../database/schema/records'
import { filterForPOS } from './offeredMethods'
import { getCashPresetSuggestions } from './quickAmounts'

// Each rejected record departs from an accepted default where one condition of the filter looks,
// so that condition alone decides. 'ours' precedes 'card' in the input and follows it in the
// result, which shows the sorting.
test('a restaurant is offered its own active methods, cards first and without cash', () => {
  const method = (name: string, more: InputOf<typeof payment_config>) =>
    newRecord(payment_config, {
      name,
      payment_method: 'OFFLINE-POS',
      status: 1,
      country_codes: ['MY'],
      show_for_all: true,
      ...more,
    })
  const restaurant = newRecord(rd, { id: '7', country_code: 'MY', block_pmt: [{ channel_id: ['barred'] }] })
  const methods = [
    method('ours', { show_for_all: false, restid: ['7'] }),
    method('card', { method_type: 'debit_card' }),
    method('theirs', { show_for_all: false, restid: ['8'] }),
    method('blocked', { data: { channel_id: 'barred' } }),
    method('abroad', { country_codes: ['ID'] }),
    method('off', { status: 0 }),
    method('online', { payment_method: 'ONLINE' }),
    method('cash', { config_id: 'pos_cash' }),
    method('Cash', { config_id: 'Cash' }),
  ]
  expect(filterForPOS(methods, restaurant).map(({ name }) => name)).toEqual(['card', 'ours'])
})

// 23.45 rounds up to 30, 50 and 100. For 40 the step of 10 gives 40 itself, which is dropped. 100
// is a multiple of 100, so 50 and 100 are added.
test.each([
  ['MY', 23.45, [30, 50, 100]],
  ['MY', 40, [50, 100]],
  ['MY', 100, [150, 200]],
  ['ID', 250, [300]],
])('quick amounts in %s for %d', (country, due, amounts) => {
  expect(getCashPresetSuggestions(due, country)).toEqual(amounts)
})
