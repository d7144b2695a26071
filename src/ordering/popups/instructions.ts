import { toggled } from '../toggled'

/** Stands among the chosen lines while the chip for all of them is ticked. */
export const allLines = 'all'

export function toggleLine(chosen: readonly string[], id: string, lineIds: readonly string[]): string[] {
  if (id === allLines) return chosen.includes(allLines) ? [] : [allLines, ...lineIds]
  const next = toggled(chosen, id)
  return next.some((each) => each !== allLines) ? next : []
}

export const noteOf = (quickNotes: readonly string[], customNote: string): string =>
  [...quickNotes, customNote].filter(Boolean).join(', ')
