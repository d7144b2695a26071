/*
 * Runs withPayment and withoutPayment on made-up bills and checks the bills that come back. Each
 * test turns bills into a settlement, pays it through one helper, then reads the newest payment
 * record and the balances. The groups follow the branches of withPayment: a single order, merged
 * bills that share one tender, and one guest's share of a split bill. Bills aren't changed in
 * place, so tests that pay twice or delete a payment must go on with the returned bill.
 */
import fc from 'fast-check'
import { describe, expect, test } from 'vitest'
import type { Bill } from '../database/schema'
import { billOf, settling } from './bills.fixture'
import { cashMethod as cash, withoutPayment, withPayment, type Tender } from './paymentRecords'
import { isSettledAsWhole } from './settlement'

/**
 * Counts as a card because isCash compares a method with the cashMethod object itself, not by name
 * or id.
 */
const card = { name: 'MyDebit', config_id: 'debit', data: { channel_id: 'my_debit' } }
const stamp = { epoch: 1700, device_id: 'till', counter_name: 'Bar' }

/**
 * A refused payment gives null, which the assertion hides from the type checker so that tests can
 * index the result directly. The coin of 0.05 matters to merged bills only, and cash drops the
 * reference.
 */
const pay = (bills: Bill[], method: Tender['method'], amount: number, guestId?: string) =>
  withPayment(settling(bills, guestId), { method, amount, transactionId: 'ref' }, stamp, 0.05)!
/**
 * New payments are appended, so the newest stands last. At run time this is undefined for a bill
 * without payments.
 */
const last = (bill: Bill) => bill.payments.at(-1)!

// Cash above the due becomes change: 50 on 42.3 records 42.3 and returns 7.7. A cent short stays
// owed, but the 0.004 left of 10.004 rounds to a zero balance.
describe('one order', () => {
  test.each([
    // due, method, handed over → amount, change, balance
    [42.3, cash, 50, 42.3, 7.7, 0],
    [42.3, cash, 20, 20, 0, 22.3],
    [42.3, cash, 42.29, 42.29, 0, 0.01],
    [10.004, card, 10, 10, 0, 0],
    [1_237_500, cash, 1_250_000, 1_237_500, 12_500, 0],
  ])('%d with %o %d', (due, method, handed, amount, returned_amt, balance) => {
    const [bill] = pay([billOf(due)], method, handed)
    expect(bill).toMatchObject({ balance, paid: amount })
    expect(last(bill)).toMatchObject({ ...stamp, status: 1, amount, collected_amt: handed, returned_amt })
  })

  // Cash gets a UUID without dashes and an empty reference, although the helper passes one; other
  // methods get 30 random characters and keep theirs.
  test('cash and other methods have their own names and ids', () => {
    expect(last(pay([billOf(5)], cash, 5)[0])).toMatchObject({
      config_id: 'cash',
      payment_method: 'Cash',
      payment_channel: 'cash',
      transaction_id: '',
      payment_id: expect.stringMatching(/^[\da-f]{32}$/),
    })
    expect(last(pay([billOf(5)], card, 5)[0])).toMatchObject({
      config_id: 'debit',
      payment_method: 'MyDebit',
      payment_channel: 'my_debit',
      transaction_id: 'ref',
      payment_id: expect.stringMatching(/^[\da-zA-Z]{30}$/),
    })
  })

  // NaN is refused because the check is written as not greater than zero. A card may not exceed
  // the due, as it can't give change: 10.01 on 10 records nothing.
  test.each([
    [0, cash, 10],
    [10, cash, 0],
    [10, cash, NaN],
    [10, card, 10.01],
  ])('nothing is recorded on %d for %o %d', (due, method, amount) =>
    expect(pay([billOf(due)], method, amount)).toBeNull(),
  )
})

