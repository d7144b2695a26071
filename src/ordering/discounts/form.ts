import { AppConstants } from '../../common/appConstants'
import { roundUptoN } from '../../common/money'
import { asTypedAmount } from '../../common/typedAmount'
import { checkDiscountInputValidation } from '../../common/typedDiscount'
import type { Discount, ItemDiscount, Order } from '../../database/schema'
import type { BillDiscount, DishDiscount, Topup } from '../../store/commands'

export type DiscountTab = 'presets' | 'flat' | 'percentage'

/** What staff have entered for a discount or a top-up. Whatever is chosen goes when the tab changes; a reason stays. */
export interface DiscountForm {
  readonly tab: DiscountTab
  /** 0 while there is none. */
  readonly value: number
  readonly typed: string
  readonly error: string | null
  readonly search: string
  readonly preset: Discount | null
  /** There is one reason, and it counts only on the tab that it was given on. */
  readonly reason: { readonly tab: DiscountTab; readonly text: string; readonly isTyped?: boolean }
}

/** What a value is read and checked by. */
export interface Bounds {
  country: string | null | undefined
  /** A flat discount on one dish can't be more than its price. */
  dish?: { readonly original_price: number | null }
}

export type BillTerms = Pick<
  Order,
  'coupon_id' | 'dtype' | 'dvalue' | 'reason' | 'topup_id' | 'ttype' | 'tvalue' | 'treason'
>

const fixed = AppConstants.kDiscountFixed
const discountId = 'mm_discount'
const topupId = 'mm_topup'
/** Stored in English whatever the language: bills and reports know it by this name. */
const byRestaurant = 'By Restaurant'

const nothingChosen = { value: 0, typed: '', error: null, search: '', preset: null }
const blank: DiscountForm = { ...nothingChosen, tab: 'flat', reason: { tab: 'flat', text: '' } }

/** A bill's form opens on its first tab, whichever kind of discount the bill has. */
export function openDiscount(bill: BillTerms | null | undefined, firstTab: DiscountTab): DiscountForm {
  const isOurs = bill?.coupon_id === discountId && bill.dtype
  return showTab(isOurs ? holding(bill.dtype, bill.dvalue, bill.reason) : blank, firstTab)
}

export const openTopup = (bill: BillTerms | null | undefined): DiscountForm =>
  bill?.topup_id === topupId && bill.ttype === fixed ? holding(fixed, bill.tvalue, bill.treason) : blank

/**
 * A dish's form opens on the tab of its discount. A discount without a reason is stored with "item-level", and one on
 * a weighed dish as what it takes off each of its `units`.
 */
export function openDishDiscount(given: ItemDiscount | null, units = 1): DiscountForm {
  if (!given?.type) return blank
  const value = given.type === fixed ? roundUptoN((given.value ?? 0) * units) : given.value
  return holding(given.type, value, given.reason === 'item-level' ? '' : given.reason)
}

function holding(type: string | null, value: number | null, reason: string | null): DiscountForm {
  const tab = tabOf(type)
  return { ...blank, tab, value: value ?? 0, reason: { tab, text: reason ?? '' } }
}

const tabOf = (type: string | null): DiscountTab => (type === fixed ? 'flat' : 'percentage')

export const showTab = (form: DiscountForm, tab: DiscountTab): DiscountForm =>
  tab === form.tab ? form : { ...form, ...nothingChosen, tab }

/** A preset that the search may hide is no longer chosen. */
export const searchPresets = (form: DiscountForm, search: string): DiscountForm => ({ ...form, search, preset: null })

export const quickValues = (tab: DiscountTab, country: Bounds['country']): readonly number[] =>
  tab === 'flat' && country === 'ID' ? [10_000, 15_000, 20_000] : [5, 10, 15]

/** A quick value counts as if it had been typed. */
export const chooseValue = (form: DiscountForm, value: number, bounds: Bounds): DiscountForm =>
  typeValue(form, form.tab === 'percentage' ? String(value) : asTypedAmount(value, bounds.country), bounds)

export function typeValue(form: DiscountForm, typed: string, { country, dish }: Bounds): DiscountForm {
  const next = { ...form, typed }
  const side = form.tab === 'percentage' ? '%' : ''
  const setValue = (value: number) => (next.value = value)
  const setError = (error: string | null) => (next.error = error)
  checkDiscountInputValidation(side, typed, setValue, setError, dish, Boolean(dish), country)
  return next
}

export const giveReason = (form: DiscountForm, text: string, isTyped: boolean): DiscountForm => ({
  ...form,
  reason: { tab: form.tab, text, isTyped },
})

export const reasonOf = ({ tab, reason }: DiscountForm): string => (reason.tab === tab ? reason.text : '')

export const canApply = ({ tab, preset, value, error }: DiscountForm): boolean =>
  tab === 'presets' ? preset !== null : value > 0 && !error

/** A dish's discount is taken off from its own tab. */
export const showRemove = ({ tab, value }: DiscountForm, given: ItemDiscount | null): boolean =>
  Boolean(given?.type) && tab === tabOf(given!.type) && (tab !== 'flat' || value !== 0)

export function asBillDiscount(form: DiscountForm): BillDiscount {
  const { tab, preset, value } = form
  if (!preset) {
    return { id: discountId, name: byRestaurant, type: tab === 'flat' ? fixed : 'per', value, reason: reasonOf(form) }
  }
  return {
    id: preset.coupon_id ?? '',
    name: preset.code ?? '',
    type: preset.discount_type === fixed ? fixed : 'per',
    value: preset.value ?? 0,
    reason: '',
    isPreset: true,
  }
}

export const asTopup = (form: DiscountForm): Topup => ({ ...asBillDiscount(form), id: topupId })

export const asDishDiscount = (form: DiscountForm, qty: number, units = 1): DishDiscount => ({
  type: form.tab === 'flat' ? fixed : 'percent',
  value: form.tab === 'flat' ? form.value / units : form.value,
  qty,
  reason: reasonOf(form),
})
