/*
 * Draws the row of desk actions and decides at each press what the action may open. The component
 * watches only whether this is a food court and whether bills are being merged, which settle the
 * buttons to show. The handlers below it get the store and read everything else when pressed, then
 * open a popup, a screen or a toast.
 */
import { memo } from 'react'
import { StyleSheet } from 'react-native'
import { AppConstants } from '../common/appConstants'
import { staticOrderType } from '../common/restaurantTables'
import { isTablet, Styles, touch, u } from '../common/theme'
import { string } from '../i18n'
import { keyboard } from '../platform/keyboard'
import { showToast } from '../platform/toast'
import { openPaymentScreen } from '../shared/openPaymentScreen'
import { PrinterButton } from '../shared/PrinterButton'
import { openScreen, useAppSelector, useAppStore, type AppStore } from '../store'
import { chooseOrderType } from '../store/commands'
import { setPopupVisible } from '../store/popup'
import { selectAbandonedDrawers, selectLacksCounter } from '../store/selectors/cashiers'
import { selectGlobalSettings } from '../store/selectors/restaurant'
import { Button, Row, ToolButton, useString } from '../ui'

/** Printers, table code, cash drawer and the main button: in the header of a tablet, under the thumb on a phone. */
export const DeskTools = memo(function DeskTools() {
  const string = useString()
  const store = useAppStore()
  const isFoodCourt = useAppSelector(({ realmReducer }) => Boolean(realmReducer.restaurantDetail?.foodcourt))
  // Merging begins with the second bill: with one id in the list the main button still creates an
  // order.
  const isMerging = useAppSelector(({ dashboard }) => dashboard.mergeBillIds.length > 1)
  // Wraps a handler for onPress: the keyboard is put away first, then the handler gets the store
  // itself, so it sees the state at the press and not that of the last drawing.
  const run = (handler: (store: AppStore) => void) => () => {
    keyboard.dismiss()
    handler(store)
  }
  return (
    <Row style={isTablet ? styles.inHeader : styles.foot}>
      <PrinterButton />
      {!isFoodCourt && (
        <ToolButton icon="qr" label={string('generateDynamicQR')} onPress={run(dynamicQRHandler)} style={styles.tool} />
      )}
      {!isMerging && (
        <ToolButton icon="drawer" label={string('cashDrawer')} onPress={run(cashDrawerHandler)} style={styles.tool} />
      )}
      <Button
        main
        grow={!isTablet}
        icon={isMerging ? undefined : 'add'}
        title={string(isMerging ? 'mergeBill' : 'createOrder')}
        onPress={run(isMerging ? mergeBillHandler : createOrderHandler)}
        style={styles.main}
      />
    </Row>
  )
})

function dynamicQRHandler({ dispatch, getState }: AppStore): void {
  const { floors = [], tables = [] } = getState().realmReducer.restTableObject ?? {}
  // Without a table object both lists are empty, some() gives false and the toast asks for tables.
  // The same happens when each floor and table has the floor_id dlf, so a single other one is
  // enough to pass.
  const hasDiningRoom = [...floors, ...tables].some(({ floor_id }) => floor_id !== AppConstants.dlf)
  // Tables are checked before the counter, so where both are lacking only the message about tables
  // appears.
  if (!hasDiningRoom) showToast(string('createTablesForDineInForQR'))
  else if (selectLacksCounter(getState())) showToast(string('mapBillingCounterToGenerateQR'))
  else dispatch(setPopupVisible('dynamicQRVisible', true))
}

function cashDrawerHandler({ dispatch, getState }: AppStore): void {
  const state = getState()
  // Abandoned drawers open the popup even without a counter; the alert comes only when there is
  // neither.
  const hasDrawer = !selectLacksCounter(state) || selectAbandonedDrawers(state).length > 0
  dispatch(setPopupVisible(hasDrawer ? 'cashDrawerVisible' : 'billCounterAlertVisible', true))
}

function mergeBillHandler(store: AppStore): void {
  openPaymentScreen(store, { orderIds: store.getState().dashboard.mergeBillIds })
}

function createOrderHandler({ dispatch, getState }: AppStore): void {
  if (selectGlobalSettings(getState())?.order_type_pre_select_enable === 1) {
    // The order type is chosen before the menu opens. It is passed as a copy, so a change to the
    // entry's own fields can't reach the shared staticOrderType.
    chooseOrderType(dispatch, { entry: { ...staticOrderType[0] } })
    openScreen('MenuScreen')
  } else dispatch(setPopupVisible('selectOrderTypeVisible', true))
}

const styles = StyleSheet.create({
  inHeader: { paddingRight: u(16) },
  foot: { ...Styles.foot, padding: u(12) },
  tool: { width: touch(56), height: touch(56) },
  main: { minWidth: isTablet ? u(184) : 0, marginLeft: u(isTablet ? 12 : 4) },
})
