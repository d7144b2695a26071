/** More of one thing than any party orders or any drawer holds; a scanned barcode is far above it. */
export const mostCounted = 9999
/** The same in grams or millilitres. */
export const mostMeasured = 999_999

/** A whole number of things as staff have typed it: 0 where nothing is typed, null for what can't be counted. */
export function readCount(typed: string, most = mostCounted): number | null {
  const text = typed.trim()
  return /^\d*$/.test(text) && Number(text) <= most ? Number(text) : null
}
