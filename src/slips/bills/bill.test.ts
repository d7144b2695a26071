/*
 * Checks bills at two stages: rawBill reads the rows of generateBillReceipt before they are laid
 * out, and print takes a whole request through to the text of its slips. The cases cover payments,
 * dishes, platform fees, split bills, refunds, merged orders, the payment code and the older
 * layout. Tests override a few fields of shared fixtures, so an expected amount that a test
 * doesn't set itself comes from those fixtures.
 */
import { describe, expect, test } from 'vitest'
import { bill, order, print, restaurantWith, textOf } from '../fixtures'
import type { SlipRestaurant } from '../printSettings'
import type { SlipBill, SlipOrder } from '../slipInputs'
import { generateBillReceipt } from './bill'
import { mergeReceiptData } from './mergeBills'

const house = restaurantWith({ uname: 1 })
const table7: SlipOrder = { ...order, allergic_items: ['Nuts'] }
/**
 * The arguments override the bill, the order at table 7 and the restaurant, in this sequence.
 * `raw` is true, so amounts are still numbers here.
 */
const rawBill = (changes: Partial<SlipBill>, of: Partial<SlipOrder> = {}, at: SlipRestaurant = house) =>
  generateBillReceipt({ ...table7, ...of }, at, { ...bill, ...changes }, true)
const rowsOf = ({ order }: ReturnType<typeof rawBill>) => order.bill.map(({ name, value }) => `${name}: ${value}`)

describe('how a bill was paid', () => {
  // 50 collected less 7.5 returned is 42.5, the amount that paymentRows takes as paid. The blank
  // transaction ID must not give a row.
  const cash = {
    status: 1,
    payment_channel: 'cash',
    collected_amt: 50,
    returned_amt: 7.5,
    transaction_id: ' ',
  }
  const card = { status: 1, payment_channel: 'offline_visa', amount: 10, transaction_id: ' A1 ' }
  const wallet = { status: 1, payment_channel: 'grabpay', amount: 5 }
  const bank = { status: 1, payment_channel: 'fpx_mb2u', amount: 4 }
  const recorded = { status: 1, payment_channel: 'offline_boost', amount: 3, transaction_id: 'B2' }
  const failed = { ...cash, status: 2 }
  // Without fees the first row is the total, and the last tells what is still due. Cutting off
  // both leaves the rows about payment.
  const paymentRows = (payments: SlipBill['payments'], of?: Partial<SlipOrder>, paid = 42.5) =>
    rowsOf(rawBill({ fees: [], payments, paid, balance: 0 }, of)).slice(1, -1)

  test('stands in groups, the successful payments of one kind together', () => {
    expect(paymentRows([cash, failed])).toEqual(['Cash Received: 50', 'Cash Returned: 7.5'])
    // The two Visa payments of 10 become one of 20, with their IDs trimmed and joined. The groups
    // follow an order of their own: the bank payment is given last but printed first.
    expect(paymentRows([recorded, card, { ...card, transaction_id: 'C3' }, bank])).toEqual([
      'Payment Mode: FPX - Maybank',
      'Amount Paid: 4',
      'Payment Mode: Boost',
      'Amount Paid: 3',
      'Transaction ID: B2',
      'Payment Mode: Visa Card',
      'Amount Paid: 20',
      'Transaction ID: A1, C3',
    ])
  })

  test('leaves out what a delivery platform collected', () => {
    expect(paymentRows([wallet])).toEqual(['Payment Mode: Grab Pay', 'Amount Paid: 5'])
    // The three rows are the card's mode, amount and transaction ID, so nothing is left of the
    // wallet payment. The same amount taken on a terminal stays, even for a platform order.
    expect(paymentRows([wallet, card], { platform: 'grab' })).toHaveLength(3)
    const onTerminal = { ...wallet, payment_channel: 'pine-labs-pos-channel' }
    expect(paymentRows([wallet, onTerminal], { platform: 'grab' })).toContain('Amount Paid: 5')
  })

  // A negative balance means that too much was paid, which still counts as paid.
  test.each([
    [32.5, '* UNPAID *'],
    [0, '* PAID *'],
    [-2, '* PAID *'],
  ])('with %d open is marked %s', (balance, mark) => {
    const [record] = print(house, 1, { bills: [{ ...bill, payments: [card], paid: 10, balance }] })
    expect(textOf(record)).toContain(mark)
  })

  test('is one word without payments', () => {
    // `paid` decides here: at 0 the cash payment isn't detailed, although it is in the list.
    expect(paymentRows([cash], {}, 0)).toEqual(['payment_mode: paid'])
    expect(rowsOf(rawBill({ balance: 42.5 })).slice(-2)).toEqual(['payment_mode: unpaid', 'Amount to be Paid: 42.5'])
    // Below zero the last row keeps its sign and changes its name from an amount to pay to one to
    // refund.
    expect(rowsOf(rawBill({ balance: -2 })).slice(-2)).toEqual(['payment_mode: paid', 'Amount to Refund: -2'])
  })
})

