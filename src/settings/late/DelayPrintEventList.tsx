/*
 * Lists the orders with late slips and, for the chosen one, its counters grouped by batch. Both
 * panes draw from the same array in the store, and the choice is kept as an id, so it outlives a
 * fetch that replaces the order objects. When the array runs empty, the popup closes itself and
 * may hand over to the message that nothing is late.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { Colors, isTablet, Styles, u } from '../../common/theme'
import { useNotices } from '../../print/notices'
import { useAppDispatch, useAppSelector } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Button, Column, Disc, gutter, MyAppText, Popup, Question, useString } from '../../ui'
import { DelayPrintCounterRow } from './DelayPrintCounterRow'
import { DelayPrintOrderRow } from './DelayPrintOrderRow'

/** The slips that the server sent and nobody printed: orders on one side, the chosen one's counters on the other. */
export function DelayPrintEventList() {
  const string = useString()
  const dispatch = useAppDispatch()
  const orders = useAppSelector(({ dashboard }) => dashboard.delayPrintEventsArr)
  const [chosenId, choose] = useState<string | null>(null)
  // If the chosen order has left the list, the first one steps in: with A and B listed and B
  // chosen, a fetch that brings A alone makes A the chosen one. An empty list gives undefined.
  const chosen = orders.find(({ order_id }) => order_id === chosenId) ?? orders.at(0)
  // Set while rendering, so that the stored id catches up before anything is painted. The
  // condition stops the loop: on the next pass both ids agree.
  if (chosen && chosen.order_id !== chosenId) choose(chosen.order_id)

  // Notices count as lost dockets here. While there are any, the message that no delay was found
  // would be untrue, so it isn't opened.
  const hasLostDockets = useNotices().length > 0
  const exitHandler = () => dispatch(setPopupVisible('delayPrintEventListVisible', false))
  // As an effect event it reads the latest hasLostDockets without being a dependency, so a change
  // in the notices doesn't by itself run the effect below.
  const clearDataAndCloseNoDelayDetected = useEffectEvent(() => {
    if (!hasLostDockets) dispatch(setPopupVisible('noDelayPrintVisible', true))
    exitHandler()
  })
  // Also runs at the opening, so a popup opened on an empty list closes at once.
  useEffect(() => {
    if (!chosen) clearDataAndCloseNoDelayDetected()
  }, [chosen])

  return (
    <Popup
      width={1040}
      height={isTablet ? 528 : 720}
      scrolls={false}
      title={string('delayInOrderPrinting')}
      onClose={exitHandler}
    >
      <View style={[Styles.grow, isTablet && styles.sideBySide]}>
        <ScrollView
          style={[styles.orders, isTablet ? styles.left : styles.above]}
          contentContainerStyle={styles.inOrders}
        >
          {isTablet && (
            <View style={styles.picture}>
              <Disc icon="warning" tone="amber" size={64} />
            </View>
          )}
          {orders.map((order) => (
            <DelayPrintOrderRow
              key={order.order_id}
              delayPrintOrderObj={order}
              isSelectedOrder={order === chosen}
              selectedOrderObjectId={choose}
            />
          ))}
        </ScrollView>
        <ScrollView key={chosen?.order_id} style={Styles.grow} contentContainerStyle={styles.batches}>
          {chosen?.itrData.map(({ itr, itr_events }) => (
            <Column key={itr} role="list" gap={8}>
              <MyAppText size={16} weight="bold" tone="ink">{`${string('batch')} ${itr}`}</MyAppText>
              {itr_events.map((counter) => (
                <DelayPrintCounterRow key={counter.printer_id} delayPrintBatchObj={counter} />
              ))}
            </Column>
          ))}
        </ScrollView>
      </View>
    </Popup>
  )
}

/**
 * The good news that follows an emptied list. The button and the popup's own closing both clear
 * the same flag.
 */
export function NoDelayPrintFound() {
  const string = useString()
  const dispatch = useAppDispatch()
  const close = () => dispatch(setPopupVisible('noDelayPrintVisible', false))
  return (
    <Question
      icon="done"
      tone="green"
      heading={string('noPrintDelayDetectedPopup')}
      text={string('orderNotPrintedWithinMins')}
      onClose={close}
      footer={<Button main grow title={string('gotIt')} onPress={close} />}
    />
  )
}

/**
 * The order pane neither grows nor shrinks: it has a fixed width beside the counters on a tablet
 * and a fixed height above them on a phone. The counters get the rest.
 */
const styles = StyleSheet.create({
  sideBySide: { flexDirection: 'row' },
  orders: { flexGrow: 0, flexShrink: 0, borderColor: Colors.line, backgroundColor: Colors.delayPrintListBgColor },
  left: { width: u(424), borderRightWidth: 1 },
  above: { height: u(236), borderBottomWidth: 1 },
  inOrders: { gap: u(8), padding: u(16) },
  picture: { alignItems: 'center', paddingBottom: u(12) },
  batches: { gap: u(20), paddingHorizontal: gutter, paddingVertical: u(20) },
})
