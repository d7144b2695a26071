/** Nobody can have read less: a finger or a key was on its way to something else. */
const readingTime = 500

/** For what comes up by itself: from now on its answers count once it can have been read. */
export function answersOnceRead(): (answer: () => void) => () => void {
  const shownAt = performance.now()
  return (answer) => () => {
    if (performance.now() - shownAt >= readingTime) answer()
  }
}
