/*
 * Shows a strip with the customer's name and table and a button that opens the payment screen for
 * this one order. It does not check whether cash was asked for, so the caller decides when it
 * appears.
 */
import { StyleSheet } from 'react-native'
import { Colors, Styles, u } from '../../common/theme'
import type { Bill, Order } from '../../database/schema'
import { openPaymentScreen } from '../../shared/openPaymentScreen'
import { useMoney } from '../../shared/useMoney'
import { useAppStore } from '../../store'
import { Button, Column, Icon, MyAppText, Row, useString } from '../../ui'

/** A guest who pays in cash asks for somebody to come for it. */
export function CustomerRequestInfo({ order, bill, isHeld }: { order: Order; bill: Bill; isHeld: boolean }) {
  const string = useString()
  const money = useMoney()
  const store = useAppStore()
  // The payment screen takes a list of ids; a null id is passed as an empty string.
  const collectPaymentAction = () => openPaymentScreen(store, { orderIds: [order.order_id ?? ''] })
  // While isHeld is set only the button goes, and the request stays readable. The button names the
  // bill's balance, what is still open, rather than its total.
  return (
    <Column gap={8} style={styles.strip}>
      <MyAppText size={16} weight="bold" tone="ink">
        {string('customerRequests')}
      </MyAppText>
      <Row gap={12}>
        <Icon name="cash" size={u(28)} color={Colors.amberInk} />
        <MyAppText size={14} style={[Styles.grow, styles.request]}>
          {string('cashCollectionRequests', { customerName: order.name })}
          <MyAppText size={14} weight="bold">
            {string('tableNo', { tableNo: order.table_no })}
          </MyAppText>
        </MyAppText>
      </Row>
      {!isHeld && (
        <Button
          kind="outline"
          title={string('collectPayment', { amount: money(bill.balance) })}
          onPress={collectPaymentAction}
        />
      )}
    </Column>
  )
}

const styles = StyleSheet.create({
  strip: { paddingHorizontal: u(16), paddingVertical: u(12), backgroundColor: Colors.customerReqInfoBgColor },
  // The text has a blank after its line break.
  request: { whiteSpace: 'pre-line' } as object,
})
