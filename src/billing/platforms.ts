import { billAmount, sum } from './amounts'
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

/**
 * Splits a bill's lines: what a platform keeps of an order that it has sent and collected is no part of the total. Nor
 * may be its own discount or delivery fee: then the other lines come to the total without it.
 */
export function splitAtTotal<Line extends { readonly id?: Maybe<string>; readonly fee?: Maybe<number> }>(
  lines: readonly Line[],
  { order_by }: { readonly order_by?: Maybe<string> },
  total: Maybe<number>,
): { above: Line[]; below: Line[] } {
  if (order_by !== 'auto') return { above: [...lines], below: [] }
  const others = lines.filter(({ id }) => !commissions.has(id))
  const excess = billAmount(sum(others, ({ fee }) => fee ?? 0) - (total ?? 0))
  const leftOut = others.find(({ id, fee }) => excess !== 0 && id !== 'item_total' && billAmount(fee ?? 0) === excess)
  const above = others.filter((line) => line !== leftOut)
  return { above, below: lines.filter((line) => !above.includes(line)) }
}

const commissions: ReadonlySet<unknown> = new Set(['platform_commision', 'platform_commission'])

/** Restaurants decide for each platform whether its orders pay for packaging. */
export function paysForPackaging(platformId: Maybe<string>, platforms: Maybe<readonly DeliveryPlatform[]>): boolean {
  if (!platformId || platformId === Platform.CORVANA || !platforms?.length) return true
  return platforms.some(({ id, pkg_applicable }) => id === platformId && pkg_applicable)
}
