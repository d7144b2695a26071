import type { CartItem } from '../../database/schema'
import { toggled } from '../toggled'

/** Stands among the chosen lines while the chip for all of them is ticked. */
export const allLines = 'all'

export function addSelectedItemId(chosen: readonly string[], id: string, lineIds: readonly string[]): string[] {
  if (id === allLines) return chosen.includes(allLines) ? [] : [allLines, ...lineIds]
  const next = toggled(chosen, id)
  return next.some((each) => each !== allLines) ? next : []
}

type Line = Pick<CartItem, 'item_id' | 'variation_name' | 'new_addons_name'>

/** What tells a line from the others of its dish, where there are any: the tea with ice from the hot one. */
export function distinctionOf(line: Line, lines: readonly Line[]): string {
  const hasTwin = lines.some((other) => other !== line && other.item_id === line.item_id)
  return hasTwin ? [line.variation_name, line.new_addons_name].filter(Boolean).join(', ') : ''
}

export const noteOf = (quickNotes: readonly string[], customNote: string): string =>
  [...quickNotes, customNote].filter(Boolean).join(', ')
