/*
 * Draws a bill as one column: the fees that lead to the total, the total, what comes after it, the
 * money received, then refunds and deletion. A guest's share, when given, replaces the bill as
 * source of total, paid amount, lines, payments and refunds, while the actions still get the whole
 * order and bill. Which actions are offered follows from edit, a running terminal payment, the
 * dashboard tab and the order itself.
 */
import { StyleSheet, View } from 'react-native'
import { guestLines } from '../../billing/guestShares'
import { splitAtTotal } from '../../billing/platforms'
import { refundsOf, refundsOfGuest } from '../../billing/refunds'
import { AppConstants } from '../../common/appConstants'
import { paymentRefusal } from '../../common/orderEnding'
import { isScheduledOrder } from '../../common/orderStatus'
import { Colors, u } from '../../common/theme'
import type { Bill, BillFeeLine, BillGuest, Order } from '../../database/schema'
import { useMoney } from '../../shared/useMoney'
import { useAppSelector, useAppStore } from '../../store'
import { selectGlobalSettings } from '../../store/selectors/restaurant'
import { MyAppText, useString } from '../../ui'
import { isAutoSynced } from '../orderRules'
import { panel } from '../panelStyles'
import { Adjustments, addRemoveServiceCharge } from './Adjustments'
import { BillLine, DottedRule } from './BillLine'
import { getFeeName, getSuccessPaymentMethods, serviceCharge } from './billTexts'
import { DeleteOrder } from './DeleteOrder'
import { PaymentMethods } from './PaymentMethods'
import { RefundTile } from './RefundTile'

/**
 * The common shape of a bill's fees and a guest's lines, so that feeLine can draw both.
 */
type Fee = Pick<BillFeeLine, 'id' | 'fee_name' | 'fee'>

interface BillTotalProps {
  orderDetailInfo: Order
  orderBillingInfo: Bill
  /** Only this guest's share of a split bill. */
  guestBill?: BillGuest
  /** Without it the bill is only read. */
  edit?: boolean
  /** A payment is under way on the card terminal. */
  isOnlinePaymentProcessing?: boolean
}

/** The bill line by line, what was paid of it, and what can still be done about it. */
export function BillTotal(props: BillTotalProps) {
  const { orderDetailInfo: order, orderBillingInfo: bill, guestBill, edit, isOnlinePaymentProcessing } = props
  const string = useString()
  const money = useMoney()
  const store = useAppStore()
  const orderTab = useAppSelector(({ dashboard }) => dashboard.orderTab)
  const mayWaive = useAppSelector((state) => selectGlobalSettings(state)?.skip_service_chrg === 1)
  const { bill_total, paid } = guestBill ?? bill
  // A guest's lines all stand above the total; only a whole bill is split around it.
  const { above, below } = guestBill
    ? { above: guestLines(guestBill), below: [] }
    : splitAtTotal<Fee>(bill.fees, order, bill_total)
  const payments = getSuccessPaymentMethods(bill, guestBill?.guest_id)
  // Without edit this is false too, as undefined counts as no.
  const isFree = Boolean(edit) && !isOnlinePaymentProcessing
  const isRunningTab = orderTab === AppConstants.RUNNING_TAB
  // Outside the running tab only pay_with_cash === 1 counts. Within it, an order not placed by the
  // user counts as well, whatever its pay_with_cash is.
  const isPaidToStaff = (isRunningTab && order.order_by !== AppConstants.kOrderByUser) || order.pay_with_cash === 1
  const mayChange = isFree && isPaidToStaff && !paymentRefusal(order)
  // The two amounts are independent: with 5 given and 3 open, two tiles appear, and an amount of 0
  // shows none.
  const { given, open } = guestBill ? refundsOfGuest(guestBill.guest_id, bill) : refundsOf(order, bill)
  const refund = { order, orderBillingInfo: bill, canGive: Boolean(edit) }

  // Position can serve as key because the lists above and below the total are separate arrays. A
  // fee of zero keeps its line, in the quiet tone.
  const feeLine = (fee: Fee, position: number) => {
    const name = getFeeName(fee, order, bill)
    const includesTax = order.platform === 'corvana' && fee.id?.toLowerCase() === 'delivery'
    // All four conditions must hold for the cross to show. Pressing it passes false to
    // addRemoveServiceCharge, which is the removing direction.
    const isWaivable = fee.id === serviceCharge && isFree && isRunningTab && mayWaive
    return (
      <BillLine
        key={position}
        label={
          <>
            {name}
            {includesTax && (
              <MyAppText size={12} tone="quiet">
                {string('deliverySST')}
              </MyAppText>
            )}
          </>
        }
        value={money(fee.fee)}
        look={fee.fee ? undefined : 'quiet'}
        remove={isWaivable && { name, onPress: () => addRemoveServiceCharge(store.dispatch, order, false) }}
      />
    )
  }
  // What a delivery platform has told its guests to pay stays, whatever staff take off or add.
  const mayAdjust = orderTab !== AppConstants.PAST_TAB && !isAutoSynced(order)
  // During a terminal payment Adjustments stays in place but is held, whereas the link to delete
  // disappears. Scheduled orders never get that link, and the scheduled tab shows no refund tiles.
  return (
    <View style={[panel.block, styles.bill]}>
      <MyAppText size={16} weight="bold" tone="ink" style={styles.heading}>
        {`${string('billTotal')} ${money(bill_total)}`}
      </MyAppText>
      {above.map(feeLine)}
      {edit && mayAdjust && <Adjustments order={order} bill={bill} isHeld={!isFree} />}
      <DottedRule />
      <BillLine look="total" label={string('billTotal')} value={money(bill_total)} />
      {below.map(feeLine)}
      <BillLine label={string('paid')} value={money(paid)} />
      {payments.length > 0 && <PaymentMethods order={order} payments={payments} mayChange={mayChange} />}
      {orderTab !== AppConstants.SCHEDULED_TAB && (
        <>
          {given > 0 && <RefundTile {...refund} amount={given} isGiven />}
          {open > 0 && <RefundTile {...refund} amount={open} isGiven={false} />}
        </>
      )}
      {isFree && !isScheduledOrder(order) && <DeleteOrder orderDetailInfo={order} orderBillingInfo={bill} />}
    </View>
  )
}

const styles = StyleSheet.create({
  bill: { paddingBottom: u(16), borderTopWidth: u(8), borderTopColor: Colors.mist },
  heading: { paddingTop: u(16), paddingBottom: u(8) },
})
