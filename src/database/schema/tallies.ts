/** Lists that units move between, such as an order's dishes and its voids: moves of several devices add up. */
import type { List, RecordType } from './kinds'
import { fieldsOf, type Values } from './records'

type Tally = NonNullable<List['tally']>

const unitsOf = (element: Values | undefined, { units }: Tally) => (element?.[units] as number | null) ?? 0

/**
 * What moved in or out, also where an element came or went with it: the element, with the difference as its units. It
 * travels whole, because another device may have emptied it meanwhile.
 */
export function moves({ key, tally }: List, old: readonly Values[], now: readonly Values[]): Values[] {
  if (!tally) return []
  const find = (list: readonly Values[], like: Values) => list.find((element) => element[key!] === like[key!])
  return [...now, ...old.filter((element) => !find(now, element))].flatMap((element) => {
    const moved = unitsOf(find(now, element), tally) - unitsOf(find(old, element), tally)
    return moved ? [{ ...element, [tally.units]: moved }] : []
  })
}

/** The list after these moves. An element goes when it reaches 0; below that it waits for `withoutOverdrafts`. */
export function withMoves({ key, tally }: List, list: readonly Values[], moved: readonly Values[]): Values[] {
  const result = [...list]
  for (const move of moved) {
    const found = result.findIndex((element) => element[key!] === move[key!])
    const place = found < 0 ? result.length : found
    const units = unitsOf(result[place], tally!) + unitsOf(move, tally!)
    result.splice(place, 1, ...(units ? [{ ...(result[place] ?? move), [tally!.units]: units }] : []))
  }
  return result
}

/** Two devices may move the same units. What was taken out of a list that no longer had it has never arrived. */
export function withoutOverdrafts(type: RecordType, record: Values): Values {
  let result = record
  for (const [field, kind] of fieldsOf(type)) {
    if (typeof kind === 'string' || !('list' in kind) || !kind.tally) continue
    const { tally } = kind
    const list = (result[field] ?? []) as Values[]
    const overdrafts = list.filter((element) => unitsOf(element, tally) < 0)
    if (!overdrafts.length) continue
    const isHeld = (element: Values) => unitsOf(element, tally) >= 0
    result = {
      ...result,
      [field]: list.filter(isHeld),
      [tally.counterpart]: withMoves(kind, result[tally.counterpart] as Values[], overdrafts).filter(isHeld),
    }
  }
  return result
}
