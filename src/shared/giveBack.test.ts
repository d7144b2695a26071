/*
 * Plays one order through three tills that share a backend, to show that money paid twice is given
 * back once, however many tills try. The steps build on each other: the drawer, the refunds told
 * and the cash-out transactions are checked after each against the same starting float.
 */
import { expect, test } from 'vitest'
import {
  apart,
  backend,
  billOf,
  inStep,
  openDevice,
  orderOf,
  pay,
  takeOrder,
  type Device,
} from '../database/jobs/tills.fixture'

import { recordPayment } from '../../backend/payments/recordPayment'
import { writeAsServer } from '../../backend/sync'
import { giveBack } from '../database'
import { cash_mgt, cash_mgt_entry, order_billing } from '../database/schema'
import { selectRefundsToTell } from './refundsToTell'

test('money that came in twice is known to every till until one has given it back, and leaves the drawer once', async () => {
  const tills = [await openDevice('1'), await openDevice('2'), await openDevice('3')]
  const [counter, bar] = tills
  const id = await takeOrder(counter, ['N01', 'N02'])
  await inStep()
  const total = billOf(counter, id).bill_total!
  const inDrawer = () => counter.realm.objects(cash_mgt).records[0].cash_in_drawer!
  const isTold = () =>
    tills.map(({ store }) => selectRefundsToTell(store.getState()).some(({ order }) => order.order_id === id))
  const give = ({ realm, state }: Device, amount: number) =>
    realm.write((edit) => giveBack(edit, state, id, { amount, kind: 'cash' }))
  const float = inDrawer()

  // Each till takes the full total without knowing of the other's payment, so the bill ends up
  // paid twice and one total is due back.
  await apart(async () => {
    await pay(counter, id, 'at the counter')
    await pay(bar, id, 'at the bar')
  })
  expect(isTold()).toEqual([true, true, true])
  expect(inDrawer()).toBeCloseTo(float + 2 * total)

  // Both tills enter the same refund while apart; once they meet, a single entry remains and the
  // drawer is down by one total, from float + 2 × total to float + total.
  await apart(() => [counter, bar].forEach((till) => give(till, total)))
  expect(isTold()).toEqual([false, false, false])
  expect(inDrawer()).toBeCloseTo(float + total)
  expect(billOf(bar, id)).toMatchObject({ balance: 0, given_back: [{ amount: total, kind: 'cash' }] })
  // Counts different txn_id values and not entries, since several entries may belong to one
  // transaction.
  const transactions = () => {
    const entries = counter.realm.objects(cash_mgt_entry, { where: { type: 'cash-out' } }).records
    return new Set(entries.map(({ txn_id }) => txn_id)).size
  }
  expect(transactions()).toBe(1)
  expect(() => give(bar, total)).toThrow('Somebody has given this back already')

  // The same sum once more is other money.
  await writeAsServer(backend.pool, '1201', (edit) =>
    recordPayment(edit, edit.objects(order_billing, { order_id: id })[0], { payment_id: 'late card', amount: total }),
  )
  await inStep()
  expect(isTold()).toEqual([true, true, true])
  // The amount must match what is due now, so even one more than the total is refused.
  expect(() => give(counter, total + 1)).toThrow('The bill has changed')
  give(counter, total)
  await inStep()
  // The late card payment never entered the drawer, but its refund is cash: float + total − total
  // leaves the float, with two transactions out.
  expect([...isTold(), inDrawer(), transactions()]).toEqual([false, false, false, expect.closeTo(float), 2])

  // Who orders more pays for no more than that.
  await takeOrder(counter, ['N01'], orderOf(counter, id))
  // Three totals came in and two went back, so one still counts towards the larger bill.
  const { balance, bill_total } = billOf(counter, id)
  expect(balance).toBeCloseTo(bill_total! - total)
})