test('puts equal dishes but no fish together for guests in the house, and lists those of a delivery one by one', () => {
  const items = [order.items![1], order.items![1]]
  const quantities = (of: Partial<SlipOrder>) =>
    rawBill({}, { items, ...of }).order.items.map(({ qty, amount }) => [qty, amount])
  // Two lines of 2 pieces at 6.4 become one of 4 at 12.8.
  expect(quantities({})).toEqual([[4, 12.8]])
  expect(quantities({ order_type: 1 })).toEqual([
    [2, 6.4],
    [2, 6.4],
  ])
  // Prices of 45 and 46 keep the same dish on two lines, as one line couldn't show both.
  const atDaysPrice = items.map((item, place) => ({ ...item, item_price: 45 + place }))
  expect(quantities({ items: atDaysPrice })).toHaveLength(2)
  const fish = { item_name: 'Siakap', item_quantity: 600, unit: 'gm' }
  const withFish = rawBill({}, { items: [...items, fish, { ...fish, item_quantity: 800 }] })
  expect(withFish.order.items.map(({ qty }) => qty)).toEqual([4, 600, 800])
  // The pieces count 2 + 2, and each fish counts as one whatever it weighs, which makes 6.
  expect(withFish.body.no_of_items).toBe('6')
})

test('what a platform keeps stands below the total that its guests paid', () => {
  const fees = [
    { id: 'item_total', fee_name: 'Item Total', fee: 20 },
    { id: 'platform_commision', fee_name: 'Commission', fee: -3 },
  ]
  const rowsAt = (platform: string, subtotal?: number) =>
    rowsOf(rawBill({ fees, subtotal, bill_total: 20 }, { platform, order_by: 'auto' }))
  // The commission of -3 comes after the total, which therefore stays 20. The item total gets a
  // row of its own just where the bill also brings a subtotal.
  expect(rowsAt('grab').slice(0, 3)).toEqual(['Sub-Total: 20', 'total: 20', 'Commission: -3'])
  expect(rowsAt('foodpanda', 20).slice(0, 4)).toEqual([
    'Item Total: 20',
    'Sub-Total: 20',
    'total: 20',
    'Commission: -3',
  ])
  // The bill's total tells whether a discount is already in it. With 20 of dishes and 5 off, a
  // total of 15 includes it, so it stands above; a total of 20 doesn't, so it stands below.
  const discounted = [fees[0], { id: 'coupon_discount', fee_name: 'Discount', fee: -5 }]
  const endOf = (bill_total: number) =>
    rowsOf(rawBill({ fees: discounted, bill_total }, { platform: 'grab', order_by: 'auto' })).slice(1, 3)
  expect([15, 20].map(endOf)).toEqual([
    ['Discount: -5', 'total: 15'],
    ['total: 20', 'Discount: -5'],
  ])
})

