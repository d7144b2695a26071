import { measureOf } from '../../billing/measures'
import { roundUptoN } from '../../common/money'
import { asTypedAmount, decimalSign, readAmount } from '../../common/typedAmount'
import { mostCounted, mostMeasured } from '../../common/typedCount'
import type { KitchenCounter, MenuItem } from '../../database/schema'

type CountryCode = string | null | undefined

/** Which dish that is on no menu is being sold: a new one by its name, or one that was sold before. */
export interface OpenItemChoice {
  openItemName: string
  selectedOpenItem: MenuItem | null
}

export const noOpenItem: OpenItemChoice = { openItemName: '', selectedOpenItem: null }

export const choiceOf = (item: MenuItem): OpenItemChoice => ({
  openItemName: item.item_name ?? '',
  selectedOpenItem: item,
})

/** A tap on the chosen one takes the choice back. */
export const toggleOpenItem = (before: OpenItemChoice | null, item: MenuItem): OpenItemChoice =>
  before?.selectedOpenItem?._id === item._id ? noOpenItem : choiceOf(item)

/** What staff have entered for it. */
export interface OpenItemForm {
  price: string
  quantity: string
  /** In the order chosen. */
  counters: readonly KitchenCounter[]
}

/** The form as it begins: empty, or with the price and the counters of an open item that was sold before. */
export function formFor(
  { selectedOpenItem: item }: OpenItemChoice,
  kitchenCounters: readonly KitchenCounter[],
  country: CountryCode,
): OpenItemForm {
  const ids = item?.kitchen_counter_id?.split(',') ?? []
  return {
    price: item?.original_price ? asTypedAmount(item.original_price, country) : '',
    quantity: '',
    counters: ids.flatMap((id) => kitchenCounters.find(({ kitchen_counter_id }) => kitchen_counter_id === id) ?? []),
  }
}

/** Digits, one decimal sign and two decimals at most. Any other sign stays: "1.5" is no 15, in Indonesia neither. */
export function maskQuantity(typed: string, country: CountryCode): string {
  const sign = decimalSign(country)
  const text = typed.replace(/[\p{L}\s]/gu, '')
  const [whole, ...rest] = text.split(sign)
  if (/\D/.test(whole + rest.join(''))) return text
  return rest.length ? (whole || '0') + sign + rest.join('').slice(0, 2) : whole
}

/** The form in plain numbers; its total is 0 for as long as something is missing or no amount. */
export function saleOf(form: OpenItemForm, item: MenuItem | null, country: CountryCode) {
  // The cart keeps whole cents, and the button must show what the cart will.
  const price = readAmount(form.price, country)
  const amount = roundUptoN(price.amount)
  const most = item && measureOf(item) ? mostMeasured : mostCounted
  const count = readAmount(form.quantity, country, { most, example: asTypedAmount(1.5, country) })
  const quantity = count.amount ?? 0
  return {
    price: amount,
    quantity,
    /** Why a field counts as empty. */
    problem: price.problem ?? count.problem,
    total: roundUptoN((quantity / (item?.base_qty || 1)) * amount),
  }
}
