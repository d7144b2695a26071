/*
 * Draws one order as a touchable card with a merge checkbox laid over it, and tells beforehand how
 * high that card will be. The frame takes selection and tick from the store, while the memoised
 * contents get plain values as props and so need no new render when only the selection changes.
 * The checkbox writes to the same list of ids that the frame reads. Height and layout rest on the
 * same constants and second-line rule, so they have to be changed together.
 */
import { memo } from 'react'
import { StyleSheet, View } from 'react-native'
import { showOrderStatusTag } from '../common/orderTexts'
import { Colors, isTablet, Styles, touch, u } from '../common/theme'
import type { Bill, Order } from '../database/schema'
import { TableName } from '../orders/customer/ActiveTableBox'
import { isActionRequired, orderTitle, placeCode } from '../orders/orderLabels'
import { PaymentCapsule } from '../orders/PaymentCapsule'
import { paymentStateOf, type PaymentState } from '../orders/paymentState'
import { ActionCreators, ActionTypes, useAppSelector, useAppStore } from '../store'
import { Capsule, MyAppText, Row, Tick, Touchable, useString } from '../ui'
import { Age } from './Age'
import type { BellRules } from './bell'
import { cardGap } from './CardGrid'
import { ItemAddedBell, useAddedDishesBell } from './ItemAddedBell'

interface OrderRowProps {
  orderDetailInfo: Order
  orderBillingInfo: Bill
  /** On a tab whose bills can't be merged. */
  past: boolean
  /** Three capsules and the age don't fit side by side. */
  isNarrow: boolean
  bellRules: BellRules
  onTouch(orderId: string | null): void
  onOpen(orderId: string | null): void
}

const capsuleHeight = u(22)

/**
 * Asked by both rowHeight and Face; with different answers a card would be reckoned lower or
 * higher than its contents.
 */
const hasSecondLine = (order: Order, isNarrow: boolean) => isNarrow && isActionRequired(order)

/**
 * touch(44) is the title row. The u(52) is roughly 13 above it, a gap of 4, a capsule line of 22
 * and 13 left below; a second line adds its own 22 and another gap of 4.
 */
export const rowHeight = (order: Order, isNarrow: boolean): number =>
  touch(44) + u(52) + (hasSecondLine(order, isNarrow) ? capsuleHeight + u(4) : 0)

/** One order as a card. Being selected or ticked changes its frame alone. */
export const OrderRow = memo(function OrderRow(props: OrderRowProps) {
  const { orderDetailInfo: order, orderBillingInfo, past, isNarrow, bellRules, onTouch, onOpen } = props
  const { order_id } = order
  const isActiveOrder = useAppSelector(({ dashboard }) => dashboard.selectedOrderId === order_id)
  const isTicked = useAppSelector(({ dashboard }) => dashboard.mergeBillIds.includes(order_id!))
  // The hook stands first because || would skip it for an order that requires action, and React
  // needs the same hooks to run on each render.
  const rings = useAddedDishesBell(order, bellRules) || isActionRequired(order)
  const payment = paymentStateOf(orderBillingInfo)

  // The tick is the card's sibling, not its child, so its presses are handled apart from the
  // card's. Later styles win: a ringing card that is ticked keeps its orange ground inside a blue
  // border, and takes the blue tint once it is selected.
  return (
    <>
      <Touchable
        aria-current={isActiveOrder}
        onPressIn={() => onTouch(order_id)}
        onPressOut={() => onTouch(null)}
        onPress={() => onOpen(order_id)}
        style={[
          Styles.card,
          styles.card,
          rings && styles.waiting,
          (isActiveOrder || isTicked) && styles.highlighted,
          isActiveOrder && styles.active,
        ]}
      >
        <Face order={order} payment={payment} rings={rings} past={past} isNarrow={isNarrow} />
      </Touchable>
      {!past && <MergeTick order={order} isTicked={isTicked} disabled={payment === 'paid'} />}
    </>
  )
})

interface FaceProps {
  order: Order
  payment: PaymentState
  rings: boolean
  past: boolean
  isNarrow: boolean
}