describe('one guest of a split bill', () => {
  // `gone` matches no dish of the order, as after a dish was removed, and must not break the slip.
  const guests = [
    {
      guest_id: 'g1',
      guest_name: 'Ben',
      items: [{ order_item_id: 'i2', item_quantity: 1 }, { order_item_id: 'gone' }],
    },
  ]
  const share = {
    guest_id: 'g1',
    fees: [{ id: 'item_total', fee: 3.2 }],
    bill_total: 3.2,
    balance: 0,
    paid: 3.2,
    payment_ids: ['p1'],
  }
  // One payment of 30 may cover several guests; `guest_amounts` says that 3.2 of it was for g1.
  const payment = {
    payment_id: 'p1',
    status: 1,
    payment_channel: 'grabpay',
    amount: 30,
    guest_amounts: [{ guest_id: 'g1', amount: 3.2 }],
  }
  // The second payment isn't among the share's `payment_ids`, so it must not add to what g1 paid.
  const split = { ...bill, guests: [share], payments: [payment, { ...payment, payment_id: 'p2' }] }

  test('pays for what they had', () => {
    const text = textOf(print(house, 1, { order: { ...order, guests }, bills: [split], guestId: 'g1' })[0])
    for (const line of ['INVOICE NO: #KK0305 (BEN)', '1|TEH TARIK|3.20', 'AMOUNT PAID: |RM 3.20']) {
      expect(text).toContain(line)
    }
    expect(text).not.toContain('NASI')
  })

  test('reads what was taken off their own portion of a dish', () => {
    // Each seat has one of the two portions of i1, so each reads half of what was taken off that
    // dish.
    const seats = ['g1', 'g2'].map((guest_id) => ({ guest_id, items: [{ order_item_id: 'i1', item_quantity: 1 }] }))
    const shares = seats.map(({ guest_id }) => ({ ...share, guest_id }))
    const of = { order: { ...order, guests: seats }, bills: [{ ...split, guests: shares }] }
    for (const { guest_id } of seats) {
      expect(textOf(print(house, 1, { ...of, guestId: guest_id })[0])).toContain('ITEM DISCOUNT: RM 1.00')
    }
  })

  test('reads what they get back for a dish that was taken off, while others still owe their shares', () => {
    // g1 paid 3.2 for a share that has dropped to 2, so 1.20 goes back even though the share's
    // balance is 0.
    const shares = [
      { ...share, bill_total: 2 },
      { ...share, guest_id: 'g2', balance: 3.2, payment_ids: [] },
    ]
    const open = { ...split, balance: 5, payments: [payment], guests: shares }
    const linesFor = (guestId?: string) => {
      const text = textOf(print(house, 1, { order: { ...order, guests }, bills: [open], guestId })[0])
      return text.match(/\* \w+ \*|AMOUNT TO .*RM [-\d.]+/g)
    }
    expect(linesFor('g1')).toEqual(['* PAID *', 'AMOUNT TO REFUND: |RM -1.20'])
    // The whole bill names the refund and the open 5.00 in separate rows. Netting them would hide
    // that one guest gets money while another owes it.
    expect(linesFor()).toEqual(['* UNPAID *', 'AMOUNT TO REFUND: |RM -1.20', 'AMOUNT TO BE PAID: |RM 5.00'])
  })

  test('reads their part of what somebody has paid for the whole table', () => {
    // An empty `guest_amounts` means that the payment was for the whole table. The guest then
    // reads their own 3.20 as received and nothing as returned, not the 50 and 20 of the table.
    const ofTable = { ...payment, payment_channel: 'cash', amount: 30, collected_amt: 50, returned_amt: 20 }
    const paid = { ...split, balance: 0, payments: [{ ...ofTable, guest_amounts: [] }] }
    const text = textOf(print(house, 1, { order: { ...order, guests }, bills: [paid], guestId: 'g1' })[0])
    expect(text.match(/CASH .*RM [\d.]+/g)).toEqual(['CASH RECEIVED: |RM 3.20', 'CASH RETURNED: |RM 0.00'])
  })

  test('reads as unpaid after a part payment of the whole bill', () => {
    // With 2 still open, nobody can say whose share the part payment covered, so g1's slip shows
    // no amount paid.
    const open = { ...split, balance: 2, payments: [{ ...payment, guest_amounts: [] }] }
    const text = textOf(print(house, 1, { order: { ...order, guests }, bills: [open], guestId: 'g1' })[0])
    expect(text).toContain('UNPAID')
    expect(text).not.toContain('AMOUNT PAID')
  })

  test("gets nothing when the bill isn't split", () => {
    expect(print(house, 1, { order: { ...order, guests }, guestId: 'g1' })).toEqual([])
  })
})

