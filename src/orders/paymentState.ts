import type { AppConstants } from '../common/appConstants'
import { isPaid, PaymentStatus } from '../common/orderStatus'
import type { Bill, Payment } from '../database/schema'

/** Each is also the key of its text. */
export type PaymentState = (typeof AppConstants.PAYMENT_STATUS)[keyof typeof AppConstants.PAYMENT_STATUS]

/** How far a bill is paid, as every capsule and badge of the order desk says it. */
export function paymentStateOf({ balance, paid, payments }: Pick<Bill, 'balance' | 'paid' | 'payments'>): PaymentState {
  if (isPaid({ balance: balance ?? 0 })) return 'paid'
  if ((paid ?? 0) > 0) return 'partiallyPaid'
  const isInVain = payments.filter(isListed).every(({ status }) => status === PaymentStatus.Failed)
  return payments.length > 0 && isInVain ? 'failed' : 'unpaid'
}

export const isListed = ({ status }: Payment): boolean =>
  status !== PaymentStatus.Deleted && status !== PaymentStatus.Hidden
