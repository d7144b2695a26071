import { nowInSeconds } from '../../common/clock'
import type { MenuItem, Option, OptionGroup } from '../../database/schema'
import type { RootState } from '../../store'
import { selectOrderType } from '../../store/selectors/prices'
import { checkIsAvailable, isDue } from '../availability'
import type { OptionSources } from './choices'

/** The option groups and add-ons that a dish has on offer at this moment; null when there is nothing to choose. */
export function optionSources(state: RootState, dish: MenuItem): OptionSources | null {
  const { menuOptionGroupsList, addOnsFlattenedList } = state.realmReducer
  const now = nowInSeconds()
  const isOffered = (choice: Option | OptionGroup) =>
    choice.status === 1 && isDue(choice, now) && checkIsAvailable(choice.visible, selectOrderType(state))

  const variationsList = dish.variations.flatMap(({ group_id, options: own }) => {
    const group = menuOptionGroupsList.find((each) => each.group_id === group_id && isOffered(each))
    const paused = own.filter(({ next_available }) => (next_available ?? 0) > now).map(({ option_id }) => option_id)
    if (!group) return []
    return { ...group, options: group.options.filter((each) => isOffered(each) && !paused.includes(each.option_id)) }
  })
  const addonsList = addOnsFlattenedList.filter(({ itemids }) => itemids.includes(dish.id!))
  return variationsList.length || addonsList.length ? { variationsList, addonsList } : null
}
