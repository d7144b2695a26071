/**
 * Takes parts out of a history for as long as it still breaks without them: first all but its last events, because most
 * causes lie there and few events are played fast, then halves of what is left, in the end single events.
 * What is left when `patience`, in milliseconds, is over may still hold some that don't matter.
 */
export async function shrink<Event>(
  history: readonly Event[],
  breaks: (part: readonly Event[]) => Promise<boolean>,
  patience: number,
): Promise<readonly Event[]> {
  const end = performance.now() + patience
  let left = history
  for (let count = 20; left === history && count < history.length; count *= 2) {
    if (performance.now() > end) return left
    if (await breaks(history.slice(-count))) left = history.slice(-count)
  }
  for (let size = Math.ceil(left.length / 2); size > 0; size = Math.floor(size / 2)) {
    for (let from = 0; from < left.length;) {
      const without = left.filter((_, index) => index < from || index >= from + size)
      if (performance.now() > end) return left
      if (await breaks(without)) left = without
      else from += size
    }
  }
  return left
}
