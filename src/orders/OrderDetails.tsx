/*
 * Draws the panel of one order and decides what in it can be edited. The panel joins the terminal
 * payment and the terminal popup's flag into one hold, and hands that down to the customer's
 * request, the dishes, the voided dishes and the bill. While the order is being declined, the
 * decline form takes the place of the scrolled blocks, the terminal view and the foot. The hook
 * that completes a paid order runs whichever of the two is drawn.
 */
import { memo } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { isRunningOrder, isScheduledOrder } from '../common/orderStatus'
import { Colors, Styles, u } from '../common/theme'
import type { Bill, Order } from '../database/schema'
import { Draft } from '../platform/Draft'
import { useAfterPaint } from '../platform/useAfterPaint'
import { useAppSelector } from '../store'
import { NoteAlert, useString } from '../ui'
import { AcceptDeclineButton } from './actions/AcceptDeclineButton'
import { useZeroStepOrdering } from './actions/useZeroStepOrdering'
import { BillTotal } from './bill/BillTotal'
import { CustomerDetails } from './customer/CustomerDetails'
import { CustomerRequestInfo } from './customer/CustomerRequestInfo'
import { DeclineOrder } from './decline/DeclineOrder'
import { useIsDeclining } from './decline/useIsDeclining'
import { DishSection } from './dishes/DishSection'
import { VoidSection } from './dishes/VoidSection'
import { isActionRequiredTagVisibleForOrderStatusFive, orderTitle } from './orderLabels'
import { isCashRequested, isStillOpenToChange } from './orderRules'
import { PineLabPaymentView } from './terminal/PineLabPaymentView'
import { useTerminalPayment } from './terminal/useTerminalPayment'

interface OrderDetailsProps {
  orderDetailObj: Order
  orderBillingObj: Bill
  /** Where the panel lies over the list, the way back to it. */
  onBack?(): void
}

/** Everything about one order and what can be done with it. Nothing of one order's panel stays for the next. */
export const OrderDetails = memo(function OrderDetails(props: OrderDetailsProps) {
  // The key is the record's `_id`: another order gets a fresh panel with its local state started
  // over, while a new record of the same order keeps it. Without the key, React would reuse the
  // state of the order shown before.
  return <Panel key={props.orderDetailObj._id} {...props} />
})

function Panel({ orderDetailObj: order, orderBillingObj: bill, onBack }: OrderDetailsProps) {
  const string = useString()
  const isDeclining = useIsDeclining(order)
  // This value is part of the hold, feeds the payment view above the foot, and goes to the foot
  // itself, whose buttons then lead back to the payment.
  const pineLabPaymentObj = useTerminalPayment(order, bill)
  const isTerminalShown = useAppSelector(({ popup }) => popup.openPineLabTerminalVisible)
  useZeroStepOrdering(order, bill)
  // The bill's lines are half of the panel and mostly below its edge: they follow a frame after the rest.
  const isBillDrawn = useAfterPaint(true, false)

  // The amount on the card terminal is fixed: nothing may change the bill under it.
  const isHeld = pineLabPaymentObj !== null || isTerminalShown
  // Running opens different parts under different conditions. Customer details need this alone;
  // dishes open for a scheduled order too, but close under a hold; voided dishes need a running
  // order, no hold and a bill still open to change. A running order on the terminal, for example,
  // keeps its customer details editable while its dishes are locked.
  const isRunning = isRunningOrder(order)
  return (
    <View role="region" aria-label={orderTitle(order)} style={[Styles.grow, styles.panel]}>
      <CustomerDetails orderDetailInfo={order} orderBillingInfo={bill} edit={isRunning} onBack={onBack} />
      {isActionRequiredTagVisibleForOrderStatusFive(order) && (
        <View style={styles.note}>
          <NoteAlert desc={string('itemUpdateDesc')} />
        </View>
      )}
      {isDeclining ? (
        <Draft>
          <DeclineOrder orderDetailInfo={order} />
        </Draft>
      ) : (
        <>
          <ScrollView style={Styles.grow}>
            {isCashRequested(order, bill) && <CustomerRequestInfo order={order} bill={bill} isHeld={isHeld} />}
            {order.items.length > 0 && (
              <DishSection
                orderDetailInfo={order}
                edit={!isHeld && (isRunning || isScheduledOrder(order))}
                isOnlinePaymentProcessing={isHeld}
              />
            )}
            {order.void_items.length > 0 && (
              <VoidSection order={order} edit={!isHeld && isRunning && isStillOpenToChange(order, bill)} />
            )}
            {isBillDrawn && (
              <BillTotal orderDetailInfo={order} orderBillingInfo={bill} edit isOnlinePaymentProcessing={isHeld} />
            )}
          </ScrollView>
          {pineLabPaymentObj && <PineLabPaymentView payment={pineLabPaymentObj} bill={bill} />}
          <AcceptDeclineButton orderDetailInfo={order} orderBillingInfo={bill} pineLabPaymentObj={pineLabPaymentObj} />
        </>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  panel: { backgroundColor: Colors.white },
  note: { paddingHorizontal: u(16), paddingTop: u(12) },
})
