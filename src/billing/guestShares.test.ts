import fc from 'fast-check'
import { expect, test } from 'vitest'
import { roundUptoN } from '../common/money'
import { isReceived, PaymentStatus } from '../common/orderStatus'
import {
  order_billing,
  order_billing_given_backSchema,
  order_billing_paymentsSchema,
  order_detail,
  rd,
  type Bill,
  type BillGuest,
  type Order,
} from '../database/schema'
import { isEqual } from '../database/schema/changes'
import { newRecord } from '../database/schema/records'
import { guestShare } from '../slips/bills/guestShare'
import { sum } from './amounts'
import { fixedCharge, percentCharge } from './fixtures'
import { refundDue, refundsOfGuest, refundsOfGuests, settledBy } from './refunds'
import { givenBack, isPaidAsWhole, paidWith, payersOf, soundSplit } from './splits'
import { openBalance, repriceOrder } from './storedBill'

const house = fc.record({
  at: fc.constantFrom(
    { country_code: 'MY', smallest: 0.01, base_roundoff: 0.05 },
    { country_code: 'ID', smallest: 100, base_roundoff: 100 },
  ),
  tax: fc.constantFrom(0, 6, 10),
  roundup: fc.boolean(),
  round_off_close: fc.constantFrom(0, 0, 7),
})
const dish = fc.record({
  price: fc.integer({ min: 20, max: 4999 }),
  /** By weight it costs fractions of a cent. */
  parts: fc.constantFrom(1, 1, 3),
  off: fc.constantFrom(0, 0, 35),
  /** The last one is nobody's. */
  seat: fc.nat(4),
})

interface Table {
  order: Order
  bill: Bill
}

/** What staff do; `choice` picks the guest, the payment, the dish or the amount. */
const moves = {
  pay: ({ order, bill }, choice) => {
    const share = pick(
      bill.guests.filter(({ balance }) => balance! > 0),
      choice,
    )
    return { order, bill: share ? paidBy(order, bill, share) : bill }
  },
  payForAll: ({ order, bill }, choice, coin) => {
    const due = Math.max(bill.balance!, 0)
    const amount = choice % 3 ? due : Math.min(due, (choice + 1) * coin)
    return { order, bill: amount ? paidForAll(bill, amount) : bill }
  },
  deletePayment: ({ order, bill }, choice) => {
    const deleted = pick(bill.payments.filter(isReceived), choice)
    const payments = bill.payments.map((each) => (each === deleted ? { ...each, status: PaymentStatus.Deleted } : each))
    return { order, bill: { ...bill, payments, paid: roundUptoN(bill.paid! - (deleted?.amount ?? 0)) } }
  },
  giveBack: ({ order, bill }) => ({ order, bill: refundDue(bill) ? withRefund(bill) : bill }),
  void: ({ order, bill }, choice) => {
    const items = order.items.toSpliced(choice % order.items.length, 1)
    return { order: items.length ? { ...order, items } : order, bill }
  },
  putBack: ({ order, bill }, choice, _, menu) => {
    const voided = pick(
      menu.filter(({ order_item_id }) => order.items.every((dish) => dish.order_item_id !== order_item_id)),
      choice,
    )
    return { order: voided ? { ...order, items: [...order.items, voided] } : order, bill }
  },
  discount: ({ order, bill }, choice) => ({
    order: { ...order, coupon_id: 'mm_discount', dtype: 'per', dvalue: choice * 4.9 },
    bill,
  }),
  topUp: ({ order, bill }, choice, coin) => ({
    order: { ...order, topup_id: 'mm_topup', tvalue: choice * 7.4 * coin },
    bill,
  }),
} satisfies Record<string, (table: Table, choice: number, coin: number, menu: Order['items']) => Table>

type Move = [kind: keyof typeof moves, choice: number]
const often = ['pay', 'pay', 'payForAll', 'giveBack', 'void'] as const
const move: fc.Arbitrary<Move> = fc.tuple(fc.constantFrom(...often, ...(Object.keys(moves) as Move[0][])), fc.nat(20))

const pick = <T>(list: readonly T[], choice: number): T | undefined => list[choice % list.length]

const counter = {
  at: { country_code: 'MY', smallest: 0.01, base_roundoff: 0.05 },
  tax: 6,
  roundup: false,
  round_off_close: 0,
}
const meal = (seat: number, price: number) => ({ price, parts: 1, off: 0, seat })
type House = typeof counter
type Dish = ReturnType<typeof meal>
type Evening = [House, Dish[], Move[]]

