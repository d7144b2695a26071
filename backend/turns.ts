/** Lets so many tasks run at once; the others wait, in the order in which they came. */
export function createTurns(count: number) {
  const waiting: (() => void)[] = []
  let free = count
  return async <T>(task: () => Promise<T>): Promise<T> => {
    if (free > 0) free--
    else await new Promise<void>((begin) => waiting.push(begin))
    try {
      return await task()
    } finally {
      const next = waiting.shift()
      if (next) next()
      else free++
    }
  }
}

export type Turns = ReturnType<typeof createTurns>
