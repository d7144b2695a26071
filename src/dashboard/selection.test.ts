/*
 * Checks which order is open after something happens on the desk, and what a search finds. Each
 * selection case changes a few values of one quiet desk and leaves the rest. The search cases run
 * over the same three running entries.
 */
import { expect, test } from 'vitest'
import { order_detail } from '../database/schema'
import { newRecord } from '../database/schema/records'
import type { OrderListEntry } from './orderLists'
import { searchOrders } from './search'
import { decideSelection, type Desk } from './selection'

/**
 * The cast covers the fields left out, such as rank and isPaid, which neither selection nor search
 * reads.
 */
const entry = (order_id: string, name = '') =>
  ({ orderDetailObj: newRecord(order_detail, { order_id, name }) }) as OrderListEntry
const [a, b, c, old] = [entry('a', 'AxB'), entry('b', 'A.B Cafe'), entry('c'), entry('old')]
const lists = { running: [a, b, c], unpaidRunning: [a, b, c], paidRunning: [], scheduled: [], past: [old] }
/**
 * The second order is selected, so staying at 'b' can be told from going to the top, 'a'.
 */
const quiet: Desk = {
  lists,
  tab: 'running',
  found: [a, b, c],
  selectedOrderId: 'b',
  event: null,
  isInUse: false,
  isPaying: false,
}
const nothingRuns = { ...lists, running: [], unpaidRunning: [] }

// When nothing is found, the tab's whole list is used instead, so 'b' stays. If that is empty too,
// the selection lasts while it is among the running orders or the tab has just opened.
test.each<[string, Partial<Desk>, string | null, boolean]>([
  ['what was tapped stays', {}, 'b', false],
  ['with nothing selected the first is', { selectedOrderId: null }, 'a', false],
  ['an order that has left the tab gives way', { selectedOrderId: 'old' }, 'a', false],
  ['the last one leaves a greeting', { lists: nothingRuns, found: [] }, null, true],
  ['a tab opens at its first order', { event: 'tabOpened' }, 'a', false],
  ['a new order leads to the top', { event: 'newOrder' }, 'a', false],
  ['but not from an order in use', { event: 'newOrder', isInUse: true }, 'b', false],
  ['nothing moves under a payment', { event: 'newOrder', selectedOrderId: 'old', isPaying: true }, 'old', false],
  ['nothing is selected under a payment', { selectedOrderId: null, isPaying: true }, null, false],
  ['a search leads to its first match', { found: [c] }, 'c', false],
  ['a search without a match takes nothing away', { found: [] }, 'b', false],
  ['an empty running tab greets', { tab: 'paidRunning', found: [] }, 'b', true],
  ['an empty archive greets when it is opened', { tab: 'scheduled', found: [], event: 'tabOpened' }, 'b', true],
  ['and shows its empty list later', { tab: 'scheduled', found: [], selectedOrderId: 'gone' }, null, false],
])('%s', (_, change, selectedOrderId, isEmptyView) => {
  expect(decideSelection({ ...quiet, ...change })).toEqual({ selectedOrderId, isEmptyView })
})

// Read as a pattern, 'a.b' would also match 'AxB', and '(' would throw. 'anything' is no known
// filter, so every field is searched.
test.each([
  ['name', 'a.b', [b]],
  ['name', '(', []],
  ['invoice', 'cafe', []],
  ['anything', 'CAFE', [b]],
])('searching by %s for "%s" takes the text as it is', (filter, text, found) => {
  expect(searchOrders(lists.running, filter, text)).toEqual(found)
})
