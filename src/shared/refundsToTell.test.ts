/*
 * Checks which refunds are put before staff, and what giving money back does to a bill and to the
 * guests who share it. Each test opens a counter, writes orders and bills to its realm and awaits
 * settled, since the selector and giveBack work from the store's state. A negative balance is
 * money that goes back to a guest; a positive one is still to be paid.
 */
import { expect, test, vi } from 'vitest'
import { refundsOfGuest } from '../billing/refunds'
import { giveBack } from '../database'
import { openCounter, settled } from '../database/jobs/counter.fixture'
import { cash_mgt, cash_mgt_entry, order_billing, order_detail, type InputOf } from '../database/schema'
import { selectRefundsToTell } from './refundsToTell'

vi.mock('../platform/storage')
vi.mock('../platform/timers')
vi.mock('../platform/toast')

/**
 * The id is the amount's text, so two payments on one bill need different amounts: 40 and 40.001
 * are told apart by id though they are the same money in cents.
 */
const paid = (amount: number, payment_channel = 'cash') => ({
  payment_id: `${amount}`,
  status: 1,
  amount,
  payment_channel,
})
const ofGuest = (amount: number) => ({ ...paid(amount), guest_amounts: [{ guest_id: 'x', amount }] })
const given = (amount: number) => [{ id: `${amount}`, amount, kind: 'cash' }]
/**
 * Guest x's dishes are all voided, which leaves a total of 0, while y still owes 10.
 */
const split = [
  { guest_id: 'x', bill_total: 0, balance: 0, paid: 0 },
  { guest_id: 'y', bill_total: 10, balance: 10, paid: 0 },
]

/**
 * The balance of the whole bill is positive, so the 5 that x paid against a total of 0 shows only
 * in the guests' own figures. A look at the balance alone would miss it.
 */
const guest = { balance: 10, payments: [ofGuest(5)], guests: split }

/**
 * The bill and order fields are laid over an order of 40 that was paid in cash, so a case names
 * only what differs. With put_off 8, a balance of -8 stays silent because the selector drops an
 * amount equal to what was put off, while -9 is told.
 */
type Case = [told: boolean, what: string, bill: InputOf<typeof order_billing>, order?: InputOf<typeof order_detail>]
// oxfmt-ignore
test.each<Case>([
  [true, 'a bill that was paid twice', { balance: -40, payments: [paid(40), paid(40.001)] }],
  [true, 'a void after the payment', { balance: -8 }],
  [true, 'a guest whose dish was voided while others still owe', guest],
  [false, 'the same once they have it back', { ...guest, given_back: given(5) }],
  [true, 'money on a deleted order', { balance: 0 }, { order_status: 9 }],
  [true, 'the same, put off before it was deleted', { balance: -40, put_off: 40 }, { order_status: 9 }],
  [false, 'the same once it is given back', { balance: 40, given_back: given(40) }, { order_status: 9 }],
  [false, 'what staff will give back later', { balance: -8, put_off: 8 }],
  [true, 'more than that', { balance: -9, put_off: 8 }],
  [false, 'a refund that only the order knows of', { balance: -8 }, { is_refunded: 1 }],
  [true, 'a late payment after a refund', { balance: -40, given_back: given(8) }, { is_refunded: 1 }],
  [false, 'a bill that the server has settled with the restaurant', { balance: -8, settlements: [{}] }],
  ...['cash', 'offline_visa', 'pine-labs-credit-card', 'RPP_DUITNOWQR', 'BB_DNQR', 'qris', 'offline_voucher'].map(
    (way): Case => [
      true,
      `a guest's own order, paid at the counter by ${way}`,
      { balance: -8, payments: [paid(40, way)] },
      { order_by: 'user' },
    ],
  ),
  [false, 'one that they paid in their app', { balance: -8, payments: [paid(40, 'credit-card')] }, { order_by: 'user' }],
  [
    true,
    'one that they paid for again at the counter',
    { balance: -40, payments: [paid(40, 'credit-card'), paid(40.001, 'qris')] },
    { order_by: 'user' },
  ],
  [false, "a platform's order that was declined", { balance: -40 }, { order_by: 'auto' }],
])('staff are told: %s, of %s', async (told, _, bill, order) => {
  const { realm, store } = openCounter()
  realm.write((edit) => {
    const ids = { order_id: 'ours', restaurant_id: '12' }
    edit.create(order_detail, { ...ids, order_status: 2, order_by: 'MM', ...order })
    edit.create(order_billing, { ...ids, bill_total: 40, paid: 40, payments: [paid(40)], ...bill })
  })
  // The selector reads the store's lists and not the realm, so the write has to arrive there
  // first.
  await settled()
  expect(selectRefundsToTell(store.getState())).toHaveLength(told ? 1 : 0)
})