test('what guests have got back stands on every kind of bill, which adds up with it', () => {
  const guests = [{ guest_id: 'g1', items: [{ order_item_id: 'i2', item_quantity: 1 }] }]
  // 50 collected less 9.65 returned leaves 40.35 paid. After 5.65 is given back, 34.70 remains,
  // which is the total.
  const cash = { payment_id: 'p1', status: 1, payment_channel: 'cash', amount: 40.35, collected_amt: 50 }
  const share = { guest_id: 'g1', fees: bill.fees, bill_total: 34.7, paid: 40.35, balance: 0, payment_ids: ['p1'] }
  const refunded = {
    ...bill,
    ...share,
    payments: [{ ...cash, returned_amt: 9.65, guest_amounts: [{ guest_id: 'g1', amount: 40.35 }] }],
    guests: [share],
    given_back: [{ id: '1', amount: 5.65, kind: 'cash' }],
  }
  const other = { ...bill, order_id: 'o2', bill_total: 10, paid: 10, balance: 0 }
  const own = { order: { ...order, guests }, bills: [refunded] }
  // Other servers mark the order alone.
  const marked = { order: { ...own.order, is_refunded: 1 }, bills: [{ ...refunded, balance: -5.65, given_back: [] }] }
  // The same refund as a whole bill and as a guest's share, first listed in `given_back`, then
  // known just from the order's mark and a balance of -5.65, and last in a bill merged with
  // another order.
  const forms = [
    own,
    { ...own, guestId: 'g1' },
    marked,
    { ...marked, guestId: 'g1' },
    {
      order: [{ ...order, order_id: 'o2' }, own.order],
      bills: [{ ...other, payments: [{ ...cash, amount: 10, collected_amt: 10 }] }, refunded],
    },
  ]
  for (const form of forms) {
    for (const response_format of [0, 1]) {
      for (const print_bahasa of [0, 1]) {
        const text = textOf(print(restaurantWith({ response_format, print_bahasa }), 1, form)[0])
        // The slip has to end with these five amounts in this order. The pattern skips minus
        // signs, so returned and given are positive and are subtracted below.
        const [total, received, returned, given, due] = text
          .match(/\d+\.\d\d/g)!
          .slice(-5)
          .map(Number)
        // For the merged form this is 60 - 9.65 - 5.65 = 44.70, the sum of the totals 10 and
        // 34.70.
        expect(received - returned - given, text).toBeCloseTo(total)
        expect([given, due]).toEqual([5.65, 0])
        expect(text).toMatch(print_bahasa ? /Refund Diberikan/i : /Refund Given/i)
      }
    }
  }
})

