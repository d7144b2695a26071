/** An iPad calls itself a Macintosh, but no Macintosh has a touch screen. */
export const appleDeviceOf = (userAgent: string, touchPoints: number): string | null =>
  /iPhone|iPad/.exec(userAgent)?.[0] ?? (/Macintosh/.test(userAgent) && touchPoints > 1 ? 'iPad' : null)
