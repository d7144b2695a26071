import { expect, test, vi } from 'vitest'
import { openCounter, settled } from '../database/jobs/counter.fixture'
import { navigation } from '../platform/navigation'
import { isOpen, registeredName } from '../store'
import { addDishWithOptions, openCart, setLineQuantity } from '../store/commands'
import { addToCart, repeatLine } from './addToCart'
import { selectCartLines } from './cart/cartContents'

vi.mock('../platform/keyboard')
vi.mock('../platform/storage')
vi.mock('../platform/protectedStore')
vi.mock('../platform/timers')
vi.mock('../platform/toast')

test('two taps are two of a dish, and each fish keeps its own weight', async () => {
  const { store, addDish } = openCounter()
  addDish({ id: 'rice' })
  addDish({ id: 'fish', unit: 'gm', base_qty: 100 })
  openCart(store.dispatch)
  await settled()
  const weigh = vi.fn()
  const lines = () => selectCartLines(store.getState())
  const tap = async (id: string) => {
    addToCart(
      store,
      store.getState().realmReducer.menuItemsList.find((dish) => dish.id === id)!,
    )
    await settled()
  }
  for (const id of ['rice', 'rice', 'fish', 'fish']) await tap(id)
  setLineQuantity(store.dispatch, { line: lines()[1], quantity: 600 })
  await settled()
  await tap('fish')
  setLineQuantity(store.dispatch, { line: lines()[2], quantity: 800 })
  await settled()
  for (const place of [0, 1, 1]) {
    repeatLine(store, lines()[place], { weigh })
    await settled()
  }
  expect(weigh).toHaveBeenCalledExactlyOnceWith(lines()[3])
  expect(lines().map(({ item_id, quantity }) => [item_id, quantity])).toEqual([
    ['rice', 3],
    ['fish', 600],
    ['fish', 800],
    ['fish', 1],
  ])
})

test.each(['a tap', 'Repeat'])(
  "%s on a fish at the day's price asks for the price, and sells none for nothing",
  async (way) => {
    const { store, addDish } = openCounter()
    addDish({ id: 'fish', unit: 'gm', base_qty: 100, open_price: 1, original_price: 0 })
    openCart(store.dispatch)
    await settled()
    const [dish] = store.getState().realmReducer.menuItemsList
    addDishWithOptions(store.dispatch, { dish, quantity: 1, options: [], addOns: [], price: 12 })
    await settled()
    for (const name of ['HomeScreen', 'VariantsScreen'] as const) navigation.register(registeredName(name), () => null)
    navigation.setRoot({ name: registeredName('HomeScreen'), id: 'home' })
    const [line, ...others] = selectCartLines(store.getState())
    if (way === 'Repeat') repeatLine(store, line, { weigh: vi.fn() })
    else addToCart(store, dish)
    await settled()
    expect(isOpen('VariantsScreen')).toBe(true)
    expect(others).toEqual([])
    expect(selectCartLines(store.getState())).toEqual([line])
  },
)