describe('one bill for several orders', () => {
  test('adds up what is equal and stays unpaid while one order is', () => {
    const second = {
      ...order,
      order_id: 'o2',
      order_no: 'kk0306',
      order_seq: '13',
      table_no: '',
      name: 'Ben',
      items: order.items!.slice(0, 2),
    }
    const paid = { ...bill, order_id: 'o2', fees: bill.fees!.slice(0, 2), bill_total: 35.4, balance: 0 }
    // The bills come in the opposite order to the orders, so they have to be matched by
    // `order_id`.
    const merged = print(house, 1, { order: [order, second], bills: [paid, bill] })
    expect(merged).toHaveLength(1)
    const text = textOf(merged[0])
    // The second order has no table number, and the line break after `7` proves that no empty
    // entry follows it. The totals 109.90 and 35.40 make 145.30, of which the unpaid order's
    // 109.90 is open.
    for (const line of [
      '* UNPAID *',
      'ORDER NO: #12, 13',
      'INVOICE NO: #KK0305, #KK0306',
      'NUMBER OF ITEMS: 7, 4',
      'TABLE NO: 7\n',
      'AIDA, BEN',
      '4|NASI LEMAK AYAM BEREMPAH|58.00',
      'ITEM DISCOUNT: RM 4.00',
      '\nDISCOUNT: |RM -20.00',
      'TOTAL: |RM 145.30',
      'TO BE PAID: |RM 109.90',
    ]) {
      expect(text).toContain(line)
    }
    expect(() => print(house, 1, { order: [order, second], bills: [bill] })).toThrow('Order o2 has no bill')
    expect(print(house, 4, { order: [order, second], bills: [paid, bill], batch: 1 })).toEqual([])
  })

  // One unpaid order makes the whole bill unpaid. Two paid ones share a mark, while two unpaid
  // ones keep a mark each.
  test.each([
    ['unpaid', 'paid', ['unpaid']],
    ['paid', 'unpaid', ['unpaid']],
    ['paid', 'paid', ['paid']],
    ['unpaid', 'unpaid', ['unpaid', 'unpaid']],
  ])('%s and %s', (one, other, marks) => {
    const paidBy = { paid: 0, unpaid: 5 }
    const [first, next] = [one, other].map((word) => rawBill({ balance: paidBy[word as 'paid'] }))
    const rows = mergeReceiptData(first, next, house).order.bill
    expect(rows.filter(({ name }) => name === 'payment_mode').map(({ value }) => value)).toEqual(marks)
  })

  test('puts what only a later order has above the total, or above what is to be paid', () => {
    const payments = [{ status: 1, amount: 9.9, payment_channel: 'offline_visa' }]
    const first = rawBill({ fees: bill.fees!.slice(0, 1) })
    const next = rawBill({ fees: bill.fees!.slice(0, 2), payments, paid: 9.9, balance: 100 })
    // The later order's coupon goes in before the total and its payment before the amount to be
    // paid; appended at the end, they would stand below the sums they belong to.
    expect(mergeReceiptData(first, next, house).order.bill.map(({ name }) => name)).toEqual([
      'Sub-Total',
      'Coupon Discount',
      'total',
      'payment_mode',
      'Payment Mode',
      'Amount Paid',
      'Amount to be Paid',
    ])
  })

  test('adds what each bill shows to the cent, and names all ways to pay and their transactions', () => {
    // Each bill shows a tax of 2.83, so the merged one has to show 5.66. Adding the unrounded
    // 2.826 twice would give 5.65.
    const fees = [{ id: 'tax', fee_name: 'Tax', fee: 2.826 }]
    const card = (transaction_id: string, payment_channel: string) => {
      const payments = [{ status: 1, amount: 15.01, payment_channel, transaction_id }]
      return rawBill({ fees, bill_total: 15.01, paid: 15.01, balance: 0, payments })
    }
    const rows = rowsOf(mergeReceiptData(card('A1', 'offline_visa'), card('B2', 'offline_mastercard'), house))
    expect(rows.slice(0, 5)).toEqual([
      'Tax: 5.66',
      'total: 30.02',
      'Payment Mode: Visa Card, Master Card',
      'Amount Paid: 30.02',
      'Transaction ID: A1, B2',
    ])
  })

  test('keeps apart what was paid in each way, and names each once', () => {
    const payments = [
      { status: 1, amount: 5, payment_channel: 'offline_mastercard', transaction_id: 'A1' },
      { status: 1, amount: 20, payment_channel: 'offline_visa' },
    ]
    // Merged with itself, the bill doubles 5 and 20 within their own groups, to 10 and 40, and the
    // transaction ID that both share is printed once.
    const bill = rawBill({ fees: [], paid: 25, payments })
    expect(rowsOf(mergeReceiptData(bill, bill, house)).slice(1, 6)).toEqual([
      'Payment Mode: Master Card',
      'Amount Paid: 10',
      'Transaction ID: A1',
      'Payment Mode: Visa Card',
      'Amount Paid: 40',
    ])
  })
})

