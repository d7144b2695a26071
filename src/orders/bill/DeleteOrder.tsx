/*
 * Shows a question with a link that either opens the delete popup or explains the refusal.
 * deleteRefusal is asked twice: while drawing, for the colour, and on the press, for the decision.
 */
import { StyleSheet } from 'react-native'
import { Colors, Styles, u } from '../../common/theme'
import type { Bill, Order } from '../../database/schema'
import { showToast } from '../../platform/toast'
import { openPopup } from '../../shared/openPopup'
import { useAppStore } from '../../store'
import { Button, MyAppText, Row, useString, useTooltip } from '../../ui'
import { deleteRefusal } from '../orderRules'

interface DeleteOrderProps {
  orderDetailInfo: Order
  orderBillingInfo: Bill
}

/** The way to delete an order. Where that can't be done the link is grey, and a press tells why. */
export function DeleteOrder({ orderDetailInfo: order, orderBillingInfo: bill }: DeleteOrderProps) {
  const string = useString()
  const store = useAppStore()
  const [tooltip, showTooltip] = useTooltip()

  // The network state is read from the store at the press, not subscribed to, so the connection at
  // that moment decides. Being offline is told in a tooltip beside the link, other refusals in a
  // toast.
  const deleteOrder = () => {
    const refusal = deleteRefusal(order, bill, store.getState().user.netStatus)
    if (refusal === 'needToBeOnlineToDeleteOrder') showTooltip(string(refusal))
    else if (refusal) showToast(string(refusal))
    else openPopup(store, 'deletePaymentVisible', { orderId: order.order_id, permission: 'CAN_DELETE_ORDER' })
  }
  // The colour is worked out as if online, so a lost connection alone does not turn the link grey.
  return (
    <Row gap={8} style={styles.row}>
      <MyAppText size={14} tone="quiet" style={Styles.grow}>
        {string('wantToDeleteThisOrder')}
      </MyAppText>
      <Button
        kind="dangerLink"
        title={string('deleteOrder')}
        color={deleteRefusal(order, bill, true) ? Colors.hint : undefined}
        onPress={deleteOrder}
        textStyle={styles.link}
      />
      {tooltip}
    </Row>
  )
}

const styles = StyleSheet.create({
  row: { marginTop: u(16), marginRight: u(4) },
  link: { fontSize: u(14) },
})
