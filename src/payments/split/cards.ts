import { sum } from '../../billing/amounts'
import { piecesOf, unitsOfPiece } from '../../billing/measures'
import { isDeclined, isPaidExactly } from '../../common/orderStatus'
import type { Bill, BillGuest, Order, OrderItem } from '../../database/schema'
import { string } from '../../i18n'
import { generateId } from './generateId'

/** One guest of a split with their dishes. What they owe stands on the bill under the same `guest_id`. */
export interface Card {
  guest_id: string | null
  guest_name: string | null
  items: readonly Dish[]
}

export type Dish = Pick<OrderItem, 'order_item_id' | 'item_name' | 'item_price' | 'unit' | 'base_qty'> & {
  item_quantity: number
}

type Dishes = Pick<Order, 'items'>
type Guest = Omit<Card, 'items'> & { items: readonly Pick<OrderItem, 'order_item_id' | 'item_quantity'>[] }

/** The first split of an order: everything with the first of two guests. */
export function initializeCardsAndGuestsInfo(order: Dishes): Card[] {
  return withNewGuest(withNewGuest([], dishesOf(order)))
}

/** A split as the order stands now: dishes that left it are gone, and what nobody holds goes to a new guest. */
export function updateCardsAndGuestsInfo(order: Dishes, guests: readonly Guest[]): Card[] {
  const stock = new Map(dishesOf(order).map((dish) => [dish.order_item_id, dish]))
  const take = ({ order_item_id, item_quantity }: Guest['items'][number]) => {
    const dish = stock.get(order_item_id)
    const taken = Math.min(item_quantity ?? 0, dish?.item_quantity ?? 0)
    if (!dish || taken <= 0) return []
    dish.item_quantity -= taken
    return { ...dish, item_quantity: taken }
  }
  const cards = guests.map(({ guest_id, guest_name, items }) => ({ guest_id, guest_name, items: items.flatMap(take) }))
  const leftovers = [...stock.values()].filter(hasUnits)
  return leftovers.length > 0 ? withNewGuest(cards, leftovers) : cards
}

export function withNewGuest(cards: readonly Card[], items: readonly Dish[] = []): Card[] {
  const nameOf = (number: number) => string('guest', { number })
  const isTaken = (name: string) => cards.some(({ guest_name }) => guest_name === name)
  let number = cards.length + 1
  // Of three guests the first may have left.
  while (isTaken(nameOf(number))) number++
  return [...cards, { guest_id: generateId(5, 6), guest_name: nameOf(number), items }]
}

/** The units of all dishes; a bill is split between so many guests at most. */
export const getTotalItems = (order: Order): number =>
  sum(dishesOf(order), (dish) => piecesOf(dish, dish.item_quantity))

export const shareOf = (bill: Bill, card: Card): BillGuest | undefined =>
  bill.guests.find(({ guest_id }) => guest_id === card.guest_id)

export const hasPaid = (bill: Bill, card: Card): boolean => isPaidExactly(shareOf(bill, card))

/** All of their dishes were voided: they are there for their money alone. */
export const hasNoDishes = (bill: Bill, card: Card): boolean => shareOf(bill, card)?.item_total === 0

/** Hands one unit of a dish to the next guest at the left (-1) or right (1) who hasn't paid, if there is one. */
export function moveItem(cards: readonly Card[], bill: Bill, from: number, dish: Dish, side: -1 | 1): readonly Card[] {
  let to = from + side
  while (cards[to] && hasPaid(bill, cards[to])) to += side
  if (!cards[to]) return cards
  const units = unitsOfPiece(dish, dish.item_quantity)
  return cards
    .with(from, plus(cards[from], { ...dish, item_quantity: -units }))
    .with(to, plus(cards[to], { ...dish, item_quantity: units }))
}

/** Takes a guest away; the first who hasn't paid gets their dishes. Nothing when that is this very guest. */
export function moveAllItems(cards: readonly Card[], bill: Bill, from: number): Card[] | null {
  const to = cards.findIndex((card) => !hasPaid(bill, card))
  return to === from ? null : cards.with(to, cards[from].items.reduce(plus, cards[to])).toSpliced(from, 1)
}

/** The order with the split on it. What each guest owes follows when it is stored. */
export function withSplit(order: Order, cards: readonly Card[]): Order {
  const guests = cards.map((card) => ({
    ...card,
    items: card.items.map(({ order_item_id, item_quantity }) => ({ order_item_id, item_quantity })),
  }))
  return { ...order, guests }
}

/** Declined and cancelled dishes are in no bill, so they are nobody's. */
function dishesOf({ items }: Dishes): Dish[] {
  return items
    .filter((dish) => !isDeclined(dish))
    .map(({ order_item_id, item_name, item_price, unit, base_qty, item_quantity }) => ({
      order_item_id,
      item_name,
      item_price,
      unit,
      base_qty,
      item_quantity: item_quantity ?? 0,
    }))
    .filter(hasUnits)
}

function plus(card: Card, dish: Dish): Card {
  const at = card.items.findIndex(({ order_item_id }) => order_item_id === dish.order_item_id)
  if (at < 0) return { ...card, items: [...card.items, dish] }
  const item_quantity = card.items[at].item_quantity + dish.item_quantity
  return { ...card, items: card.items.with(at, { ...dish, item_quantity }).filter(hasUnits) }
}

const hasUnits = ({ item_quantity }: Dish) => item_quantity > 0
