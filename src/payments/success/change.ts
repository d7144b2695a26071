import { isReceived } from '../../common/orderStatus'
import type { RootState } from '../../store'
import { selectSettlement } from '../settlement'

/**
 * The change of the payment that was just made here; it goes when that is deleted. What goes back because too much has
 * come in is no part of it: staff are told of that once, on every device.
 */
export function selectChange(state: RootState): number {
  const { kind, bills } = selectSettlement(state)
  const { change } = state.payments
  const stands = bills.some(({ payments }) =>
    payments.some((payment) => isReceived(payment) && change?.paymentIds.includes(payment.payment_id)),
  )
  return change && stands && kind !== 'guest' ? change.amount : 0
}
