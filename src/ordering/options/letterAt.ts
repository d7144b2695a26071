import { staticAlphabetList } from '../../common/restaurantTables'

/** A, B, … Z, AA, AB: the letter of a list's entry, counted from 0. */
export function letterAt(position: number): string {
  const { length } = staticAlphabetList
  const before = position < length ? '' : letterAt(Math.floor(position / length) - 1)
  return before + staticAlphabetList[position % length].toUpperCase()
}
