import fc from 'fast-check'
import { expect, test } from 'vitest'
import { roundUptoN } from '../common/money'
import { isPaidExactly } from '../common/orderStatus'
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
import { newRecord } from '../database/schema/records'
import { sum } from './amounts'
import { fixedCharge, percentCharge } from './fixtures'
import { refundDue, refundsOfGuests } from './refunds'
import { givenBack, paidWith, payerOf, soundSplit } from './splits'
import { repriceOrder } from './storedBill'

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
  price: fc.integer({ min: 1, max: 4999 }),
  /** By weight it costs fractions of a cent. */
  parts: fc.constantFrom(1, 1, 3),
  off: fc.constantFrom(0, 0, 35),
  seat: fc.nat(3),
})
const moves = ['pay', 'pay', 'payForAll', 'payForAll', 'void', 'void', 'discount', 'topUp', 'giveBack'] as const
const move = fc.tuple(fc.constantFrom(...moves), fc.nat(20))

const counter = {
  at: { country_code: 'MY', smallest: 0.01, base_roundoff: 0.05 },
  tax: 6,
  roundup: false,
  round_off_close: 0,
}
const meal = (seat: number, price: number) => ({ price, parts: 1, off: 0, seat })
type Evening = [typeof counter, ReturnType<typeof meal>[], [(typeof moves)[number], number][]]

/** Without the second dish, the first guest's share and the total round apart. */
const voidOfPaid: Evening = [
  counter,
  [meal(0, 550), meal(0, 800), meal(1, 1200)],
  [
    ['pay', 0],
    ['pay', 0],
    ['void', 1],
  ],
]
/** By the second void the total rounds otherwise than when the first guest got money back. */
const voidAfterRefund: Evening = [
  counter,
  [meal(0, 550), meal(0, 800), meal(1, 850), meal(1, 1000)],
  [
    ['pay', 0],
    ['pay', 0],
    ['void', 1],
    ['giveBack', 0],
    ['void', 2],
  ],
]
/** The discount leaves less than the first guest has paid, and then is halved. */
const discountAfterRefund: Evening = [
  counter,
  [meal(0, 4000), meal(1, 400)],
  [
    ['pay', 0],
    ['discount', 20],
    ['giveBack', 0],
    ['discount', 10],
  ],
]

test('guests are asked for whole coins, and together for what the bill comes to, whatever happens meanwhile', () => {
  const dishes = fc.array(dish, { minLength: 2, maxLength: 7 })
  fc.assert(
    fc.property(house, dishes, fc.array(move, { maxLength: 8 }), ({ at, tax, ...rounding }, dishes, moves) => {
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
      let order: Order = newRecord(order_detail, served)
      let bill: Bill = newRecord(order_billing, { paid: 0, savings: 0, earnings: 0, tax: 0 })

      for (const [kind, choice] of [['serve', 0] as const, ...moves]) {
        const before = bill.guests
        const owing = before.filter((share) => share.balance! > 0)
        if (kind === 'pay' && owing.length) bill = paidBy(order, bill, owing[choice % owing.length].guest_id!)
        if (kind === 'payForAll' && bill.balance! > 0) {
          bill = paidForAll(bill, choice % 2 ? bill.balance! : Math.min(bill.balance!, (choice + 1) * coin))
        }
        if (kind === 'giveBack') bill = withRefund(bill)
        if (kind === 'void') order = { ...order, items: order.items.toSpliced(choice % items.length, 1) }
        if (kind === 'discount') order = { ...order, coupon_id: 'mm_discount', dtype: 'per', dvalue: choice * 2 }
        if (kind === 'topUp') order = { ...order, topup_id: 'mm_topup', tvalue: choice * 37 * at.smallest }
        order = { ...order, guests: soundSplit(order, bill).guests }
        const priced = repriceOrder(order, bill, restaurant, null)
        order = { ...order, ...priced.order }
        bill = { ...bill, ...priced.bill }

        const [total, balance] = [bill.bill_total!, bill.balance!]
        const shares = bill.guests.map(({ bill_total }) => bill_total!)
        const told = `${kind}: ${shares.join(' + ')} of ${total}, ${balance} due`
        for (const share of shares) expect(Math.abs(share / coin - Math.round(share / coin)), told).toBeLessThan(1e-5)
        if (kind === 'pay' && owing.length) expect(bill.guests.map(amountsOf), told).toEqual(before.map(amountsOf))
        const owesCoin = bill.guests.filter(({ paid, balance }) => paid! > 0 && balance! > 0 && balance! <= coin)
        expect(owesCoin, told).toEqual([])
        const owed = sum(bill.guests, (share) => (isPaidExactly(share) ? 0 : share.balance!))
        const back = sum(refundsOfGuests(bill), ({ open }) => open)
        const isByGuests = bill.payments.every(payerOf) && bill.guests.every(({ payment_ids }) => payment_ids.length)
        if (isByGuests) expect(back, told).toBeCloseTo(refundDue(bill), 3)
        if (owed > 0)
          expect([sum(shares, Number), owed], told).toEqual([total, balance].map((amount) => expect.closeTo(amount, 3)))
        else {
          const left = roundUptoN(total - bill.paid! + givenBack(bill))
          // Voids round the total anew, but no share that has been paid: a coin that this adds or takes is nobody's.
          const nobodys = bill.payments.every(payerOf) ? coin : 0
          expect(Math.abs(balance - left), told).toBeLessThan(nobodys + 0.001)
          expect(refundDue(bill), told).toBeCloseTo(Math.max(-balance, 0), 3)
        }
      }
    }),
    { seed: Number(process.env.SEED ?? 1), numRuns: 150, examples: [voidOfPaid, voidAfterRefund, discountAfterRefund] },
  )
})

const amountsOf = ({ bill_total, fees }: BillGuest) => [bill_total, ...fees.map(({ fee }) => fee)]

function withRefund(bill: Bill): Bill {
  const guest_amounts = refundsOfGuests(bill).map(({ guest_id, open }) => ({ guest_id, amount: open }))
  const refund = newRecord(order_billing_given_backSchema, { amount: refundDue(bill), guest_amounts })
  return { ...bill, given_back: [...bill.given_back, refund] }
}

function paidForAll(bill: Bill, amount: number): Bill {
  const payment = newRecord(order_billing_paymentsSchema, { payment_id: `${bill.payments.length}`, status: 1, amount })
  const guests = bill.guests.map((share) => paidWith(share, payment))
  return { ...bill, payments: [...bill.payments, payment], paid: bill.paid! + amount, guests }
}

function paidBy(order: Order, bill: Bill, id: string): Bill {
  const guest = order.guests.find(({ guest_id }) => guest_id === id)!
  const due = bill.guests.find(({ guest_id }) => guest_id === id)!
  const amount = due.balance!
  const payment = newRecord(order_billing_paymentsSchema, {
    payment_id: `payment ${bill.payments.length}`,
    status: 1,
    amount,
    guest_amounts: [{ guest_id: id, amount }],
  })
  const share = paidWith(due, payment)
  return {
    ...bill,
    payments: [...bill.payments, payment],
    paid: bill.paid! + amount,
    paid_guests: [...bill.paid_guests, { payment_id: payment.payment_id, guest, share }],
    guests: bill.guests.map((each) => (each === due ? share : each)),
  }
}
