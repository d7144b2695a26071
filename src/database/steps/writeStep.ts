import { nowInSeconds } from '../../common/clock'
import type { Editor } from '../engine/editor'
import { owePrint } from '../owedPrints'
import { order_billing, order_detail, user_coupon, type Restaurant } from '../schema'
import { decideStep, isAdvance, type Advance, type Outcome, type Step } from './decideStep'

/**
 * Takes a step inside an open write. It is decided on the stored order and bill, because the screen's copies may be out
 * of date.
 */
export function writeStep(edit: Editor, id: string, step: Step, restaurant: Restaurant | null): Outcome {
  const order = edit.objectForPrimaryKey(order_detail, id)
  if (!order) return null
  const [bill] = edit.objects(order_billing, { order_id: order.order_id })
  const outcome = decideStep(step, { order, bill, restaurant, now: nowInSeconds() })
  if (!isAdvance(outcome)) return outcome
  Object.assign(order, outcome.changes)
  for (const itr of outcome.acceptedBatches ?? []) owePrint(edit, order, { kind: 'acceptOrderPrint', itr })
  if (outcome.couponUse) recordCouponUse(edit, outcome.couponUse)
  return outcome
}

/** A coupon counts as used once, even if its order is reverted and completed again. */
function recordCouponUse(edit: Editor, use: NonNullable<Advance['couponUse']>): void {
  const [earlier] = edit.objects(user_coupon, { order_id: use.order_id, coupon_id: use.coupon_id })
  if (earlier) Object.assign(earlier, use, { created_at: earlier.created_at })
  else edit.create(user_coupon, use)
}
