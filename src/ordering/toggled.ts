/** The list with `entry` at its end, or without it when it was there. */
export function toggled<T>(list: readonly T[], entry: T, keyOf: (entry: T) => unknown = (each) => each): T[] {
  const others = list.filter((each) => keyOf(each) !== keyOf(entry))
  return others.length < list.length ? others : [...list, entry]
}