describe('the code to pay at the table', () => {
  const global = { enable_qr_on_print: 1 }
  // The code has to be the very end of the slip, so anything printed after it also fails the test.
  const hasCode = (changes: object = {}, at: object = {}, printType = 1) => {
    const [record] = print({ ...restaurantWith({}, { global }), ...at }, printType, {
      order: { ...order, ...changes },
      batch: 1,
    })
    return textOf(record).endsWith('qrTitle Scan To Pay Now <lbc>\nqrString https://guests/payments/o1?qr=true <sbc>')
  }
  const blocked = (...methods: string[]) => ({
    block_pmt: methods.map((payment_method) => ({ payment_method })),
  })

  test('stands on bills that a guest can pay online', () => {
    // With two ways to pay blocked one is left, and the code stays; it goes once net banking is
    // blocked as well.
    expect([hasCode(), hasCode({}, blocked('Wallet', 'Card'))]).toEqual([true, true])
    const others = [hasCode({ order_type: 1 }), hasCode({ platform: 'grab' }), hasCode({}, {}, 2)]
    expect([...others, hasCode({}, blocked('Wallet', 'Card', 'net-banking'))]).not.toContain(true)
  })
})

test('comes out at the till that asked, sized and styled as the restaurant wants', () => {
  // Both entries name the same till, but the slip goes to the address of the one with status 1.
  const receipt_printers = [
    { status: 6, device_ids: ['till-2'] },
    { status: 1, device_ids: ['till-2'], printer_ip: '10.0.0.8:9100' },
  ]
  const settings = {
    slip_font: { bill: 'm' },
    show_logo: 1,
    header: { custom: ['Kopi & Co'] },
    split_addon_variant: 1,
  }
  const at = restaurantWith(settings, { global: { multiple_cashier: 1, partnership: 'boost' } })
  const text = textOf(print({ ...at, receipt_printers, print_logo: 'logo.png', country: 'Indonesia' }, 1)[0])
  expect(text.split('\n').slice(0, 3)).toEqual([
    'to 10.0.0.8:9100',
    '_img_ https://images/logo.png <mnl>',
    'KOPI & CO <mbc>',
  ])
  // The amount has a decimal comma because the country is Indonesia, while the currency stays that
  // of the restaurant.
  for (const part of [
    'ORDER NO: #12 <lbc>',
    'ADDON: 1X EGG| <mnl>\n|       3X SATAY|',
    '|RM 109,9 <mnl>',
    '_boostimg_ ',
  ]) {
    expect(text).toContain(part)
  }
})

test('goes to the old layouts under their own names', () => {
  const at = restaurantWith({ response_format: 0, uname: 1, pmt_mode_in_body: 1 })
  const card = { status: 1, amount: 5000, payment_channel: 'offline_visa', transaction_id: '1234' }
  const [record] = print({ ...at, country: 'ID' }, 1, { bills: [{ ...bill, paid: 5000, payments: [card] }] })
  expect(record).toMatchObject({
    type: 'receipt',
    printerName: '10.0.0.1:9100',
    body: {
      Table: '7',
      Date: '2024-03-05 07:40 PM',
      uname: 'Aida',
      Payment_Type: 'Visa Card',
      Order_seq: '12',
    },
    order: {
      currency: 'RM',
      bill: [
        { name: 'Subtotal', value: '109,9' },
        { name: 'Coupon Discount', value: '-10' },
        {},
        {},
        { name: 'Total Payable', value: '109,9' },
        { name: 'Payment Mode', value: 'Visa Card' },
        { name: 'Amount Paid', value: '5.000' },
        { name: 'Transaction ID', value: '1234' },
        {},
      ],
    },
  })
  expect(print(at, 1)[0]).toMatchObject({
    order: { bill: expect.arrayContaining([{ name: 'Payment Mode', value: 'Unpaid' }]) },
  })
})