const meals = [meal(0, 550), meal(0, 800), meal(1, 850), meal(1, 1000)]
const eachPays: Move[] = [
  ['pay', 0],
  ['pay', 0],
]
const evenings: Record<string, Evening> = {
  'without the second dish, the first share and the total round apart': [counter, meals, [...eachPays, ['void', 1]]],
  'by the second void the total rounds otherwise than when money went back': [
    counter,
    meals,
    [
      ['pay', 0],
      ['pay', 0],
      ['void', 1],
      ['giveBack', 0],
      ['void', 2],
    ],
  ],
  'a discount leaves less than the first guest has paid, and then is halved': [
    counter,
    [meal(0, 4000), meal(1, 400)],
    [
      ['pay', 0],
      ['discount', 16],
      ['giveBack', 0],
      ['discount', 8],
    ],
  ],
  'the payment of the whole table is deleted after its refund': [
    counter,
    meals,
    [
      ['payForAll', 1],
      ['void', 1],
      ['giveBack', 0],
      ['deletePayment', 0],
      ['pay', 0],
      ['pay', 0],
    ],
  ],
  "money has gone back to the whole table before a guest's own": [
    counter,
    meals,
    [
      ['pay', 0],
      ['payForAll', 1],
      ['void', 3],
      ['giveBack', 0],
      ['void', 0],
      ['putBack', 1],
    ],
  ],
  'a top-up takes part of a refund, and then all of it': [
    counter,
    meals,
    [...eachPays, ['void', 1], ['topUp', 5], ['topUp', 20], ['payForAll', 1]],
  ],
}

/** Four guests have ordered; after each move the bill is priced anew. */
function serve({ at, tax, ...rounding }: House, dishes: readonly Dish[]) {
  const fees = [percentCharge('sst_tax', tax), fixedCharge('bag', at.smallest)]
  const restaurant = newRecord(rd, { ...at, ...rounding, fees } as object)
  const coin = rounding.round_off_close ? 0.01 : at.base_roundoff
  const items = dishes.map(({ price, parts, off }, place) => ({
    order_item_id: `${place}`,
    item_quantity: 1,
    item_price: (price * at.smallest) / parts,
    item_status: 1,
    item_discount: off ? { type: 'percent', value: off, qty: 1 } : null,
  }))
  const guests = [0, 1, 2, 3].map((seat) => ({
    guest_id: `${seat}`,
    items: items.filter((_, place) => dishes[place].seat === seat),
  }))
  const served = { order_type: 0, platform: 'corvana', country_code: at.country_code, items, guests }
  const order = newRecord(order_detail, served)
  const priced = ({ order, bill }: Table): Table => {
    const split = { ...order, guests: soundSplit(order, bill).guests }
    const now = repriceOrder(split, bill, restaurant, null)
    return { order: { ...split, ...now.order }, bill: { ...bill, ...now.bill } }
  }
  const bill = newRecord(order_billing, { paid: 0, savings: 0, earnings: 0, tax: 0 })
  return { coin, priced, menu: order.items, first: priced({ order, bill }) }
}

test('every card, slip and screen tells the same sums in whole coins, whatever happens to a split bill', () => {
  fc.assert(
    fc.property(
      house,
      fc.array(dish, { minLength: 2, maxLength: 7 }),
      fc.array(move, { maxLength: 9 }),
      (house, dishes, list) => {
        const { coin, priced, menu, first } = serve(house, dishes)
        let table = first
        const told = [tell(table), ...faultsOf(table, coin)]
        for (const [kind, choice] of list) {
          const before = table
          const moved = moves[kind](table, choice, coin, menu)
          table = priced(moved)
          const faults = [...faultsOf(table, coin), ...faultsOfMove(kind, before, moved.bill, table, coin)]
          if (!isEqual(amountsOf(priced(table).bill), amountsOf(table.bill)))
            faults.push('priced again, it is other sums')
          told.push(`${kind} ${choice}: ${tell(table)}`)
          if (faults.length) expect(faults, told.join('\n')).toEqual([])
        }
      },
    ),
    {
      seed: Number(process.env.SEED ?? 1),
      numRuns: Number(process.env.RUNS ?? 200),
      examples: Object.values(evenings),
    },
  )
})

