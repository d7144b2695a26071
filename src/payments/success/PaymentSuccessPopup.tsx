import { useRef } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { sum } from '../../billing/amounts'
import { refundsOf } from '../../billing/refunds'
import { isReceived } from '../../common/orderStatus'
import { Colors, isTablet, touch, u } from '../../common/theme'
import type { Bill, Order } from '../../database/schema'
import { string, type TextKey } from '../../i18n'
import { useBackPress } from '../../platform/backPress'
import { openPopup } from '../../shared/openPopup'
import { useMoney } from '../../shared/useMoney'
import { backToHome, useAppSelector, useAppStore } from '../../store'
import { Button, Column, Figure, gutter, Icon, MyAppText, Popup, Row, Ruled } from '../../ui'
import { deleteColumn, PaidBillRow } from '../PaidBillRow'
import { printFinalBill } from '../printBill'
import { paidOfDue, selectSettlement, type Settlement } from '../settlement'
import { getUserName } from '../titles'
import { selectChange } from './change'

/** Ends a settlement: what was paid and how, the change to hand back, and the way to the desk. */
export function PaymentSuccessPopup() {
  const store = useAppStore()
  const money = useMoney()
  const settlement = useAppSelector(selectSettlement)
  const change = useAppSelector(selectChange)
  const {
    bills: [bill],
    orders: [order],
  } = settlement
  const email = () => openPopup(store, 'emailPopupVisible', { orderId: settlement.orderIds[0] })
  const print = () => printFinalBill(store, { ...settlement, guestId: null })

  return (
    <Popup width={600} scrolls={false}>
      <BackKey />
      <View style={styles.banner}>
        <View style={styles.tick}>
          <Icon name="check" size={u(40)} color={Colors.greenInk} />
        </View>
      </View>
      <PaymentDetails {...settlement} />
      {settlement.kind !== 'merged' && order && bill && <PaymentMethodTable order={order} bill={bill} />}
      {change > 0 && (
        <Row gap={8} style={styles.change}>
          <MyAppText size={isTablet ? 18 : 16} weight="medium" tone="ink" style={styles.changeLabel}>
            {`${string('returnBalAmt')}:`}
          </MyAppText>
          <Figure size={isTablet ? 48 : 32}>{money(change)}</Figure>
        </Row>
      )}
      <Column gap={12} style={styles.buttons}>
        <Row gap={12}>
          <Button grow kind="outline" icon="mail" title={string('email')} onPress={email} />
          <Button grow kind="outline" icon="print" title={string('print')} onPress={print} />
        </Row>
        <Button main title={string('goBackToOrderDashboard')} onPress={backToHome} />
      </Column>
    </Popup>
  )
}

function PaymentDetails({ kind, bills, orders }: Settlement) {
  const money = useMoney()
  const order = kind === 'merged' ? undefined : orders[0]
  return (
    <View style={styles.details}>
      {order && (
        <MyAppText center size={18} weight="medium" tone="ink">
          {`#${order.order_seq} ${getUserName(order, 'corvana')}'s ${string('order')}`}
        </MyAppText>
      )}
      <Figure size={32} align="center">
        {money(sum(bills, paidOfDue))}
      </Figure>
      <MyAppText size={16} tone="quiet">
        {string('paidSuccessfulBy')}
      </MyAppText>
      {order && <MyAppText size={14} tone="quiet">{`${string('invoiceNoLabel')}: #${order.order_no}`}</MyAppText>}
    </View>
  )
}

/** With what has gone back or still has to, so that the rows come to what was paid. */
function PaymentMethodTable({ order, bill }: { order: Order; bill: Bill }) {
  const list = useRef<ScrollView>(null)
  const { given, open } = refundsOf(order, bill)
  return (
    <>
      <Row between style={styles.headings}>
        <MyAppText size={14} weight="medium" tone="quiet">
          {string('paymentMethod')}
        </MyAppText>
        <MyAppText size={14} weight="medium" tone="quiet">
          {string('amountPaid')}
        </MyAppText>
      </Row>
      <ScrollView ref={list} style={styles.table} onContentSizeChange={() => list.current?.scrollToEnd()}>
        <Ruled>
          {bill.payments.filter(isReceived).map((payment) => (
            <PaidBillRow key={payment.payment_id} payment={payment} />
          ))}
          {given > 0 && <RefundRow name="refundGiven" amount={given} />}
          {open > 0 && <RefundRow name="refund" amount={open} />}
        </Ruled>
      </ScrollView>
    </>
  )
}

function RefundRow({ name, amount }: { name: TextKey; amount: number }) {
  const money = useMoney()
  return (
    <Row between style={styles.refund}>
      <MyAppText size={16} weight="medium" tone="ink">
        {string(name)}
      </MyAppText>
      <MyAppText money size={16} weight="bold" tone="ink">
        {money(-amount)}
      </MyAppText>
    </Row>
  )
}

/** The popup has no cross, as nothing is left to do beneath it; the device's back key leads to the desk. */
function BackKey() {
  useBackPress(() => {
    backToHome()
    return true
  })
  return null
}

const styles = StyleSheet.create({
  banner: { height: u(96), alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.green },
  tick: { padding: u(12), borderRadius: 999, backgroundColor: Colors.white },
  details: { alignItems: 'center', paddingHorizontal: gutter, paddingVertical: u(16) },
  headings: {
    marginHorizontal: gutter,
    paddingRight: deleteColumn,
    paddingBottom: u(6),
    borderBottomWidth: 1,
    borderBottomColor: Colors.line,
  },
  table: { paddingHorizontal: gutter },
  refund: { minHeight: touch(isTablet ? 56 : 48), paddingRight: deleteColumn },
  change: { minHeight: u(80), paddingHorizontal: gutter, backgroundColor: Colors.redTint },
  changeLabel: { maxWidth: '36%' },
  buttons: { paddingHorizontal: gutter, paddingTop: u(16), paddingBottom: u(24) },
})
