import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { nowInSeconds } from '../../common/clock'
import { newUuid } from '../../common/randomText'
import type { Editor } from '../engine/editor'
import type { Row } from '../engine/query'
import { oweDockets } from '../owedPrints'
import { order_billing, order_detail, user_coupon, type Order, type OrderItem, type Restaurant } from '../schema'
import { decideStep, isAdvance, isNewDish, type Advance, type Outcome, type Step } from './decideStep'

/**
 * Takes a step inside an open write. It is decided on the stored order and bill, because the screen's copies may be out
 * of date.
 */
export function writeStep(
  edit: Editor,
  id: string,
  step: Step,
  restaurant: Restaurant | null,
  staffName?: string | null,
): Outcome {
  const order = edit.objectForPrimaryKey(order_detail, id)
  if (!order) return null
  const [bill] = edit.objects(order_billing, { order_id: order.order_id })
  const outcome = decideStep(step, { order, bill, restaurant, now: nowInSeconds() })
  if (!isAdvance(outcome)) return outcome
  const fresh = order.items.filter(isNewDish)
  Object.assign(order, outcome.changes)
  if (outcome.acceptedBatches) noteAcceptance(order, fresh)
  for (const itr of outcome.acceptedBatches ?? []) {
    const dishes = fresh.filter((dish) => (dish.itr || 1) === itr).map(({ order_item_id }) => order_item_id)
    oweDockets(edit, order, { itr, dishes, staffName })
  }
  if (outcome.couponUse) recordCouponUse(edit, order, outcome.couponUse)
  return outcome
}

/** Somebody who hasn't heard of it may void one of these dishes, and tell nobody: then the kitchen must hear of it. */
function noteAcceptance(order: Order, accepted: readonly OrderItem[]): void {
  order.acceptances.push({
    id: newUuid(),
    dishes: accepted.flatMap(({ order_item_id }) => order_item_id ?? []),
    known_changes: order.dish_changes.flatMap(({ id }) => id ?? []),
  })
}

/** A coupon counts as used once, even if its order is reverted and completed again. */
function recordCouponUse(edit: Editor, order: Row<typeof order_detail>, use: NonNullable<Advance['couponUse']>): void {
  const [earlier] = edit.objects(user_coupon, { order_id: use.order_id, coupon_id: use.coupon_id })
  if (earlier) Object.assign(earlier, use, { created_at: earlier.created_at })
  else edit.create(user_coupon, { _id: idOfUse(order, use.coupon_id), ...use })
}

/** Several devices may complete an order that completes itself: all of them write the same record. */
const idOfUse = ({ _id }: Row<typeof order_detail>, couponId: unknown) =>
  _id.slice(0, 8) + bytesToHex(sha256(utf8ToBytes(`${_id}/${couponId}`))).slice(0, 16)
