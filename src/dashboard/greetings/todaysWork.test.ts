/*
 * Checks the day's figures against short lists of sales, and the hours at which the greeting
 * changes.
 */
import { expect, test } from 'vitest'
import { nowInSeconds } from '../../common/clock'
import { order_billing, order_detail } from '../../database/schema'
import { newRecord } from '../../database/schema/records'
import { greetingKey, todaysWork } from './todaysWork'

type Sale = [order_by: string, paid: number, daysAgo?: number]

function workOf(sales: Sale[]) {
  const orders = sales.map(([order_by, , daysAgo = 0], id) =>
    newRecord(order_detail, {
      order_id: `o${id}`,
      order_by,
      order_status: 4,
      completed_at: nowInSeconds() - daysAgo * 86_400,
    }),
  )
  // A sale with 0 paid gets a bill of 50 without payments, so the averages would give it away if
  // unpaid bills were counted.
  const bills = sales.map(([, paid], id) =>
    newRecord(order_billing, {
      order_id: `o${id}`,
      paid,
      bill_total: paid || 50,
      payments: paid ? [{ payment_id: 'p' }] : [],
    }),
  )
  return todaysWork(orders, bills)
}

test.each<[Sale[], number[]]>([
  [
    [
      ['user', 10],
      ['MM', 20],
      ['MM', 30],
      ['MM', 99, 2],
    ],
    [3, 1, 60, 0],
  ],
  [
    [
      ['user', 40],
      ['user', 30],
      ['MM', 20],
      ['auto', 0],
    ],
    [4, 2, 90, 50],
  ],
  [[['user', 40]], [1, 1, 40, 0]],
  [
    [
      ['user', 0],
      ['MM', 0],
    ],
    [2, 0, 0, 0],
  ],
])('the day of %j', (sales, [completedOrders, qrOrders, earned, extraFromQr]) => {
  // In the second row guests average 35 and the others (20 + 0) / 2 = 10, so extraFromQr is 25 * 2
  // = 50. In the first the guests' average is the lower one, which gives 0.
  expect(workOf(sales)).toEqual({ completedOrders, qrOrders, earned, extraFromQr })
})

test('the greeting turns at noon and at six', () => {
  // Only 11 is passed without a name, so the plain key is checked too.
  expect([11, 12, 17, 18].map((hour) => greetingKey(hour, hour > 11))).toEqual([
    'goodMorning',
    'goodAfternoonMsg',
    'goodAfternoonMsg',
    'goodEveningMsg',
  ])
})
