import { roundUptoN } from '../common/money'
import { getBitWiseBoolean } from '../common/restaurantSettings'
import { billAmount, sum } from './amounts'
import type { Maybe, Restaurant } from './inputs'

export interface RoundOff {
  /** The smallest amount that is paid, such as 0.05; 0 stands for whole units. */
  baseRoundOff: number
  roundUp: boolean
  roundDown: boolean
  /** Totals stay as they are. */
  roundOffClose: boolean
}

/** Bits of the restaurant's `round_off_close` by order type. */
export const RoundOffMasks: { readonly [orderType: number]: number | undefined } = { 0: 1, 1: 2, 2: 4 }

export function getRoundOffObject(restaurant: Restaurant, orderType: Maybe<number>): RoundOff {
  return {
    baseRoundOff: restaurant.base_roundoff ?? 0,
    roundUp: Boolean(restaurant.roundup),
    roundDown: Boolean(restaurant.rounddown),
    roundOffClose: getRoundOffDisableStatus(orderType, restaurant.round_off_close),
  }
}

/** What totals are whole numbers of, and so each guest's share of one: a coin, or a cent where they aren't rounded. */
export function coinOf(restaurant: Restaurant, orderType: Maybe<number>): number {
  const { baseRoundOff, roundOffClose } = getRoundOffObject(restaurant, orderType)
  return roundOffClose ? 0.01 : unitOf(baseRoundOff)
}

const unitOf = (baseRoundOff: number) => (baseRoundOff > 0 ? baseRoundOff : 1)

export function getRoundOffDisableStatus(orderType: Maybe<number>, mask: Maybe<number>): boolean {
  return getBitWiseBoolean(mask, RoundOffMasks[orderType ?? -1])
}

export function getRoundOffValue(total: number, { baseRoundOff, roundUp, roundDown, roundOffClose }: RoundOff): number {
  if (roundOffClose) return total
  const unit = unitOf(baseRoundOff)
  const lower = Math.trunc(total / unit) * unit
  const upper = lower + unit
  const above = billAmount(total - lower)
  // A quotient just short of a whole number leaves a whole unit above `lower`.
  if (roundDown && !roundUp) return above === unit ? upper : lower
  return above >= billAmount(upper - total) || (roundUp && above > 0) ? upper : lower
}

interface Line {
  readonly id?: string | null
  readonly fee?: number | null
}

/** The lines as they come to this total: the round-off takes what they leave over. `none` stands for one that is missing. */
export function withRoundOff<L extends Line>(lines: readonly L[], total: number, none: L): L[] {
  const roundOff = lines.find(({ id }) => id === 'round_off') ?? none
  const others = lines.filter((line) => line !== roundOff)
  const fee = roundUptoN(total - sum(others, (line) => billAmount(line.fee ?? 0)))
  return fee === 0 && others.length === lines.length ? [...lines] : [...others, { ...roundOff, fee }]
}
