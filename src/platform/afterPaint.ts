/** A hidden window paints nothing. */
const longestWait = 100

/** Resolves once what has changed by now is on the screen. */
export function afterPaint(): Promise<void> {
  return new Promise((resolve) => {
    setTimeout(resolve, longestWait)
    globalThis.requestAnimationFrame?.(() => setTimeout(resolve))
  })
}
