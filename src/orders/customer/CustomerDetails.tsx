/*
 * Draws the head of an order: title, payment state and table, status capsules, customer, numbers,
 * schedule and address. CustomerDetails lays out the rows and hands the order to small components,
 * which return nothing or leave parts out when their data is missing or does not apply. Changes
 * are not made here: the links open popups with the order's id or dial a number, and the only
 * state kept is whether a long address is unfolded.
 */
import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { phoneOf } from '../../common/anonymousCustomer'
import { OrderStatus, OrderType } from '../../common/orderStatus'
import { showOrderStatusTag } from '../../common/orderTexts'
import { dialledNumber, shownNumber } from '../../common/phoneNumber'
import { Colors, Styles, touch, u } from '../../common/theme'
import type { Bill, Order } from '../../database/schema'
import { dialCall } from '../../shared/dialCall'
import { openPopup } from '../../shared/openPopup'
import { useAppSelector, useAppStore } from '../../store'
import { Button, Capsule, MyAppText, Row, ToolButton, useString } from '../../ui'
import { isActionRequired, orderTitle, placeCode } from '../orderLabels'
import { paymentStateOf } from '../paymentState'
import { ActiveTableBox } from './ActiveTableBox'
import { PaymentStatusDetail } from './PaymentStatusDetail'

interface CustomerDetailsProps {
  orderDetailInfo: Order
  orderBillingInfo: Bill
  /** Table and guest count can be changed. */
  edit?: boolean
  onBack?(): void
}

/** Whose order it is, where it goes and how it stands. */
export function CustomerDetails(props: CustomerDetailsProps) {
  const { orderDetailInfo: order, orderBillingInfo, edit = false, onBack } = props
  const string = useString()
  // The text may be empty, in which case no status capsule is drawn.
  const { orderStatusText, orderStatusColor } = showOrderStatusTag(order)
  const { order_id, order_type, order_status } = order
  // A cancelled order's capsule is red whatever colour came with its text.
  const isCancelled = order_status === OrderStatus.Cancelled
  // The table can be changed only for dine-in orders, even with edit on. An address is drawn only
  // when table_id is 'dl', so one stored on another order stays hidden.
  return (
    <View style={styles.block}>
      <Row gap={6} style={styles.top}>
        {onBack && <ToolButton icon="back" label={string('back')} onPress={onBack} style={styles.back} />}
        <MyAppText role="heading" size={18} weight="bold" tone="ink" numberOfLines={3} style={styles.title}>
          {orderTitle(order)}
        </MyAppText>
        <Row gap={6} style={styles.boxes}>
          <PaymentStatusDetail orderId={order_id} paymentStatusType={paymentStateOf(orderBillingInfo)} />
          <ActiveTableBox orderId={order_id} table={placeCode(order)} edit={edit && order_type === OrderType.DineIn} />
        </Row>
      </Row>
      <Row gap={6} style={styles.capsules}>
        {isActionRequired(order) && <Capsule type="danger" title={string('actionRequired')} />}
        {orderStatusText !== '' && <Capsule type={isCancelled ? 'danger' : orderStatusColor} title={orderStatusText} />}
      </Row>
      <Customer order={order} />
      <Row between style={styles.line}>
        <MyAppText size={14} tone="quiet">
          {string('invoiceNo', { invoiceNumber: order.order_no })}
        </MyAppText>
        <PlatformId order={order} />
        <GuestCount order={order} edit={edit} />
      </Row>
      {Boolean(order.sch_time) && (
        <MyAppText size={14} weight="bold" tone="ink" style={styles.paragraph}>
          {string('orderScheduled', { orderScheduled: order.sch_time })}
        </MyAppText>
      )}
      {order.address && order.table_id === 'dl' ? <Address address={order.address} /> : null}
    </View>
  )
}

/**
 * The number is prepared twice from the same dial code and phone, once for reading and once for
 * dialling. An empty phone leaves the name alone on the line.
 */
function Customer({ order }: { order: Order }) {
  const { name, dial_code } = order
  const phone = phoneOf(order)
  return (
    <Row between gap={8} style={styles.line}>
      <MyAppText size={14} tone="ink" numberOfLines={1} style={Styles.grow}>
        {name}
      </MyAppText>
      {phone !== '' && (
        <Link title={shownNumber(dial_code, phone)} onPress={() => dialCall(dialledNumber(dial_code, phone))} />
      )}
    </Row>
  )
}

