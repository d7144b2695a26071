/** Lists between which units move, such as an order's dishes and its voided dishes. Moves of several devices add up. */
import type { List, RecordType } from './kinds'
import { fieldsOf, type Values } from './records'

type Tally = NonNullable<List['tally']>

const unitsOf = (element: Values | undefined, { units }: Tally) => (element?.[units] as number | null) ?? 0

/**
 * What has come into the list and left it: each element whole, with the difference as its quantity. Only the difference
 * would not do, because another device may have removed the element meanwhile.
 */
export function moves({ key, tally }: List, old: readonly Values[], now: readonly Values[]): Values[] {
  if (!tally) return []
  const find = (list: readonly Values[], like: Values) => list.find((element) => element[key!] === like[key!])
  return [...now, ...old.filter((element) => !find(now, element))].flatMap((element) => {
    const moved = unitsOf(find(now, element), tally) - unitsOf(find(old, element), tally)
    return moved ? [{ ...element, [tally.units]: moved }] : []
  })
}

/**
 * The list after these moves. An element with no units left is removed; one below zero stays until `withoutOverdrafts`
 * has seen it.
 */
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

/**
 * Two devices may have moved the same units, which leaves a list below zero. The units that weren't there are taken out
 * of the other list again.
 */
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
