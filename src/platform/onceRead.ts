/** Nobody can have read less: a finger or a key was on its way to something else. */
const readingTime = 500

/** When the press has begun that now answers. A finger may rest on its button for a while. */
let begunAt = 0

/** For what comes up by itself: from now on its answers count once it can have been read. */
export function answersOnceRead(): (answer: () => void) => () => void {
  const shownAt = performance.now()
  return (answer) => () => {
    if (begunAt - shownAt >= readingTime) answer()
  }
}

for (const type of ['pointerdown', 'keydown', 'click'] as const) {
  globalThis.window?.addEventListener(
    type,
    ({ timeStamp, detail }) => {
      // Of all clicks only a screen reader's begins a press.
      if (type !== 'click' || detail === 0) begunAt = timeStamp
    },
    { capture: true },
  )
}
