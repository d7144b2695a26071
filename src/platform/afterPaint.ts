/** A hidden window draws no frames, so nobody waits for one longer than this. */
const longestWait = 100

let coming: Promise<number> | undefined

/**
 * Tells the time once the next frame has been drawn. Timers cost a tap its time, so all who wait for one frame share them,
 * and hear the same.
 */
export function afterPaint(): Promise<number> {
  return (coming ??= new Promise((resolve) => {
    const late = setTimeout(() => {
      coming = undefined
      resolve(performance.now())
    }, longestWait)
    globalThis.requestAnimationFrame?.(() => {
      // Whoever asks from here on waits for the frame after this one.
      coming = undefined
      clearTimeout(late)
      setTimeout(() => resolve(performance.now()))
    })
  }))
}
