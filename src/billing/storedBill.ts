import { roundUptoN } from '../common/money'
import type { Bill, BillFeeLine, BillGuest, Discount, ItemInfo, Order, OrderItem, Restaurant } from '../database/schema'
import { rounded, sum } from './amounts'
import { calculateOfflineOrderBill2, type ItemCalculationDtoImpl } from './index'
import type { BillFee } from './result'

/** What a new calculation changes on an order's stored bill and on the order. */
export interface Repriced {
  bill: Pick<Bill, 'fees' | 'item_total' | 'bill_total' | 'paid' | 'balance' | 'guests'>
  order: Pick<Order, 'item_info' | 'items'>
}

/**
 * Prices an order again as it now stands. Whoever changes an order does this, and so does sync when changes of two
 * devices have met: totals and balance always follow from the dishes and the payments.
 */
export function repriceOrder(order: Order, bill: Bill, restaurant: Restaurant, coupon: Discount | null): Repriced {
  const result = calculateOfflineOrderBill2(order, restaurant, coupon, bill)
  const paid = paidAmount(bill)
  const totals = {
    fees: storedFees(result.fees),
    item_total: result.fees.find(({ id }) => id === 'item_total')?.value ?? bill.item_total,
    bill_total: result.bill_total,
    paid,
    balance: rounded(result.bill_total - paid),
  }
  const guests = order.guests.length > 0 ? shareAmongGuests({ ...bill, ...totals }, order) : bill.guests
  const items = withDiscountAmounts(order.items, result.item_info)
  return { bill: { ...totals, guests }, order: { item_info: result.item_info as ItemInfo[], items } }
}

/** What staff took off a dish, as slips print it: it follows the bill when units are voided or an order type changes. */
function withDiscountAmounts(items: OrderItem[], info: readonly ItemCalculationDtoImpl[]): OrderItem[] {
  const given = new Map(info.map(({ itemId, itemLevelDiscount: { value, qty } }) => [itemId, rounded(value * qty)]))
  return items.map((line) => {
    const amount = given.get(line.order_item_id ?? '')
    const { item_discount } = line
    if (!item_discount?.value || amount === undefined || amount === item_discount.amount) return line
    return { ...line, item_discount: { ...item_discount, amount } }
  })
}

export function storedFees(fees: readonly BillFee[]): BillFeeLine[] {
  return fees.map(({ id, name, value, reason = '' }) => ({
    id, fee_name: name, fee: value, tax: 0, reason, data: null,
    distance: null, partner_fee: null, partner_name: null, rest_add: null, user_add: null,
  }))
}

/** Rounded payment by payment, as it came about: shares of merged bills have fractions of a cent. */
export function paidAmount({ payments, paid }: Bill): number {
  // Bills of other channels may be paid without a payment that the restaurant sees.
  if (payments.length === 0) return paid ?? 0
  return payments.reduce((total, { status, amount }) => (status === 1 ? roundUptoN(total + (amount ?? 0)) : total), 0)
}

function shareAmongGuests(bill: Bill, order: Order): BillGuest[] {
  const lines = new Map(order.items.map((line) => [line.order_item_id, line]))
  const items = order.guests.map((guest) => guest.items.map(({ order_item_id, item_quantity }) =>
    ({ order_item_id, item_quantity, item_price: lines.get(order_item_id)?.item_price ?? 0 })))
  return updateBillGuestsAfterSave(bill, order.guests, items)
}

interface GuestItem {
  item_quantity: number | null
  item_price: number | null
}

/** Divides a bill by what each guest had. A guest who has paid keeps the share that they paid. */
export function updateBillGuestsAfterSave(
  bill: Bill, guests: readonly { guest_id: string | null }[], items: readonly (readonly GuestItem[])[],
): BillGuest[] {
  const { item_total, bill_total, savings, earnings, tax } = bill
  return items.flatMap((own, index) => {
    if (bill.guests[index]?.balance === 0) return bill.guests[index]
    if (item_total == null || bill_total == null || savings == null || earnings == null || tax == null) return []

    const total = sum(own, ({ item_quantity, item_price }) => (item_quantity ?? 0) * (item_price ?? 0))
    const share = (amount: number | null) => roundUptoN(item_total ? ((amount ?? 0) * total) / item_total : 0)
    return {
      guest_id: guests[index]?.guest_id ?? '',
      item_total: roundUptoN(total),
      bill_total: share(bill_total),
      balance: share(bill_total),
      paid: 0,
      payment_ids: [],
      savings: share(savings),
      earnings: share(earnings),
      tax: share(tax),
      fees: bill.fees.map((line) => ({ ...line, fee: share(line.fee), tax: share(line.tax) })),
    }
  })
}