test('a device that belongs to no billing counter gives back without cash only, and says why', async () => {
  // With several cashiers a device needs a counter of its own; the only one here lists another
  // device.
  const receipt_printers = [{ counter_name: 'Bar', status: 1, device_ids: ['theirs'] }]
  const { realm, store } = openCounter({ settings: { global: { multiple_cashier: 1 } }, receipt_printers })
  realm.write((edit) => {
    // The drawer goes to the same counter, so this device has none to take cash from.
    edit.objects(cash_mgt)[0].counter_name = 'Bar'
    edit.create(order_detail, { order_id: 'ours', order_status: 2 })
    edit.create(order_billing, { order_id: 'ours', bill_total: 32, paid: 40, balance: -8 })
  })
  await settled()
  const give = (kind: 'cash' | 'offline') =>
    realm.write((edit) => giveBack(edit, store.getState(), 'ours', { amount: 8, kind }))
  // The refused attempt comes first on purpose: had it left anything behind, the bill below would
  // show more than one entry in given_back.
  expect(() => give('cash')).toThrow('No cash drawer')
  give('offline')
  // The balance goes from 32 - 40 = -8 to 0 once the 8 is given back.
  expect(realm.objects(order_billing).records[0]).toMatchObject({ balance: 0, given_back: [{ amount: 8 }] })
  // Neither the refused cash nor the offline refund may appear as a movement of the drawer.
  expect(realm.objects(cash_mgt_entry).records).toEqual([])
})

test('each guest is told of their own money, and no more of it once they have it, while another still owes', async () => {
  const { realm, store } = openCounter()
  // Both guests paid 10, which would give both payments the same id, so the guest's id replaces
  // it.
  const payments = ['x', 'y'].map((guest_id) => ({
    ...paid(10),
    payment_id: guest_id,
    guest_amounts: [{ guest_id, amount: 10 }],
  }))
  // Guest z has paid nothing, which keeps the whole bill at 30 - 20 = 10 owed throughout the test.
  const guests = ['x', 'y', 'z'].map((guest_id) => ({ guest_id, bill_total: 10, balance: guest_id === 'z' ? 10 : 0 }))
  realm.write((edit) => {
    edit.create(order_detail, { order_id: 'ours', order_status: 2 })
    edit.create(order_billing, { order_id: 'ours', bill_total: 30, paid: 20, balance: 10, payments, guests })
  })
  await settled()

  // Reads what x and y were given and have open, once from the bill as stored and once with the
  // guests' names taken off its refunds. Both readings must agree at every stage.
  const told = () => {
    const [bill] = realm.objects(order_billing).records
    // Bills from before guests were named read the same.
    const older = { ...bill, given_back: bill.given_back.map((given) => ({ ...given, guest_amounts: [] })) }
    const [now, before] = [bill, older].map((each) => ['x', 'y'].map((guest) => refundsOfGuest(guest, each)))
    expect(before).toEqual(now)
    return now.map(({ given, open }) => `${given} given, ${open} open`)
  }
  // Takes the amount off the guest's total and off the bill's alike, so that the bill stays the
  // sum of its guests: after the first void 5 + 10 + 10 = 25. The guest is given by place in the
  // list, 0 for x and 1 for y.
  const voidFor = (guest: number, amount: number) =>
    realm.write((edit) => {
      const [bill] = edit.objects(order_billing)
      for (const total of [bill, bill.guests[guest]]) total.bill_total! -= amount
    })
  // No guest is named here, so whose money it was has to follow from what is open: the 5 is x's,
  // the later 3 is y's.
  const give = (amount: number) =>
    realm.write((edit) => giveBack(edit, store.getState(), 'ours', { amount, kind: 'offline' }))

  // x has paid 10 for what now costs 5, so 5 is open.
  voidFor(0, 5)
  expect(told()).toEqual(['0 given, 5 open', '0 given, 0 open'])
  give(5)
  expect(told()).toEqual(['5 given, 0 open', '0 given, 0 open'])
  // y has paid 10 for 7, which opens 3; the 5 that x already has must not be offered again.
  voidFor(1, 3)
  expect(told()).toEqual(['5 given, 0 open', '0 given, 3 open'])
  give(3)
  expect(told()).toEqual(['5 given, 0 open', '3 given, 0 open'])
  // Billed 22, paid 20 and given back 8: 22 - 20 + 8 = 10, which is just what z owes.
  expect(realm.objects(order_billing).records[0].balance).toBe(10)
})
