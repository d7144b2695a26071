/** A hidden window draws no frames, so nobody waits for one longer than this. */
const longestWait = 100

/** Resolves after the next frame has been drawn. */
export function afterPaint(): Promise<void> {
  return new Promise((resolve) => {
    setTimeout(resolve, longestWait)
    globalThis.requestAnimationFrame?.(() => setTimeout(resolve))
  })
}