function PlatformId({ order: { platform, op_no, fc_order_id, order_id } }: { order: Order }) {
  const string = useString()
  // Without an op_no the line still shows if fc_order_id is exactly null; undefined does not
  // count. So a foodpanda order with neither shows its order_id, while one with an fc_order_id but
  // no op_no shows nothing.
  if ((platform !== 'foodpanda' && platform !== 'grab') || (!op_no && fc_order_id !== null)) return null
  return (
    <MyAppText size={14} style={styles.shrinks}>
      <MyAppText size={14} weight="bold">
        {string(platform === 'grab' ? 'grabFoodId' : 'foodPandaId')}
      </MyAppText>
      {platform === 'grab' ? op_no : order_id}
    </MyAppText>
  )
}

function GuestCount({ order, edit }: { order: Order; edit: boolean }) {
  const string = useString()
  const store = useAppStore()
  // Any missing step on the way to pax gives undefined, which counts as switched off. The hook
  // stands before the early return because React needs the same hooks on each render.
  const isCounted = useAppSelector(({ realmReducer }) => realmReducer.restaurantDetail?.settings?.menu?.pax === 1)
  if (!isCounted || order.order_type !== OrderType.DineIn) return null
  return (
    <Row gap={4}>
      <MyAppText size={14} tone="ink">{`${order.pax ?? 0} ${string('pax')}`}</MyAppText>
      {edit && (
        <Link title={string('edit')} onPress={() => openPopup(store, 'editPaxVisible', { orderId: order.order_id })} />
      )}
    </Row>
  )
}

/**
 * Both the cut and the link depend on this length, so they have to share it: an address of 65
 * characters is shown without a link, one of 66 gets "show more".
 */
const shortAddress = 65

function Address({ address }: { address: string }) {
  const string = useString()
  // Starts folded, and keeps its value as long as the component stays mounted.
  const [isWhole, setIsWhole] = useState(false)
  return (
    <View>
      <MyAppText size={14} style={styles.paragraph}>
        <MyAppText size={14} weight="bold">
          {string('address')}
        </MyAppText>
        <MyAppText size={14} truncate={isWhole ? undefined : shortAddress}>
          {address}
        </MyAppText>
      </MyAppText>
      {address.length > shortAddress && (
        <Row style={styles.more}>
          <Link title={string(isWhole ? 'showLess' : 'showMore')} onPress={() => setIsWhole(!isWhole)} />
        </Row>
      )}
    </View>
  )
}

/**
 * The styles come after the spread, so they hold whatever the link object contains.
 */
const Link = (link: { title: string; onPress(): void }) => (
  <Button kind="link" {...link} style={styles.link} textStyle={styles.linkText} />
)

/**
 * The minimum height of capsules keeps that row's space when there is no capsule in it. The
 * automatic left margin of boxes keeps them at the right end, also when they wrap onto a line of
 * their own.
 */
const styles = StyleSheet.create({
  block: {
    paddingHorizontal: u(16),
    paddingTop: u(16),
    paddingBottom: u(4),
    borderBottomWidth: 1,
    borderBottomColor: Colors.line,
  },
  back: { height: touch(44), marginLeft: -u(12), marginRight: -u(4) },
  // The boxes make way for a long name, which would break inside itself.
  top: { alignItems: 'flex-start', flexWrap: 'wrap' },
  boxes: { marginLeft: 'auto' },
  title: { flex: 1, minWidth: 'min-content', alignSelf: 'center', fontSize: u(17), lineHeight: u(22) } as object,
  capsules: { minHeight: u(24), marginTop: u(10), marginBottom: u(4) },
  line: { minHeight: u(36), flexWrap: 'wrap', alignContent: 'center', columnGap: u(8) },
  shrinks: { flexShrink: 1 },
  paragraph: { paddingBottom: u(8) },
  more: { justifyContent: 'flex-end', marginTop: -u(8) },
  // As high as a finger needs, without making its line any higher.
  link: { marginVertical: -u(4), marginRight: -u(8) },
  linkText: { fontSize: u(14) },
})
