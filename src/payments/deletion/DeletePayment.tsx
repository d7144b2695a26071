/*
 * Confirms the removal of one payment, found by its id on the first bill of the current
 * settlement. Since the bill is read live, a payment that goes away while the question is open
 * turns it into a refusal.
 */
import { isReceived } from '../../common/orderStatus'
import { tellFailure } from '../../platform/tellFailure'
import { useMoney } from '../../shared/useMoney'
import { useAppSelector, useAppStore } from '../../store'
import { deletePayment } from '../../store/commands'
import { MyAppText } from '../../ui'
import { withoutPayment } from '../paymentRecords'
import { selectSettlement } from '../settlement'
import { DeletePaymentPopup, DeleteType } from './DeletePaymentPopup'

/** Asks about the payment of `deletingPaymentId`, and takes it off the bill that is being settled. */
export function DeletePayment() {
  const { dispatch } = useAppStore()
  const money = useMoney()
  const {
    orders: [order],
    bills: [bill],
  } = useAppSelector(selectSettlement)
  const paymentId = useAppSelector(({ dashboard }) => dashboard.deletingPaymentId)
  // Undefined when there is no bill or the id is not on it. A payment that is still listed but no
  // longer counts as received is treated as gone too.
  const payment = bill?.payments.find(({ payment_id }) => payment_id === paymentId)
  // Another till may have been quicker.
  const isGone = !payment || !isReceived(payment)

  const deleteHandler = () => {
    if (isGone) return
    try {
      // The command gets the bill with the payment already taken off, along with the payment
      // itself.
      void deletePayment(dispatch, { order, bill: withoutPayment(bill, payment), payment })
    } catch (error) {
      tellFailure('Error from DeletePaymentPopup', error)
      return false
    }
  }

  return (
    <DeletePaymentPopup
      deleteType={DeleteType.Payment}
      name={payment?.payment_method}
      refusal={isGone ? 'deleted' : null}
      onConfirm={deleteHandler}
    >
      {payment && (
        <MyAppText center size={20} weight="bold" tone="ink">
          {money(payment.amount)}
        </MyAppText>
      )}
    </DeletePaymentPopup>
  )
}
