import { billAmount } from './amounts'
import type { FeeLine } from './feeLines'
import type { DeliveryPlatform, Maybe } from './inputs'

/** The restaurant's own ordering channel; every other platform is somebody else's. */
export const Platform = { CORVANA: 'corvana' } as const

/** What a listed platform keeps of `base`, never more than all of it: one line of the bill, or none. */
export function getPlatformCommission(
  platformId: Maybe<string>,
  platforms: Maybe<readonly DeliveryPlatform[]>,
  base: number,
): FeeLine[] {
  const platform = platforms?.find(({ id }) => id === platformId)
  const rate = platform?.comm_amt ?? 0
  const isPercentage = platform?.comm_typ === 'percentage'
  if (!platform || (!isPercentage && platform.comm_typ !== 'fixed')) return []

  const value = Math.min(billAmount(isPercentage ? (base * rate) / 100 : rate), billAmount(base))
  if (value <= 0) return []
  const label = platform.name ?? ''
  const name = isPercentage ? `Commission(${label})@${rate}%` : `Commission ${label}`
  return [{ id: 'platform_commision', name, value: -value }]
}

/** Splits a bill's lines: what a platform keeps of an order that it has sent and collected is no part of the total. */
export function splitAtTotal<Line extends { readonly id?: Maybe<string> }>(
  lines: readonly Line[],
  { order_by }: { readonly order_by?: Maybe<string> },
): { above: Line[]; below: Line[] } {
  const isKept = ({ id }: Line) => order_by === 'auto' && commissions.has(id)
  return { above: lines.filter((line) => !isKept(line)), below: lines.filter(isKept) }
}

const commissions: ReadonlySet<unknown> = new Set(['platform_commision', 'platform_commission'])

/** Restaurants decide for each platform whether its orders pay for packaging. */
export function paysForPackaging(platformId: Maybe<string>, platforms: Maybe<readonly DeliveryPlatform[]>): boolean {
  if (!platformId || platformId === Platform.CORVANA || !platforms?.length) return true
  return platforms.some(({ id, pkg_applicable }) => id === platformId && pkg_applicable)
}
