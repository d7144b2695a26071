import { roundUptoN } from '../common/money'
import { isDeclined, isOff, isReceived } from '../common/orderStatus'
import type { Bill, BillFeeLine, BillGuest, Discount, Order, OrderItem, Restaurant } from '../database/schema'
import { billAmount } from './amounts'
import type { FeeLine } from './feeLines'
import { discountFor, updateBillGuestsAfterSave } from './guestShares'
import { calculateOfflineOrderBill2, type ItemCalculationDtoImpl } from './index'
import { termsOf } from './presets'
import { stillPutOff } from './refunds'
import { coinOf, withRoundOff } from './roundOff'
import { endedByWhole, isPaidBarRounding, overpaidByGuests, soundSplit, sumOfTable } from './splits'

/** What a new calculation changes on an order's stored bill and on the order. */
export interface Repriced {
  bill: Pick<Bill, 'fees' | 'item_total' | 'bill_total' | 'balance' | 'guests' | 'put_off'>
  order: Pick<Order, 'item_info' | 'items'>
}

/**
 * Prices an order again as it now stands. Whoever changes an order does this, and so does sync when changes of two
 * devices have met. What has been paid is only read.
 */
export function repriceOrder(order: Order, bill: Bill, restaurant: Restaurant, coupon: Discount | null): Repriced {
  // A cancelled order owes nothing. Its top-up stays on it, for when it runs again.
  const charged = isOff(order) ? { ...order, topup_id: null } : order
  const result = calculateOfflineOrderBill2(charged, restaurant, termsOf(order, bill, coupon), bill)
  const priced = {
    fees: storedFees(result.fees),
    item_total: result.fees.find(({ id }) => id === 'item_total')?.value ?? bill.item_total,
    // What cash-back has paid for is no money that could go back.
    bill_total: Math.max(result.bill_total, 0),
  }
  const items = withDiscountAmounts(order.items, result.item_info)
  const coin = coinOf(restaurant, order.order_type)
  const guests = guestShares({ ...bill, ...priced }, { ...order, items }, restaurant)
  const totals = { ...priced, ...withoutCoinOfNobody({ ...bill, ...priced, guests }, coin) }
  const balance = openBalance({ ...bill, ...totals, guests }, coin)
  const put_off = stillPutOff({ ...bill, guests, balance })
  return {
    bill: { ...totals, guests, balance, put_off },
    order: { item_info: result.item_info, items },
  }
}

/** Nobody owes the coin by which the total rounds another way than what was paid, or gets it back. */
function withoutCoinOfNobody(bill: Bill, coin: number): Partial<Pick<Bill, 'bill_total' | 'fees'>> {
  const left = sumOfTable(bill, coin)
  if (!left || !isPaidBarRounding(bill, coin)) return {}
  const bill_total = billAmount(bill.bill_total! - left)
  const [none] = storedFees([{ id: 'round_off', name: 'Round Off', value: 0 }])
  return { bill_total, fees: withRoundOff(bill.fees, bill_total, none) }
}

export function storedFees(fees: readonly FeeLine[]): BillFeeLine[] {
  return fees.map(({ id, name, value, reason = '' }) => ({
    id,
    fee_name: name,
    fee: value,
    tax: 0,
    reason,
    data: null,
    distance: null,
    partner_fee: null,
    partner_name: null,
    rest_add: null,
    user_add: null,
  }))
}

/** Rounded payment by payment, as it came about: shares of merged bills may have fractions of a cent. */
export function paidAmount({ payments, paid }: Pick<Bill, 'payments' | 'paid'>): number {
  // Bills of other channels may be paid without a payment that the restaurant sees.
  if (payments.length === 0) return paid ?? 0
  return payments.filter(isReceived).reduce((total, { amount }) => roundUptoN(total + (amount ?? 0)), 0)
}

type Payable = Pick<Bill, 'bill_total' | 'paid' | 'payments' | 'guests' | 'given_back'>

/**
 * What is still due or, once nothing is, what goes back to those who have paid: a negative amount. Of a total in whole
 * coins a card may pay cents; the rest can be handed over in coins all the same.
 */
export function openBalance(bill: Payable, coin = 0.01): number {
  const left = sumOfTable(bill, coin)
  const due = billAmount(left + overpaidByGuests(bill))
  return due > 0 ? due : left
}

/** What each guest of an order owes. Dishes that were declined or voided are in no bill, so no guest pays for them. */
export function guestShares(bill: Bill, order: Order, restaurant: Restaurant): BillGuest[] {
  const { items: dishes, order_type } = order
  // What somebody has paid for is theirs again once a void or a discount is taken back.
  const { guests, shares } = soundSplit(order, bill)
  const billed = new Map(dishes.flatMap((dish) => (isDeclined(dish) ? [] : [[dish.order_item_id, dish]])))
  const items = guests.map(({ guest_id, items: own }) =>
    own.flatMap(({ order_item_id, item_quantity }) => {
      const dish = billed.get(order_item_id)
      if (!dish) return []
      return { item_quantity, item_price: dish.item_price, discount: discountFor(guest_id, dish, guests) }
    }),
  )
  const now = updateBillGuestsAfterSave({ ...bill, guests: shares }, guests, items, coinOf(restaurant, order_type))
  return endedByWhole(bill, now)
}

/** What staff took off a dish, as slips print it: it follows the bill when units are voided or the type changes. */
function withDiscountAmounts(items: OrderItem[], info: readonly ItemCalculationDtoImpl[]): OrderItem[] {
  const given = new Map(info.map(({ itemId, itemLevelDiscount: { value, qty } }) => [itemId, billAmount(value * qty)]))
  return items.map((line) => {
    const amount = given.get(line.order_item_id ?? '')
    const { item_discount } = line
    if (!item_discount?.value || amount === undefined || amount === item_discount.amount) return line
    return { ...line, item_discount: { ...item_discount, amount } }
  })
}
