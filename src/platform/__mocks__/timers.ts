/** `timers` on the test's own clock, so that fake timers move them. */
export function every(ms: number, run: () => void): () => void {
  const timer = setInterval(run, ms)
  return () => clearInterval(timer)
}

export function after(ms: number, run: () => void): () => void {
  const timer = setTimeout(run, ms)
  return () => clearTimeout(timer)
}

export const wait = (ms: number): Promise<void> => new Promise((resolve) => after(ms, resolve))
