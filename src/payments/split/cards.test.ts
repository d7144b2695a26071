import { expect, test } from 'vitest'
import { billOf, orderOf } from '../bills.fixture'
import {
  initializeCardsAndGuestsInfo,
  moveAllItems,
  moveItem,
  updateCardsAndGuestsInfo,
  withSplit,
  type Card,
} from './cards'

const order = orderOf(['tea', 3, 4], ['rice', 1, 8], ['fish', 1, 30, 5])
const guest = (guest_id: string, dishes: Record<string, number>) => ({
  guest_id,
  guest_name: guest_id,
  items: Object.entries(dishes).map(([order_item_id, item_quantity]) => ({ order_item_id, item_quantity })),
})
const three = updateCardsAndGuestsInfo(order, [
  guest('a', { tea: 1, rice: 1 }),
  guest('b', { tea: 1 }),
  guest('c', { tea: 1 }),
])
const paidBy = (guest_id: string) =>
  billOf(20, { guests: [{ guest_id, bill_total: 4, balance: 0, payment_ids: ['x'] }] })
const told = (cards: readonly Card[]) =>
  cards.map(({ items }) => items.map((dish) => `${dish.item_quantity} ${dish.item_name}`).join(', '))

test('a first split leaves out what was declined', () => {
  expect(told(initializeCardsAndGuestsInfo(order))).toEqual(['3 tea, 1 rice', ''])
})

test('a saved split follows the order: voided dishes go, added ones get a guest', () => {
  const cards = updateCardsAndGuestsInfo(order, [guest('a', { tea: 2, soup: 1 }), guest('b', { tea: 2 })])
  expect(told(cards)).toEqual(['2 tea', '1 tea', '1 rice'])
  expect(cards[2].guest_name).toBe('Guest 3')
  const withoutFirst = updateCardsAndGuestsInfo(order, [guest('Guest 2', { tea: 2 }), guest('Guest 3', { tea: 1 })])
  expect(withoutFirst.map(({ guest_name }) => guest_name)).toEqual(['Guest 2', 'Guest 3', 'Guest 4'])
})

test('a unit passes guests who have paid, and stays when nobody is beyond them', () => {
  expect(told(moveItem(three, paidBy('b'), 0, three[0].items[0], 1))).toEqual(['1 rice', '1 tea', '2 tea'])
  expect(moveItem(three, paidBy('c'), 1, three[1].items[0], 1)).toBe(three)
})

test('a dish that is sold by weight moves as a whole', () => {
  const [crab] = orderOf(['crab', 600, 0.12]).items
  const cards = initializeCardsAndGuestsInfo({ items: [{ ...crab, unit: 'gm' }] })
  expect(told(moveItem(cards, billOf(72), 0, cards[0].items[0], 1))).toEqual(['', '600 crab'])
})

test('a guest who has paid keeps their share when one before them is removed', () => {
  const bill = paidBy('c')
  const cards = moveAllItems(three, bill, 1)!
  expect(told(cards)).toEqual(['2 tea, 1 rice', '1 tea'])
  expect(withSplit(order, cards).guests).toMatchObject([{ guest_id: 'a' }, { guest_id: 'c' }])
  expect(moveAllItems(three, paidBy('a'), 1)).toBeNull()
})