test.each([
  ['has paid', []],
  ['has paid and got something back', [moves.void, moves.giveBack]],
])('who %s owes no coin, and gets none back, because the total rounds another way without the others', (_, before) => {
  const roundOffs = Array.from({ length: 40 }, (_, place) => {
    const others = meal(1, place % 2 ? 821 : 833)
    const own = before.length ? [meal(0, 425)] : []
    const { priced, first } = serve({ ...counter, tax: 6 }, [meal(0, 500 + (place >> 1)), ...own, others])
    const paid = priced({ ...first, bill: paidBy(first.order, first.bill, first.bill.guests[0]) })
    const { bill } = [...before, moves.void].reduce((table, move) => priced(move(table, 1)), paid)
    expect([bill.balance, roundUptoN(bill.paid! - givenBack(bill))]).toEqual([0, bill.bill_total])
    expect(sum(bill.fees, ({ fee }) => fee!)).toBeCloseTo(bill.bill_total!)
    return bill.fees.find(({ id }) => id === 'round_off')?.fee ?? 0
  })
  // Some would owe it, others get it back.
  expect([Math.min(...roundOffs) < -0.025, Math.max(...roundOffs) > 0.025]).toEqual([true, true])
})

test('whoever gets money back has the coin that rounding moves, and others have what was paid for them', () => {
  const { coin, priced, menu, first } = serve({ ...counter, tax: 16 }, [meal(0, 6200), meal(0, 1390), meal(1, 2290)])
  const played: Move[] = [
    ['pay', 0],
    ['payForAll', 1],
    ['void', 1],
  ]
  const { bill } = played.reduce((table, [kind, choice]) => priced(moves[kind](table, choice, coin, menu)), first)
  const shares = bill.guests.map(({ bill_total }) => bill_total!)
  expect(sum(shares, Number)).toBeCloseTo(bill.bill_total!)
  expect(shares[1]).toBe(first.bill.guests[1].bill_total)
})

test('a coin that was paid for the whole table on top of all shares goes back', () => {
  const { priced, first } = serve({ ...counter, tax: 0 }, [meal(0, 115)])
  const paid = priced({ ...first, bill: paidBy(first.order, first.bill, first.bill.guests[0]) })
  expect(priced({ ...paid, bill: paidForAll(paid.bill, 0.05) }).bill).toMatchObject({
    bill_total: 1.15,
    balance: -0.05,
  })
})

test('what a dish cost goes back to its guest, also if it is only a coin', () => {
  const { priced, first } = serve({ ...counter, tax: 0 }, [meal(0, 500), meal(0, 5), meal(1, 850)])
  let table = first
  for (const share of first.bill.guests) table = priced({ ...table, bill: paidBy(table.order, table.bill, share) })
  const { bill } = priced(moves.void(table, 1))
  expect(refundsOfGuest('0', bill).open).toBe(0.05)
})

function faultsOf({ order, bill }: Table, coin: number): string[] {
  const isNear = (one: number, other: number, most = 0.0015) => Math.abs(one - other) < most
  const isInCoins = (amount: number) => isNear(amount / coin, Math.round(amount / coin), 1e-5)
  const [due, back] = [Math.max(bill.balance!, 0), refundDue(bill)]
  const owed = sum(bill.guests, ({ balance }) => balance!)
  const nobodys = bill.bill_total! - sum(bill.guests, ({ bill_total }) => bill_total!)
  const isHeld = ({ order_item_id }: Order['items'][number]) =>
    order.guests.some(({ items }) => items.some((own) => own.order_item_id === order_item_id))
  const isPaidByGuests = !owed && !isPaidAsWhole(bill) && order.items.every(isHeld)
  const left = bill.bill_total! - bill.paid! + givenBack(bill)
  const cards = bill.guests.map((share) => ({ ...share, back: refundsOfGuest(share.guest_id, bill).open }))
  const refunds = sum(cards, (card) => card.back)
  const slips = cards.map(({ guest_id }) => guestShare(order as object, bill, guest_id!)!.bill)
  const kept = new Map(payersOf(bill).map((payer) => [payer.guest_id as string | null, payer.kept]))
  const rules = {
    'shares are whole coins': bill.guests.every(({ bill_total }) => isInCoins(bill_total!)),
    'a guest owes something or gets it back': cards.every((card) => !card.balance || !card.back),
    "as long as guests owe, their cards come to what is due, but for what is nobody's":
      !owed || isNear(owed, due) || (owed < due && nobodys > 0.001),
    'cards come to what goes back, unless the table has paid too much':
      isNear(refunds, back) || (isPaidAsWhole(bill) && !due && refunds < back),
    'once each guest has paid, the table owes something or gets it back': !isPaidByGuests || !due || !back,
    'what is due and goes back is what is left of the total': isNear(due - back, left, coin / 2 + 0.001),
    'each slip tells what the card tells': slips.every(
      ({ balance }, place) => balance === undefined || isNear(balance!, cards[place].balance! - cards[place].back),
    ),
    'each slip lists what its guest has paid': slips.every(
      ({ paid }, place) => paid! > 0 || !(kept.get(cards[place].guest_id)! > 0),
    ),
    'each slip adds up': slips.every(({ bill_total, payments, given_back, balance }) => {
      const [paid, given] = [payments, given_back].map((list) => sum<Amount>(list ?? [], ({ amount }) => amount ?? 0))
      return balance === undefined || isNear(bill_total! - paid + given, balance!)
    }),
  }
  return Object.entries(rules).flatMap(([rule, holds]) => (holds ? [] : rule))
}