describe('merged bills', () => {
  // Only three order ids are at hand, so a case can hold three bills at most. A null balance owes
  // nothing.
  const merged = (...balances: (number | null)[]) => balances.map((due, at) => billOf(due, { order_id: 'abc'[at] }))

  // A tender that covers the due pays each debt in full; the due is rounded, so 0.1 and 0.2 are
  // covered by 0.3. Less is shared in proportion: 30 on debts of 10, 20 and 30 gives half of each.
  // A bill whose share is zero comes back untouched, without a payment, which is the undefined in
  // the amounts.
  test.each([
    // balances, method, handed over → amounts, balances
    [[10, 20, 30], card, 30, [5, 10, 15], [5, 10, 15]],
    [[30, 10], cash, 50, [30, 10], [0, 0]],
    [[0.1, 0.2], card, 0.3, [0.1, 0.2], [0, 0]],
    [[10, 10, 10], cash, 10, [3.35, 3.35, 3.3], [6.65, 6.65, 6.7]],
    [[10, 10, 10], card, 9.99, [3.33, 3.33, 3.33], [6.67, 6.67, 6.67]],
    [[0.05, 900], card, 1, [undefined, 1], [0.05, 899]],
    [[33_300, 66_600, 1_150_100], cash, 100_000, [2664, 5328, 92_008], [30_636, 61_272, 1_058_092]],
    [[30, null], cash, 20, [20, undefined], [10, null]],
  ])('%j with %o %d', (before, method, handed, amounts, after) => {
    const bills = pay(merged(...before), method, handed)
    expect(bills.map((bill) => last(bill)?.amount)).toEqual(amounts)
    expect(bills.map(({ balance }) => balance)).toEqual(after)
  })

  test('a part payment lowers what is due by exactly its amount', () => {
    // Whole cents keep the expected sums exact; they are divided by 100 only when handed to the
    // code.
    const cents = fc.integer({ min: 1, max: 200_000_000 })
    fc.assert(
      fc.property(fc.array(cents, { minLength: 2, maxLength: 3 }), cents, (debts, drawn) => {
        const total = debts.reduce((one, other) => one + other)
        // Falls between 1 and the total, since a card above the due would be refused. With a total
        // of 30, a drawn 29 pays all 30 and a drawn 30 pays 1.
        const part = (drawn % total) + 1
        const bills = pay(merged(...debts.map((debt) => debt / 100)), card, part / 100)
        expect(settling(bills).due).toBe((total - part) / 100)
      }),
      { seed: Number(process.env.SEED ?? 1) },
    )
  })

  test('are paid off in two goes, each payment naming the others', () => {
    const first = pay(merged(10, 10, 10), card, 10)
    expect(settling(first).due).toBe(20)
    // The first order's id goes into merged_with on each of the bills, while merged_along leaves
    // out the bill's own id.
    expect(last(first[1])).toMatchObject({ merged_with: 'a', merged_along: ['a', 'c'], config_id: null })
    // Must start from the bills of the first payment. Their balances of 6.65, 6.65 and 6.7 make up
    // the 20, so each bill ends at 10 paid.
    const second = pay(first, cash, settling(first).due)
    expect(second.map(({ paid }) => paid)).toEqual([10, 10, 10])
    expect(settling(second).isPaid).toBe(true)
  })
})

describe('a split bill', () => {
  const split = (total: number, shares: number[]) =>
    billOf(total, {
      guests: shares.map((share, at) => ({ guest_id: `g${at}`, bill_total: share, balance: share, paid: 0 })),
    })

  test.each([
    [100, [33.35, 33.35, 33.3], cash],
    [100_000, [33_300, 33_300, 33_400], card],
  ])('of %d is closed by guests who pay %j', (total, shares, method) => {
    const unpaid = split(total, shares)
    // Each guest pays on the bill that the guest before left behind; starting from the unpaid bill
    // each time would never bring the balance to zero.
    const paid = shares.reduce((bill, share, at) => pay([bill], method, share, `g${at}`)[0], unpaid)
    expect(paid.balance).toBe(0)
  })

  test('a guest pays their whole share, and owes it again when the payment is deleted', () => {
    const bill = split(50, [20, 30])
    // A guest can't pay in part, so 19 on a share of 20 is refused. An id that matches no guest
    // has nothing due.
    expect(pay([bill], cash, 19, 'g0')).toBeNull()
    expect(pay([bill], cash, 20, 'nobody')).toBeNull()
    const [paid] = pay([bill], cash, 50, 'g0')
    expect(last(paid)).toMatchObject({ amount: 20, returned_amt: 30, guest_amounts: [{ guest_id: 'g0', amount: 20 }] })
    expect(paid).toMatchObject({ balance: 30, guests: [{ balance: 0, paid: 20 }, { balance: 30 }] })
    // Deleting restores the balance, the paid sum and the guest's share; only the record remains,
    // with its status changed.
    expect(withoutPayment(paid, last(paid))).toEqual({ ...bill, payments: [{ ...last(paid), status: 4 }] })
    expect(() => withoutPayment({ ...paid, guests: [] }, last(paid))).toThrow('Guest with id g0 not found')
  })

  test('the payment of a guest whose dishes were all voided can be deleted', () => {
    const [paid] = pay([split(50, [20, 30])], cash, 20, 'g0')
    const [share, other] = paid.guests
    // This entry links the payment to a guest who is no longer in the list. Without it the
    // deletion would throw, as in the test above.
    const paid_guests = [{ payment_id: last(paid).payment_id, guest: null, share }]
    const voided = { ...paid, bill_total: 30, balance: 10, guests: [other], paid_guests }
    expect(withoutPayment(voided, last(paid))).toMatchObject({ balance: 30, paid: 0, guests: [other] })
  })

  test.each([cash, card])('a guest pays what is left of their share after a discount, by $name', (method) => {
    const bill = billOf(30, { guests: [{ guest_id: 'g0', bill_total: 40, balance: 30 }] })
    // The charge follows the guest's balance of 30, not their total of 40.
    const [paid] = pay([bill], method, 30, 'g0')
    expect([paid.balance, last(paid).amount, last(paid).guest_amounts[0].amount]).toEqual([0, 30, 30])
  })

  test('no guest is charged once the bill as a whole is paid', () => {
    // The guest's own share still shows 30, but the zero balance of the bill wins.
    expect(pay([{ ...split(50, [20, 30]), balance: 0 }], card, 30, 'g1')).toBeNull()
  })

  test('a part payment of the whole bill ends the split, unless it is deleted', () => {
    const [paid] = pay([split(50, [20, 30])], card, 10)
    expect(isSettledAsWhole(paid)).toBe(true)
    const deleted = withoutPayment(paid, last(paid))
    expect(deleted).toMatchObject({ balance: 50, guests: [{ balance: 20 }, { balance: 30 }] })
    expect(isSettledAsWhole(deleted)).toBe(false)
  })
})
