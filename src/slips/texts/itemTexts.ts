import { piecesOf } from '../../billing/measures'
import type { ItemCodeBit } from '../constants'
import { getSettingVal, type SlipRestaurant, type Stored } from '../printSettings'

/** What one unit of a dish is: "kg", "(x 500g)", or nothing for plain pieces. */
export function getUnit(item: Stored<{ base_qty: number | string; unit: string }>): string {
  const unit = item.unit && item.unit !== 'number' ? item.unit : ''
  return !item.base_qty || Number(item.base_qty) === 1 ? unit : `(x ${item.base_qty}${unit})`
}

/** "2", or "600 gm" of a dish by weight. */
export function quantityText({ qty, measure }: { readonly qty: number | string; readonly measure?: string }): string {
  return measure ? `${qty} ${measure}` : String(qty)
}

/** How many dishes some lines hold, as text. */
export function countOf(lines: readonly { readonly qty: number | string; readonly measure?: string }[]): string {
  return String(lines.reduce((sum, { qty, measure }) => sum + piecesOf({ unit: measure }, Number(qty)), 0))
}

/** The name of a dish, after its code where the restaurant shows codes on slips of this kind. */
export function dishName(
  { item_name, item_code }: Stored<{ item_name: string; item_code: string }>,
  restaurant: SlipRestaurant,
  slips: ItemCodeBit,
): string {
  const name = item_name ?? ''
  const showsCode = (getSettingVal(restaurant, 'item_code') & slips) !== 0
  return !showsCode || !item_code?.trim() || name.includes(`(${item_code})`) ? name : `(${item_code}) ${name}`
}

export type ComboPart = Stored<{ item_name: string; quantity: string | number }>

/** What a combo holds: "(1) Rice, (3) Satay". */
export function comboText(parts: readonly ComboPart[] | null | undefined): string {
  return (parts ?? []).map(({ item_name, quantity }) => `(${quantity || 1}) ${item_name}`).join(', ')
}

/** Add-ons with their quantities in front: "Cheese x2,Fries" reads "2x Cheese, Fries". */
export function swapQtyWithaddonName(addonNames?: string | null): string {
  const entries = addonNames?.split(',').map((entry) => entry.trim()) ?? []
  return entries.map((entry) => entry.replace(/^(.*\S)\s*x\s*(\d+)$/, '$2x $1')).join(', ')
}

export type SlipAddon = Stored<{ name: string; qty: number; printer: string }>
type SlipAddons = Stored<{ addons: readonly SlipAddon[]; addons_name: string }>

/** The add-ons of a dish; older orders know only their names. */
export function getAddons({ addons, addons_name }: SlipAddons): readonly SlipAddon[] {
  if (addons?.length) return addons
  const names = addons_name?.split(',').map((name) => name.trim()) ?? []
  return names.filter(Boolean).map((name) => ({ name }))
}

type AllergyCategory = Stored<{ cat_name: string; subcat: readonly Stored<{ subcat_name: string }>[] }>

/** What the guests can't eat, one text for each kind: "Nuts-(Peanut, Cashew)". */
export function getAllergicItemsList(
  allergies?: Stored<{ is_allergy: number; categories: readonly AllergyCategory[] }> | null,
): string[] {
  if (allergies?.is_allergy !== 1) return []
  return (allergies.categories ?? []).map(({ cat_name, subcat }) => {
    const kinds = subcat?.length ? `-(${subcat.map(({ subcat_name }) => subcat_name).join(', ')})` : ''
    return (cat_name ?? '') + kinds
  })
}
