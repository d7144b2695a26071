import { expect, test, vi } from 'vitest'
import { nowInSeconds } from '../../common/clock'
import { openCounter } from '../../database/jobs/counter.fixture'
import { add_ons_flat, mog_flat, oc_cart_itmSchema } from '../../database/schema'
import { newRecord } from '../../database/schema/records'
import { firstChoices, isShort, stepAddOn, toggleOption, typedPriceOf } from './choices'
import { letterAt } from './letterAt'
import { optionSources } from './optionSources'

vi.mock('../../platform/storage')
vi.mock('../../platform/timers')

async function sourcesOfTea() {
  const counter = openCounter()
  const later = nowInSeconds() + 600
  const on = { status: 1, visible: 7 }
  const option = (option_id: string, more = {}) => ({ option_id, option_name: option_id, price: 1, ...on, ...more })
  counter.realm.write((edit) => {
    const options = [option('less'), option('more'), option('paused'), option('boxed', { visible: 4 })]
    edit.create(mog_flat, { group_id: 'ice', ...on, min_choice: 1, max_choice: 1, options })
    edit.create(mog_flat, { group_id: 'sugar', ...on, max_choice: 1, options: [option('less')] })
    edit.create(mog_flat, { group_id: 'cup', ...on, next_available: later, options: [option('large')] })
    edit.create(add_ons_flat, { id: 'pearls', max_qty: 2, itemids: ['tea'] })
  })
  const ice = { group_id: 'ice', options: [{ option_id: 'paused', next_available: later }] }
  counter.addDish({ id: 'tea', variations: [ice, { group_id: 'sugar' }, { group_id: 'cup' }] })
  await counter.press()
  return optionSources(counter.state, counter.state.realmReducer.menuItemsList[0])!
}

test('a group takes no more than its maximum, and options of one id in two groups are two', async () => {
  const sources = await sourcesOfTea()
  const [ice, sugar] = sources.variationsList
  expect(sources.variationsList.map(({ options }) => options.map(({ option_id }) => option_id))).toEqual([
    ['less', 'more'],
    ['less'],
  ])

  const sweet = toggleOption(firstChoices(sources), sugar, sugar.options[0])
  expect(isShort(sweet, ice)).toBe(true)
  const iced = toggleOption(sweet, ice, ice.options[0])
  expect(isShort(iced, ice)).toBe(false)
  expect(toggleOption(iced, ice, ice.options[1])).toBe(iced)
  expect(toggleOption(iced, ice, ice.options[0])).toEqual(sweet)
})

test('an add-on counts up to its limit and leaves the list at none', async () => {
  const sources = await sourcesOfTea()
  const after = (...steps: number[]) =>
    steps.reduce((choices, by) => stepAddOn(choices, sources.addonsList[0], by), firstChoices(sources)).selectedAddons
  expect(after(1, 1, 1)).toMatchObject([{ id: 'pearls', qty: 2 }])
  expect(after(1, -1, -1)).toEqual([])
})

test('a repeated line brings only those of its choices that are on offer now', async () => {
  const chosen = [
    ['ice', 'paused'],
    ['sugar', 'less'],
    ['cup', 'large'],
  ]
  const line = newRecord(oc_cart_itmSchema, {
    new_variation: JSON.stringify(chosen.map(([group_id, option_id]) => ({ group_id, option_id }))),
    addons: [
      { id: 'jelly', qty: 1 },
      { id: 'pearls', qty: 2 },
    ],
  })
  expect(firstChoices(await sourcesOfTea(), line)).toMatchObject({
    selectedVariations: [{ group_id: 'sugar', option_id: 'less' }],
    selectedAddons: [{ id: 'pearls', qty: 2 }],
  })
})

test('a repeated line brings the price that was typed for a portion, before its choices', () => {
  const new_variation = JSON.stringify([{ group_id: 'taste', option_id: 'sambal', price: 2 }])
  const addons = [{ id: 'rice', price: 1.5, qty: 2 }]
  const fish = newRecord(oc_cart_itmSchema, { original_price: 50, base_qty: '1', new_variation, addons })
  const weighed = newRecord(oc_cart_itmSchema, {
    original_price: 0.17,
    base_qty: '100',
    unit: 'gm',
    new_variation,
    addons,
  })
  expect(typedPriceOf(fish)).toBe(45)
  expect(typedPriceOf(weighed)).toBeCloseTo(12)
})

test('AA follows Z', () => {
  expect([0, 25, 26, 52].map(letterAt)).toEqual(['A', 'Z', 'AA', 'BA'])
})
