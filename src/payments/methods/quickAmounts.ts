/** What a guest is likely to hand over for this amount. */
export function getCashPresetSuggestions(due: number, country: string | null | undefined): number[] {
  if (due % 100 === 0) return [due + 50, due + 100]
  const nearestRoundOff = (step: number) => Math.ceil(due / step) * step
  const steps = country === 'MY' ? [10, 50, 100] : [50, 100]
  return [...new Set(steps.map(nearestRoundOff))].filter((amount) => amount !== due)
}
