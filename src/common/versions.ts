/**
 * Negative when `left` is the older of two dotted versions, positive when it is the newer, 0 when they are equal.
 * Parts compare as numbers and a missing part counts 0, so 1.10 is newer than 1.9.9 and 2 equals 2.0.0.
 */
export function compareVersions(left: string, right: string): number {
  const [a, b] = [left, right].map((version) => version.split('.').map((part) => Number.parseInt(part, 10) || 0))
  for (let i = 0; i < Math.max(a.length, b.length); i++) {
    const difference = (a[i] ?? 0) - (b[i] ?? 0)
    if (difference !== 0) return difference
  }
  return 0
}

export const isNewerVersion = (candidate: string, installed: string): boolean =>
  compareVersions(candidate, installed) > 0
