import type { Stored } from './printSettings'

/** What one unit of a dish is: "kg", "(x 500g)", or nothing for plain pieces. */
export function getUnit(item: Stored<{ base_qty: number | string; unit: string }>): string {
  const unit = item.unit && item.unit !== 'number' ? item.unit : ''
  return !item.base_qty || Number(item.base_qty) === 1 ? unit : `(x ${item.base_qty}${unit})`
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
