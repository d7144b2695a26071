import { extrasPrice, optionsOf, portionOf, type ChosenOption } from '../../billing/dishes'
import type { AddOn, CartItem, Option, OptionGroup } from '../../database/schema'
import { toggled } from '../toggled'

/** What can be chosen for a dish just now; the groups hold only their options that are on offer. */
export interface OptionSources {
  variationsList: readonly OptionGroup[]
  addonsList: readonly AddOn[]
}

export type SelectedAddon = AddOn & { qty: number }

/** What staff have chosen in the option picker; both lists are in the order of choosing. */
export interface Choices {
  selectedQuantity: number
  selectedVariations: readonly ChosenOption[]
  selectedAddons: readonly SelectedAddon[]
}

/** The picker opens with nothing chosen, or with those choices of a repeated line that are still on offer. */
export function firstChoices({ variationsList, addonsList }: OptionSources, line?: CartItem): Choices {
  const stored = line ? optionsOf(line) : []
  const offered = variationsList.flatMap((group) => group.options.map((option) => inGroup(option, group)))
  return {
    selectedQuantity: 1,
    selectedVariations: stored.flatMap((choice) => offered.find((option) => keyOf(option) === keyOf(choice)) ?? []),
    selectedAddons: (line?.addons ?? []).flatMap(({ id, qty }) => {
      const addOn = addonsList.find((each) => each.id === id)
      return addOn ? { ...addOn, qty: withinLimit(qty || 1, addOn) } : []
    }),
  }
}

/** What staff have typed for a portion of a line, before its options and add-ons. */
export const typedPriceOf = (line: CartItem): number =>
  (line.original_price ?? 0) * portionOf({ ...line, base_qty: Number(line.base_qty) }) -
  extrasPrice(optionsOf(line), line.addons)

const inGroup = (option: Option, group: OptionGroup): ChosenOption => ({
  ...option,
  option_id: option.option_id ?? '',
  option_name: option.option_name ?? '',
  price: option.price ?? 0,
  group_id: group.group_id ?? '',
  group_name: group.group_name ?? '',
})

const keyOf = ({ group_id, option_id }: ChosenOption) => `${group_id}/${option_id}`

/** In the group's own order. */
export const chosenOf = ({ selectedVariations }: Choices, group: OptionGroup): Option[] =>
  group.options.filter((option) => selectedVariations.some((each) => keyOf(each) === keyOf(inGroup(option, group))))

export const isShort = (choices: Choices, group: OptionGroup): boolean =>
  chosenOf(choices, group).length < (group.min_choice ?? 0)

export const isFull = (choices: Choices, group: OptionGroup): boolean =>
  chosenOf(choices, group).length >= (group.max_choice ?? Infinity)

/** Takes a chosen option back; chooses another while its group has room. */
export function toggleOption(choices: Choices, group: OptionGroup, option: Option): Choices {
  if (isFull(choices, group) && !chosenOf(choices, group).includes(option)) return choices
  return { ...choices, selectedVariations: toggled(choices.selectedVariations, inGroup(option, group), keyOf) }
}

export const addOnCount = ({ selectedAddons }: Choices, { _id }: AddOn): number =>
  selectedAddons.find((each) => each._id === _id)?.qty ?? 0

/** An add-on keeps its place in the list for as long as at least one is wanted. */
export function stepAddOn(choices: Choices, addOn: AddOn, by: number): Choices {
  const qty = withinLimit(addOnCount(choices, addOn) + by, addOn)
  const listed = addOnCount(choices, addOn) ? choices.selectedAddons : [...choices.selectedAddons, { ...addOn, qty }]
  const counted = listed.map((each) => (each._id === addOn._id ? { ...each, qty } : each))
  return { ...choices, selectedAddons: counted.filter((each) => each.qty > 0) }
}

/** The first one can always be had. */
const withinLimit = (qty: number, { max_qty }: AddOn) => Math.min(qty, Math.max(1, max_qty ?? Infinity))
