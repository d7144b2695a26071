import { AppConstants } from '../../common/appConstants'
import { isReceived } from '../../common/orderStatus'
import type { Payment } from '../../database/schema'
import type { RootState } from '../../store'
import { selectSettlement } from '../settlement'

/**
 * The change of the payment that was made here. What goes back because too much has come in is no part of it: staff are
 * told of that once, on every device.
 */
export function selectChange(state: RootState): number {
  const { kind, bills } = selectSettlement(state)
  const { deviceIdentifier, cashRemaining } = state.dashboard
  const isOfOtherTill = ({ device_id }: Payment) => Boolean(device_id) && device_id !== deviceIdentifier
  const cash = bills
    .map(({ payments }) => payments.findLast((payment) => isReceived(payment) && !isOfOtherTill(payment)))
    .find((last) => last?.payment_channel === AppConstants.kPaymentChannelCash)
  if (kind === 'guest' || !cash) return 0
  // Change for merged bills stands on none of them. It is theirs also when another till has cancelled one since.
  return cash.merged_with ? -(cashRemaining ?? 0) : (cash.returned_amt ?? 0)
}
