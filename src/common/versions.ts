/** Parts compare as numbers and a missing part counts 0, so 1.10 is newer than 1.9.9 and 2 equals 2.0.0. */
export function isNewerVersion(candidate: string, installed: string): boolean {
  const partsOf = (version: string) => version.split('.').map((part) => parseInt(part) || 0)
  const [offered, present] = [partsOf(candidate), partsOf(installed)]
  for (let i = 0; i < Math.max(offered.length, present.length); i++) {
    const difference = (offered[i] ?? 0) - (present[i] ?? 0)
    if (difference !== 0) return difference > 0
  }
  return false
}
