import type { MenuItem } from '../schema'

/** The parts of a combo with the dishes that they stand for; a part whose dish has left the menu is left out. */
export function dishesOfCombo(combo: MenuItem, menu: readonly MenuItem[]) {
  if (!combo.is_combo_item) return []
  return combo.combo_items.flatMap((part) => {
    const dish = menu.find(({ id }) => id === part.mapped_item_id)
    return dish ? [{ part, dish }] : []
  })
}
