/** Where an item is in a sorted list, or would go. */
export function sortedPosition<T>(sorted: readonly T[], item: T, compare: (one: T, other: T) => number): number {
  let low = 0
  let high = sorted.length
  while (low < high) {
    const middle = (low + high) >>> 1
    if (compare(sorted[middle], item) < 0) low = middle + 1
    else high = middle
  }
  return low
}
