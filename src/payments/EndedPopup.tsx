import { paymentRefusal } from '../common/orderEnding'
import { awaitedRefund } from '../database'
import type { Order } from '../database/schema'
import { string } from '../i18n'
import { orderTitle } from '../orders/orderLabels'
import { useMoney } from '../shared/useMoney'
import { useOrder } from '../shared/usePopupOrder'
import { backToHome, useAppSelector, type RootState } from '../store'
import { Button, MyAppText, Question } from '../ui'
import { selectSettlement } from './settlement'

/** Another till has deleted or cancelled all that was to be paid here. */
export function hasNothingLeft(state: RootState): boolean {
  const { orders, ended } = selectSettlement(state)
  return orders.length === 0 && ended.length > 0
}

/** Stands in place of the receipt, and says what guests get back of these orders until they have it. */
export function EndedPopup() {
  const { ended } = useAppSelector(selectSettlement)
  return (
    <Question
      icon="cancel"
      tone="red"
      heading={string(paymentRefusal(ended[0])!)}
      onClose={backToHome}
      footer={<Button main grow title={string('goBackToOrderDashboard')} onPress={backToHome} />}
    >
      {ended.map((order) => (
        <EndedOrder key={order._id} order={order} />
      ))}
    </Question>
  )
}

function EndedOrder({ order }: { order: Order }) {
  const money = useMoney()
  const { bill } = useOrder(order.order_id)
  const amount = bill ? awaitedRefund(order, bill) : 0
  return (
    <>
      <MyAppText center size={20} weight="bold" tone="ink">
        {orderTitle(order)}
      </MyAppText>
      {amount > 0 && (
        <MyAppText center size={16} weight="medium" tone="red">
          {string('giveBack', { amount: money(amount) })}
        </MyAppText>
      )}
    </>
  )
}
