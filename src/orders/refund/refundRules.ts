import { isDrawerOpen } from '../../common/orderStatus'
import type { CashDrawer } from '../../database/schema'
import type { RefundKind, RefundOptions } from '../../store'

export const refundKinds: readonly RefundKind[] = ['cash', 'offline', 'online']

/** What staff have chosen while the server allows it, else the first way that it does allow. */
export function refundKindOf(options: RefundOptions | null, chosen: RefundKind | null): RefundKind | undefined {
  const allowed = refundKinds.filter((kind) => options?.[kind]?.is_visible === 1 && options[kind].disable !== 1)
  return allowed.find((kind) => kind === chosen) ?? allowed[0]
}

interface Till {
  drawer: Pick<CashDrawer, 'active_epoch' | 'cash_in_drawer'> | undefined
  /** Several cashiers work, and this device belongs to none of their counters. */
  lacksCounter: boolean
}

/** Why this device can't pay an amount out in cash, if it can't. */
export function cashRefundObstacle({ drawer, lacksCounter }: Till, amount: number) {
  if (lacksCounter) return 'noBillingCounter'
  if (!isDrawerOpen(drawer)) return 'openCashierRefundCash'
  return cents(drawer?.cash_in_drawer ?? 0) < cents(amount) ? 'notEnoughCashToGiveRefund' : null
}

const cents = (amount: number) => Math.round(amount * 100)
