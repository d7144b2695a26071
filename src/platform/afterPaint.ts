/** A hidden window draws no frames, so nobody waits for one longer than this. */
const longestWait = 100

let coming: Promise<void> | undefined

/** Resolves after the next frame has been drawn. Timers cost a tap its time, so all who wait for one frame share them. */
export function afterPaint(): Promise<void> {
  return (coming ??= new Promise((resolve) => {
    setTimeout(() => {
      coming = undefined
      resolve()
    }, longestWait)
    globalThis.requestAnimationFrame?.(() => {
      // Whoever asks from here on waits for the frame after this one.
      coming = undefined
      setTimeout(resolve)
    })
  }))
}