const Face = memo(function Face({ order, payment, rings, past, isNarrow }: FaceProps) {
  const string = useString()
  const { orderStatusText, orderStatusColor } = showOrderStatusTag(order)
  const isHigh = hasSecondLine(order, isNarrow)
  // Made once and placed in one of two rows: on a line of its own if the card is high, otherwise
  // in front of the payment capsule.
  const status = (
    <>
      {isActionRequired(order) && <Capsule type="danger" title={string('actionRequired')} style={styles.capsule} />}
      {orderStatusText !== '' && <Capsule type={orderStatusColor} title={orderStatusText} style={styles.capsule} />}
    </>
  )
  return (
    <>
      <Row gap={8} style={[styles.top, !past && styles.besideTick]}>
        <MyAppText size={16} weight="bold" tone="ink" numberOfLines={2} style={styles.title}>
          {orderTitle(order)}
        </MyAppText>
        {rings && <ItemAddedBell />}
        {Boolean(order.table_no) && <TableBox table={channelCode(order)} />}
      </Row>
      {isHigh && (
        <Row gap={4} style={styles.bottom}>
          {status}
        </Row>
      )}
      <Row gap={4} style={styles.bottom}>
        {!isHigh && status}
        <PaymentCapsule state={payment} style={styles.capsule} />
        <Age order={order} />
      </Row>
    </>
  )
})

function TableBox({ table }: { table: string }) {
  return (
    <View style={styles.box}>
      <TableName table={table} tone="ink" />
    </View>
  )
}

interface MergeTickProps {
  order: Order
  isTicked: boolean
  disabled: boolean
}

const MergeTick = memo(function MergeTick({ order, isTicked, disabled }: MergeTickProps) {
  // Its label follows the language.
  useString()
  const orderId = order.order_id!
  const { dispatch, getState } = useAppStore()
  // Reads the list at the moment of the press, not from the last render, so the choice between
  // adding and removing rests on the current store.
  const toggle = () => {
    const { mergeBillIds } = getState().dashboard
    if (mergeBillIds.includes(orderId)) dispatch(ActionCreators.deleteMergeBillId(mergeBillIds, orderId))
    else dispatch({ type: ActionTypes.ADD_MERGE_BILL_IDS, payload: orderId })
  }
  return (
    <Touchable
      role="checkbox"
      aria-label={orderTitle(order)}
      aria-checked={isTicked}
      disabled={disabled}
      onPress={toggle}
      style={styles.tick}
    >
      <Tick chosen={isTicked} disabled={disabled} />
    </Touchable>
  )
})

/**
 * The key type admits null, so an order without a platform can be looked up and simply finds
 * nothing. Codes are not unique: deliver_eat and dego both give DE, so a code can't be turned back
 * into its platform.
 */
const platformCodes = new Map<string | null, string>(
  Object.entries({
    foodpanda: 'FP',
    grab: 'GF',
    deliver_eat: 'DE',
    lolol: 'LO',
    go_eat: 'GE',
    oddle: 'OD',
    whatsapp: 'WA',
    website: 'FV',
    dego: 'DE',
    beep_delivery: 'BD',
    hungry2u: 'HU',
    others: 'OP',
  }),
)

/**
 * An order from grab reads GF even though it has a table_no. A platform that isn't in the map
 * gives an empty text, and the box is still drawn, because Face asks only for table_no.
 */
const channelCode = (order: Order) =>
  order.platform === 'corvana' ? placeCode(order) : (platformCodes.get(order.platform) ?? '')

const inset = u(isTablet ? 12 : 10)
const blue = Colors.primaryBlue

/**
 * The tick is placed from the parent it shares with the card, so its left edge adds half the card
 * gap and the card's inset, goes u(13) further in and then back by half its own width to be
 * centred there.
 */
const styles = StyleSheet.create({
  // As high as its neighbour, with the title level with that one's.
  card: { flexGrow: 1, gap: u(4), paddingTop: u(13) - 1, paddingHorizontal: inset },
  waiting: { borderColor: `${Colors.amber}59`, backgroundColor: Colors.newItemLightOrange },
  highlighted: { borderColor: blue, boxShadow: `inset 0 0 0 1px ${blue}, inset 5px 0 0 ${blue}` },
  active: { backgroundColor: Colors.blueTint },
  // Painted last: what comes after a ringing bell needs a layer of its own.
  top: { zIndex: 1, height: touch(44) },
  // What takes a second line reaches beyond it, and the title stays level with its neighbour's.
  bottom: { height: capsuleHeight },
  title: { ...Styles.grow, lineHeight: u(20) },
  besideTick: { paddingLeft: u(36) },
  tick: {
    position: 'absolute',
    top: u(10),
    left: cardGap / 2 + inset + u(13) - touch(48) / 2,
    width: touch(48),
    height: touch(48),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: u(8),
  },
  box: {
    minWidth: u(52),
    maxWidth: u(88),
    minHeight: u(40),
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: u(6),
    borderWidth: 1,
    borderRadius: u(4),
    borderColor: Colors.lineStrong,
    backgroundColor: Colors.white,
  },
  capsule: {
    alignSelf: 'center',
    flexShrink: 1,
    minWidth: 'auto',
    minHeight: capsuleHeight,
    paddingVertical: u(2),
    paddingHorizontal: u(isTablet ? 6 : 5),
    borderRadius: u(13),
    backgroundColor: Colors.white,
  },
})
