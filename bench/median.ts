/** Of many runs, so that a busy machine doesn't decide. */
export const median = (times: number[]): number => times.toSorted((one, other) => one - other)[times.length >> 1]
