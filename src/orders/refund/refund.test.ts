/*
 * Checks the rules that pick a refund way and guard the cash drawer, and the handling of replies
 * that arrive out of order. The rules are called directly; the last test runs against a real store
 * with the network call replaced.
 */
import { expect, test, vi } from 'vitest'
import { apisRequestGet } from '../../net'
import { configureStore } from '../../store'
import { getRefundOptions } from './refundOptions'
import { cashRefundObstacle, refundKindOf } from './refundRules'

vi.mock('../../net', () => ({ apisRequestGet: vi.fn() }))
vi.mock('../../platform/storage')
vi.mock('../../platform/protectedStore')

const open = { is_visible: 1, disable: 0 }
const disabled = { is_visible: 1, disable: 1 }
const hidden = { is_visible: 0, disable: 0 }

// In turn: the first way when nothing is chosen, the staff's choice, a disabled choice that gives
// way to the next allowed one, and no way at all.
test.each([
  [{ cash: open, offline: open }, null, 'cash'],
  [{ cash: open, offline: open }, 'offline', 'offline'],
  [{ cash: hidden, offline: disabled, online: open }, 'offline', 'online'],
  [{ cash: disabled, online: hidden }, null, undefined],
] as const)('of %j with %s chosen the way is %s', (options, chosen, kind) => {
  expect(refundKindOf({ order_id: 'a', ...options }, chosen)).toBe(kind)
})

test.each([
  [{ active_epoch: 1, cash_in_drawer: 25.499999999 }, null],
  [{ active_epoch: 1, cash_in_drawer: 25.49 }, 'notEnoughCashToGiveRefund'],
  [{ active_epoch: null, cash_in_drawer: 100 }, 'openCashierRefundCash'],
  [undefined, 'openCashierRefundCash'],
])('25.50 in cash from %j: %s', (drawer, obstacle) => {
  expect(cashRefundObstacle({ drawer, lacksCounter: false }, 25.5)).toBe(obstacle)
})

test('a late reply for another order is dropped', async () => {
  const store = configureStore()
  // Holds the function that answers each request, in the order of asking, so the test decides
  // which reply comes first.
  const replies: ((options: object) => void)[] = []
  vi.mocked(apisRequestGet).mockImplementation(
    () => new Promise((resolve) => replies.push((data) => resolve({ data: { status: 1, data: { data } } } as never))),
  )
  const asked = [getRefundOptions(store, 'a'), getRefundOptions(store, 'b')]
  // The later question, for b, is answered first; the reply for a then finds itself overtaken and
  // must leave the store alone.
  replies[1]({ cash: disabled })
  replies[0]({ cash: open })
  await Promise.all(asked)
  expect(store.getState().dashboard.refundOptions).toEqual({ order_id: 'b', cash: disabled })
})
