/*
 * Shows one refund amount, already given or still open, and for an open one the link to give it.
 * Two routes lead there: a running order whose money goes back by hand relies on the bill's
 * put_off field, any other on an answer fetched from the server. Both end in isOffered, which
 * chooses between link, spinner and nothing.
 */
import { useEffect, useState } from 'react'
import { ActivityIndicator, StyleSheet } from 'react-native'
import type { Refund } from '../../billing/refunds'
import { AppConstants } from '../../common/appConstants'
import { isPastOrder } from '../../common/orderStatus'
import { Colors, Styles, touch, u } from '../../common/theme'
import { goesBackByHand, useRealm } from '../../database'
import { order_billing, type Bill, type Order } from '../../database/schema'
import { apisRequestGet } from '../../net'
import { showToast } from '../../platform/toast'
import { openPopup } from '../../shared/openPopup'
import { useMoney } from '../../shared/useMoney'
import { useAppSelector, useAppStore } from '../../store'
import { Button, MyAppText, Row, useString } from '../../ui'
import { refundRefusal } from '../orderRules'
import { panel } from '../panelStyles'
import { getRefundOptions } from '../refund/refundOptions'

interface RefundTileProps extends Refund {
  order: Order
  orderBillingInfo: Bill
  /** Without it the amount is only read. */
  canGive: boolean
}

/**
 * What the guest has paid too much, and the way to give it back. While the order runs, staff are asked by the notice, and
 * after "Later" again from here; a finished one is refunded by the server, where that allows it.
 */
export function RefundTile({ order, orderBillingInfo, canGive, amount, isGiven }: RefundTileProps) {
  const string = useString()
  const money = useMoney()
  const store = useAppStore()
  const realm = useRealm()
  const orderTab = useAppSelector(({ dashboard }) => dashboard.orderTab)
  // This flag picks the route for the whole tile: whether the server is asked, what isOffered
  // means and what a press does.
  const hasNotice = !isPastOrder(order) && goesBackByHand(order, orderBillingInfo)
  const serverOffer = useRefundOffer(order, canGive && !isGiven && !hasNotice)
  // The link returns only for the very amount that was put off. If 5 was put off and the amount is
  // now 8, the two differ and no link shows.
  const isOffered = hasNotice ? orderBillingInfo.put_off === amount : serverOffer
  const tone = isGiven ? 'amber' : 'ink'

  // Clearing put_off also takes the link away here, since null no longer equals the amount. The
  // bill must still be in the database when this runs.
  const askAgain = () =>
    realm.write((edit) => {
      edit.objectForPrimaryKey(order_billing, orderBillingInfo._id)!.put_off = null
    })
  const giveRefundHandler = () => {
    // This has to come before the refusal check, which belongs to the server route and its popup.
    if (hasNotice) return askAgain()
    const refusal = refundRefusal(orderBillingInfo, orderTab)
    if (refusal) showToast(string(refusal))
    else openPopup(store, 'refundVisible', { orderId: order.order_id, permission: 'CAN_ISSUE_REFUND' })
  }
  // The order of the cases matters: a given refund and a read-only tile are settled first, so
  // neither shows the spinner for an isOffered of null.
  return (
    <Row gap={8} style={[panel.wide, styles.tile]}>
      <MyAppText size={14} weight="medium" tone={tone} style={Styles.grow}>
        {string('refund')}
      </MyAppText>
      <MyAppText size={14} weight="bold" tone={tone} money>
        ({money(amount)})
      </MyAppText>
      {isGiven ? (
        <MyAppText size={14} tone="quiet">
          {string('refundGiven')}
        </MyAppText>
      ) : !canGive ? null : isOffered === null ? (
        <ActivityIndicator size="small" color={Colors.amberInk} />
      ) : (
        isOffered && (
          <Button
            kind="link"
            title={string('giveRefund')}
            onPress={giveRefundHandler}
            dimmed={!hasNotice && orderTab !== AppConstants.PAST_TAB}
            style={styles.link}
            textStyle={styles.linkText}
          />
        )
      )}
    </Row>
  )
}

/** The server's answer, null while it is awaited. It is asked again whenever it may have changed. */
function useRefundOffer({ order_id, order_status, void_items }: Order, isAsked: boolean): boolean | null {
  const store = useAppStore()
  const [isOffered, setIsOffered] = useState<boolean | null>(null)
  // The effect does not read order_status or void_items; they are dependencies so that a change in
  // either asks the server again.
  useEffect(() => {
    if (!isAsked || !order_id) return
    // A reply that arrives after the order has changed or the tile is gone finds this false and is
    // dropped.
    let isCurrent = true
    const address = AppConstants.giveRefundVisible + encodeURIComponent(order_id)
    void apisRequestGet<{ data: unknown }>(address).then((reply) => {
      if (!isCurrent) return
      setIsOffered(Boolean(reply.data?.data))
      // On a positive answer the refund options are requested too, without waiting for them here.
      if (reply.data?.data) void getRefundOptions(store, order_id)
    })
    // Going back to null keeps the answer for the earlier state from standing while the next one
    // is on its way.
    return () => {
      isCurrent = false
      setIsOffered(null)
    }
  }, [store, order_id, order_status, void_items, isAsked])
  return isOffered
}

const styles = StyleSheet.create({
  tile: {
    minHeight: touch(48),
    marginTop: u(12),
    paddingHorizontal: u(12),
    borderWidth: 1,
    borderRadius: u(4),
    borderColor: Colors.warningBorder,
    backgroundColor: Colors.warning,
  },
  link: { marginRight: -u(8) },
  linkText: { fontSize: u(14) },
})
