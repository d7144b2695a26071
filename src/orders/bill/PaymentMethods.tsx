/*
 * Lists the payments it is given below a dotted rule, with a heading line that can lead to the
 * payment screen. It does no filtering itself: the caller passes the payments to show and decides
 * whether they may be changed.
 */
import { StyleSheet, View } from 'react-native'
import { AppConstants } from '../../common/appConstants'
import { u } from '../../common/theme'
import type { Order, Payment } from '../../database/schema'
import { openPaymentScreen } from '../../shared/openPaymentScreen'
import { useMoney } from '../../shared/useMoney'
import { useAppStore } from '../../store'
import { MyAppText, Touchable, useString, useTooltip } from '../../ui'
import { controlWidth } from '../panelStyles'
import { BillLine, BillLink, DottedRule } from './BillLine'

interface PaymentMethodsProps {
  order: Order
  payments: readonly Payment[]
  /** Offers the way to the payment screen, where a payment can be deleted and taken anew. */
  mayChange: boolean
}

/** How the money came in. */
export function PaymentMethods({ order, payments, mayChange }: PaymentMethodsProps) {
  const string = useString()
  const store = useAppStore()
  const change = () => openPaymentScreen(store, { orderIds: [order.order_id ?? ''] })
  // With mayChange false the child of BillLine is false, not null or undefined, so its ?? does not
  // fall back to the value and cross, and the right side stays empty.
  return (
    <>
      <DottedRule />
      <BillLine label={string('paymentMethod')}>
        {mayChange && <BillLink title={string('change')} onPress={change} />}
      </BillLine>
      {payments.map((payment, position) => (
        <Method key={payment.payment_id ?? position} payment={payment} />
      ))}
    </>
  )
}

/**
 * Each payment has its own tooltip state, so a voucher's details open at its own line. Only a
 * voucher can be pressed and is underlined.
 */
function Method({ payment }: { payment: Payment }) {
  const string = useString()
  const money = useMoney()
  const [tooltip, showTooltip] = useTooltip()
  const isVoucher = payment.payment_channel === AppConstants.kOfflineVoucher
  const explain = () =>
    showTooltip(string('voucherDetails', { voucherTitle: payment.title, voucherCode: payment.code }))
  // Built once and used with or without the touchable around it. A missing payment method leaves
  // just the amount in brackets.
  const paymentTitle = (
    <MyAppText size={14} tone="ink" style={[styles.title, isVoucher && styles.voucher]}>
      {`${payment.payment_method ?? ''} (${money(payment.amount)})`}
    </MyAppText>
  )
  return (
    <View style={styles.method}>
      {isVoucher ? (
        <Touchable onPress={explain} style={styles.target}>
          {paymentTitle}
        </Touchable>
      ) : (
        paymentTitle
      )}
      {tooltip}
    </View>
  )
}

/**
 * The right margin is as wide as the cross in BillLine.
 */
const styles = StyleSheet.create({
  method: { marginRight: controlWidth },
  target: { justifyContent: 'center' },
  title: { paddingVertical: u(4), textAlign: 'right', fontVariant: ['tabular-nums'] },
  voucher: { textDecorationLine: 'underline' },
})
