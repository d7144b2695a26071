/*
 * Lists the payments of one bill in a popup, as a table built from rows. Headings and attempts
 * share the same cell widths, gap and line style, which keeps the columns under their headings. If
 * a listed payment has failed, advice follows the rows. Without a bill the list is empty and the
 * headings stand alone.
 */
import { StyleSheet } from 'react-native'
import { isReceived, PaymentStatus } from '../common/orderStatus'
import { Colors, isTablet, Styles, u } from '../common/theme'
import { getDateTimeInFormat } from '../common/time'
import type { Payment } from '../database/schema'
import { useMoney } from '../shared/useMoney'
import { usePopupOrder } from '../shared/usePopupOrder'
import { useAppDispatch } from '../store'
import { setPopupVisible } from '../store/popup'
import { Button, Column, gutter, Icon, MyAppText, Popup, Row, Ruled, Section, useString } from '../ui'
import { orderTitle } from './orderLabels'
import { isListed } from './paymentState'

/** Every attempt to pay an order, the newest first, and what to tell a guest whose payment has failed. */
export function PaymentStatusDetailPopup() {
  const string = useString()
  const dispatch = useAppDispatch()
  const { order, bill } = usePopupOrder('paymentStatusDetailPopupVisible')
  // `filter` makes a new array, so the sort does not reorder the bill's own payments. Subtracting
  // a from b puts the larger epoch first: 200 comes before 100, and a payment without an epoch
  // counts as 0 and goes behind both.
  const payments = (bill?.payments ?? []).filter(isListed).sort((a, b) => (b.epoch ?? 0) - (a.epoch ?? 0))
  const close = () => dispatch(setPopupVisible('paymentStatusDetailPopupVisible', false))
  return (
    <Popup
      width={850}
      title={string('paymentDetails')}
      header={{ subHeading: string('viewDetailedBreakdownOfPaymentsDone') }}
      onClose={close}
      top={
        <>
          {order && (
            <MyAppText size={16} weight="bold" tone="ink" style={styles.order}>
              {orderTitle(order)}
            </MyAppText>
          )}
          <Row gap={gap} style={[styles.line, styles.headings]}>
            {columns.map((column) => (
              <MyAppText key={column} size={14} tone="quiet" style={cells[column]}>
                {string(column)}
              </MyAppText>
            ))}
          </Row>
        </>
      }
      footer={<Button main grow title={string('okayGotIt')} onPress={close} />}
    >
      <Ruled>
        {payments.map((payment, at) => (
          <Attempt key={payment.payment_id ?? at} payment={payment} />
        ))}
      </Ruled>
      {payments.some(hasFailed) && (
        <Section>
          <Row gap={12} style={styles.advice}>
            <Icon name="info" size={u(24)} color={Colors.amberInk} />
            <Column grow gap={4}>
              <MyAppText size={14}>{string('inCaseOfPaymentFailure')}</MyAppText>
              <MyAppText size={14}>{string('anyAmountDeductedAtCustomer')}</MyAppText>
            </Column>
          </Row>
        </Section>
      )}
    </Popup>
  )
}

function Attempt({ payment }: { payment: Payment }) {
  const string = useString()
  const money = useMoney()
  // A description on a payment without the failed status is not shown.
  const reason = hasFailed(payment) ? payment.error_desc : null
  return (
    <Row gap={gap} style={styles.line}>
      <MyAppText size={14} tone="ink" money style={cells.amount}>
        {money(payment.amount)}
      </MyAppText>
      <MyAppText size={14} style={cells.paymentMethod}>
        {payment.payment_method}
      </MyAppText>
      <MyAppText size={14} style={cells.time}>
        {getDateTimeInFormat((payment.epoch ?? 0) * 1000, 'hh:mm A')}
      </MyAppText>
      <MyAppText size={14} weight="bold" tone={isReceived(payment) ? 'green' : 'red'} style={cells.status}>
        {string(isReceived(payment) ? 'successful' : 'failed')}
      </MyAppText>
      {(isTablet || Boolean(reason)) && (
        <MyAppText size={14} tone="quiet" style={cells.reason}>
          {reason}
        </MyAppText>
      )}
    </Row>
  )
}

const hasFailed = ({ status }: Payment) => status === PaymentStatus.Failed

/** A phone has no room for the last: there a reason stands under its attempt. */
const columns = (['amount', 'paymentMethod', 'time', 'status', 'reason'] as const).slice(0, isTablet ? 5 : 4)

/**
 * Used by the headings and the attempts alike; different gaps would shift the columns apart.
 */
const gap = isTablet ? 12 : 8

/**
 * Keyed by the names in `columns`, so a new column needs its cell here. The payment method takes
 * the space that the other cells leave. On a phone the reason's full width, together with the
 * wrapping of the line, pushes it onto a row of its own.
 */
const cells = StyleSheet.create({
  amount: { minWidth: u(isTablet ? 128 : 102), paddingRight: u(isTablet ? 16 : 0), textAlign: 'right' },
  paymentMethod: Styles.grow,
  time: { width: u(isTablet ? 96 : 66) },
  status: { width: u(isTablet ? 104 : 78) },
  reason: { width: isTablet ? u(240) : '100%' },
})

const styles = StyleSheet.create({
  order: { paddingHorizontal: gutter, paddingVertical: u(12) },
  line: { flexWrap: 'wrap', paddingHorizontal: gutter, paddingVertical: u(12) },
  headings: { backgroundColor: Colors.mist },
  advice: { padding: u(12), borderRadius: u(8), backgroundColor: Colors.amberTint },
})