function faultsOfMove(kind: Move[0], earlier: Table, written: Bill, table: Table, coin: number): string[] {
  const [{ bill: before }, { bill }] = [earlier, table]
  const owes = ({ balance }: BillGuest) => balance! > 0
  const hadPaid = before.guests.filter((share) => share.paid && !owes(share)).map(({ guest_id }) => guest_id)
  const isLess = ({ guest_id, open }: { guest_id: string | null; open: number }) =>
    refundsOfGuest(guest_id, bill).open < open - coin - 0.001 && countOf(guest_id, table) <= countOf(guest_id, earlier)
  const rules = {
    'a refund or a void asks nobody for more':
      (kind !== 'giveBack' && kind !== 'void') ||
      !bill.guests.some((share) => owes(share) && hadPaid.includes(share.guest_id)),
    'after a refund nothing goes back, and as much is due as before':
      kind !== 'giveBack' || (!refundDue(bill) && bill.balance === Math.max(before.balance!, 0)),
    'without a discount or top-up, what others have or pay takes nothing off a refund':
      !['pay', 'payForAll', 'putBack'].includes(kind) ||
      Boolean(table.order.coupon_id || table.order.topup_id) ||
      !refundsOfGuests(before).some(isLess),
    'it is told at once': kind !== 'giveBack' || openBalance(written, coin) === bill.balance,
    'as long as others owe, a payment changes no line':
      kind !== 'pay' || !bill.guests.some(owes) || isEqual(linesOf(bill, bill), linesOf(before, bill)),
  }
  return Object.entries(rules).flatMap(([rule, holds]) => (holds ? [] : rule))
}

const countOf = (guestId: string | null, { order }: Table) =>
  order.guests.find(({ guest_id }) => guest_id === guestId)?.items.length ?? 0

interface Amount {
  readonly amount?: number | null
}

/** Of those who are on the second bill too. */
const linesOf = ({ guests }: Bill, { guests: left }: Bill) =>
  guests
    .filter(({ guest_id }) => left.some((share) => share.guest_id === guest_id))
    .map(({ bill_total, fees }) => [bill_total, ...fees.map(({ fee }) => fee)])
const amountsOf = ({ balance, guests }: Bill) => [balance, ...guests.map((share) => [share.bill_total, share.balance])]

const tell = ({ bill }: Table) =>
  `${bill.bill_total} in all, ${bill.paid} paid, ${givenBack(bill)} given back, ${bill.balance} due; ` +
  bill.guests.map(({ guest_id, bill_total, balance }) => `${guest_id} has ${bill_total}, owes ${balance}`).join('; ')

function withRefund(bill: Bill): Bill {
  const guest_amounts = refundsOfGuests(bill).flatMap(({ guest_id, open }) => (open ? { guest_id, amount: open } : []))
  const refund = newRecord(order_billing_given_backSchema, { amount: refundDue(bill), guest_amounts })
  const paid_guests = [...bill.paid_guests, ...settledBy(`${bill.given_back.length}`, bill)]
  return { ...bill, given_back: [...bill.given_back, refund], paid_guests }
}

function paidForAll(bill: Bill, amount: number): Bill {
  const payment = newRecord(order_billing_paymentsSchema, { payment_id: `${bill.payments.length}`, status: 1, amount })
  const guests = bill.guests.map((share) => paidWith(share, payment))
  return { ...bill, payments: [...bill.payments, payment], paid: roundUptoN(bill.paid! + amount), guests }
}

function paidBy(order: Order, bill: Bill, due: BillGuest): Bill {
  const { guest_id } = due
  const guest = order.guests.find((each) => each.guest_id === guest_id)!
  const amount = due.balance!
  const payment = newRecord(order_billing_paymentsSchema, {
    payment_id: `${bill.payments.length}`,
    status: 1,
    amount,
    guest_amounts: [{ guest_id, amount }],
  })
  const share = { ...paidWith(due, payment), paid: roundUptoN(due.paid! + amount) }
  return {
    ...bill,
    payments: [...bill.payments, payment],
    paid: roundUptoN(bill.paid! + amount),
    paid_guests: [...bill.paid_guests, { payment_id: payment.payment_id, guest, share }],
    guests: bill.guests.map((each) => (each === due ? share : each)),
  }
}
