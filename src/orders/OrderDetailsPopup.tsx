/*
 * Draws a side popup from what the store says is being paid. With merged bills the chosen tab
 * picks the order, otherwise it is the one the popup was opened for, and a guest id in the
 * payments state narrows it to that guest. The blocks below the title and tabs wait until both
 * order and bill are found.
 */
import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { getGuestBill } from '../common/orderLookups'
import { u } from '../common/theme'
import { useOrder, usePopupOrder } from '../shared/usePopupOrder'
import { useAppDispatch, useAppSelector } from '../store'
import { setPopupVisible } from '../store/popup'
import { gutter, Popup, Tabs, useString } from '../ui'
import { BillTotal } from './bill/BillTotal'
import { CustomerDetails } from './customer/CustomerDetails'
import { DishSection } from './dishes/DishSection'
import { shortTitle } from './orderLabels'

/** What is being paid, to be read only: an order, one guest's part of it, or merged orders with a tab for each. */
export function OrderDetailsPopup() {
  const string = useString()
  const dispatch = useAppDispatch()
  const opened = usePopupOrder('orderDetailsPopupVisible')
  const merged = useAppSelector(({ dashboard }) => dashboard.mergeBillDetailsRecords)
  const guestId = useAppSelector(({ payments }) => payments.guestId)
  // Read once, at mounting, so the merged records must be in the store by then. With none, the tab
  // is empty and the next line falls back to the opened order.
  const [tab, setTab] = useState(merged.at(0)?.order_id ?? '')
  const { order, bill } = useOrder(tab || opened.order?.order_id)

  // A guest who is not in the shown order leaves this undefined, and the whole order is drawn,
  // customer details included.
  const guestDetail = guestId ? order?.guests.find(({ guest_id }) => guest_id === guestId) : undefined
  const guestBill = guestDetail && bill && getGuestBill(bill, guestId)
  const tabs = merged.map((each) => ({ key: each.order_id ?? '', title: shortTitle(each) }))
  return (
    <Popup
      side
      width={520}
      title={guestDetail ? `${guestDetail.guest_name} ${string('orderDetails')}` : string('viewOrderDetails')}
      top={tabs.length > 0 && <Tabs<string> tabs={tabs} chosen={tab} onChoose={setTab} style={styles.tabs} />}
      onClose={() => dispatch(setPopupVisible('orderDetailsPopupVisible', false))}
    >
      {order && bill && (
        <View style={styles.blocks}>
          {!guestDetail && <CustomerDetails orderDetailInfo={order} orderBillingInfo={bill} />}
          <DishSection orderDetailInfo={order} guestDetail={guestDetail} />
          <BillTotal orderDetailInfo={order} orderBillingInfo={bill} guestBill={guestBill} />
        </View>
      )}
    </Popup>
  )
}

const styles = StyleSheet.create({
  tabs: { paddingHorizontal: u(8) },
  // The blocks bring the panel's margin, which is narrower than a popup's.
  blocks: { paddingHorizontal: gutter - u(16) },
})
