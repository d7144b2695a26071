/*
 * Puts the balance above one of two button rows: one for an order still in progress, one for an
 * order that is over. `usePressing` wraps the actions of both rows, email apart: on a press it
 * looks at the terminal first, then runs the action with the store, order and bill. Advancing a
 * step remembers the order record it was pressed on, and that keeps the step's button busy until
 * another record arrives.
 */
import { HandCoins } from 'lucide-react'
import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { isRunningOrder, OrderStatus } from '../../common/orderStatus'
import { isTablet, touch, u } from '../../common/theme'
import { nextStep, useRealm, type StaffStep } from '../../database'
import type { Bill, Order } from '../../database/schema'
import { useMoney } from '../../shared/useMoney'
import { useAppStore, type AppStore, type PineLabPaymentInfo } from '../../store'
import { Button, Column, Figure, IconButton, MyAppText, Row, useString } from '../../ui'
import { isAutoSynced, isMoneyDue, offersRevert, takesMoreDishes } from '../orderRules'
import { panel } from '../panelStyles'
import { PaymentCapsule } from '../PaymentCapsule'
import { paymentStateOf } from '../paymentState'
import { openPaymentProcessing } from '../terminal/terminalPayment'
import {
  addItemHandler,
  declineOrder,
  emailButtonHandler,
  goForPrint,
  revertOrderHandler,
  settleHandler,
  updateOrderStatus,
} from './orderActions'

interface BarProps {
  orderDetailInfo: Order
  orderBillingInfo: Bill
  /** While a guest is at the card terminal, the buttons lead there. */
  pineLabPaymentObj: PineLabPaymentInfo | null
}

/** The foot of the order panel: what is due, and what staff can do with the order now. */
export function AcceptDeclineButton(props: BarProps) {
  const { orderDetailInfo: order, orderBillingInfo: bill, pineLabPaymentObj } = props
  // A newly scheduled order is not running yet but still waits for staff, so it gets the running
  // buttons. Anything else that is not running counts as finished.
  const isOver = !isRunningOrder(order) && order.order_status !== OrderStatus.ScheduledNew
  return (
    <View style={[panel.foot, pineLabPaymentObj && styles.flat]}>
      <Balance bill={bill} />
      <Row gap={8} style={[panel.buttons, pineLabPaymentObj && styles.elsewhere]}>
        {isOver ? <FinishedButtons {...props} /> : <RunningButtons {...props} />}
      </Row>
    </View>
  )
}

function Balance({ bill }: { bill: Bill }) {
  const string = useString()
  const amount = useMoney()(bill.balance)
  // The capsule does not say failed here: that state is turned into `unpaid`, which has the same
  // danger colour, so only the word differs.
  const state = paymentStateOf(bill)
  return (
    <Row gap={8}>
      <Column gap={2}>
        <MyAppText size={14} tone="quiet">
          {string('balanceAmt')}
        </MyAppText>
        <PaymentCapsule state={state === 'failed' ? 'unpaid' : state} />
      </Column>
      <Figure size={28}>{amount}</Figure>
    </Row>
  )
}

/**
 * `satisfies` makes the compiler demand a title for each staff step, and `as const` keeps the
 * values as literal string keys.
 */
const stepTitles = {
  accept: 'accept',
  startPreparing: 'startPreparing',
  markPrepared: 'markPrepared',
  complete: 'completeOrder',
} as const satisfies Record<StaffStep, string>

function RunningButtons(props: BarProps) {
  const { orderDetailInfo: order, orderBillingInfo: bill } = props
  const string = useString()
  const realm = useRealm()
  const pressing = usePressing(props)
  // A step is under way until its write has come back as a new record.
  const [written, setWritten] = useState<Order | null>(null)
  // The next step picks the layout: `accept` stands beside a decline button, another step beside
  // the tiles for adding, printing and settling. With no next step the tiles remain and the step
  // button is left out.
  const step = nextStep(order)
  // Marks the record only if the step was written. The busy check compares by identity, so the
  // next record of this order, a new object, frees the button without a reset. If nothing was
  // written, nothing is marked and the button can be pressed again.
  const advance = (store: AppStore, pressed: StaffStep) => {
    if (updateOrderStatus(store, realm, order, pressed)) setWritten(order)
  }
  return (
    <>
      {step === 'accept' ? (
        <Button main grow kind="dangerOutline" title={string('decline')} onPress={pressing(declineOrder)} />
      ) : (
        <>
          {takesMoreDishes(order) && (
            <IconButton icon="add" title={string('addItem')} onPress={pressing(addItemHandler)} style={panel.tile} />
          )}
          <IconButton icon="print" title={string('print')} onPress={pressing(goForPrint)} style={panel.tile} />
          {isMoneyDue(bill) && (
            <IconButton
              primary
              icon={HandCoins}
              title={string('settle')}
              onPress={pressing(settleHandler)}
              style={panel.tile}
            />
          )}
        </>
      )}
      {step && (
        <Button
          main
          kind="go"
          title={string(stepTitles[step])}
          busy={written === order}
          onPress={pressing((store) => advance(store, step))}
          style={[styles.button, styles.step]}
          textStyle={step !== 'accept' && styles.title}
        />
      )}
    </>
  )
}

function FinishedButtons(props: BarProps) {
  const { orderDetailInfo: order } = props
  const string = useString()
  const store = useAppStore()
  const pressing = usePressing(props)
  const look = { main: true, grow: true, style: styles.button, textStyle: styles.title }
  return (
    <>
      {offersRevert(order) && (
        <Button
          {...look}
          kind="dangerOutline"
          title={string('revertOrder')}
          onPress={pressing(revertOrderHandler)}
          dimmed={isAutoSynced(order)}
        />
      )}
      <Button {...look} kind="outline" title={string('print')} onPress={pressing(goForPrint)} />
      <Button {...look} title={string('email')} onPress={() => emailButtonHandler(store, order)} />
    </>
  )
}

/** Makes a button's handler of an action, which waits while the order is on the card terminal. */
function usePressing({ orderDetailInfo: order, orderBillingInfo: bill, pineLabPaymentObj }: BarProps) {
  const store = useAppStore()
  // The checks run at the press, in this order: a terminal payment of this order brings up its
  // processing view; otherwise an open terminal popup swallows the press; only then does the
  // action run. The flag is read from the store at that moment, so a handler made before the
  // terminal opened still sees it.
  return (action: (store: AppStore, order: Order, bill: Bill) => unknown) => () => {
    if (pineLabPaymentObj) openPaymentProcessing(store.dispatch, pineLabPaymentObj)
    else if (!store.getState().popup.openPineLabTerminalVisible) action(store, order, bill)
  }
}

const styles = StyleSheet.create({
  flat: { boxShadow: 'none' },
  elsewhere: { opacity: 0.5 },
  button: { minHeight: touch(60), paddingHorizontal: u(6) },
  step: { flex: 2, minWidth: 'min-content' } as object,
  title: { fontSize: u(isTablet ? 16 : 17), lineHeight: u(20) },
})
