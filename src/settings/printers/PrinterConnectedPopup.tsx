/*
 * Lists the printers from the store with a legend and a hint on reconnecting above them. The popup
 * itself sums up their state in its title and sign, while each row handles its own printer and its
 * own retry. As the list is read live, a printer that comes back changes its row and possibly the
 * title while the popup stays open.
 */
import { PrinterCheck, PrinterX } from 'lucide-react'
import { StyleSheet } from 'react-native'
import { AppConstants } from '../../common/appConstants'
import { Colors, Styles, touch, u } from '../../common/theme'
import { device } from '../../platform/device'
import { useAppDispatch, useAppSelector } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { selectPrinterConnected, selectPrintersAreThere } from '../../store/selectors/printers'
import { Button, Column, Disc, gutter, Icon, MyAppText, Popup, Row, useString } from '../../ui'
import { PrinterStatusRow, struck } from './PrinterStatusRow'

/** Every printer of the restaurant, what prints there, and whether it would print now. */
export function PrinterConnectedPopup() {
  const string = useString()
  const dispatch = useAppDispatch()
  // Keyed by address. The key goes to the row too, which needs it to ask for a new connection.
  const printerList = useAppSelector(({ user }) => user.printerList)
  // Comes first in the title: areThere matters just when not all is fine, and then chooses between
  // printers that stopped and printers that aren't connected.
  const isFine = useAppSelector(selectPrinterConnected)
  const areThere = useAppSelector(selectPrintersAreThere)
  return (
    <Popup
      width={720}
      title={string(isFine ? 'allPrintersConnected' : areThere ? 'somePrintersStopped' : 'somePrintersNotConnected')}
      header={{
        showBorderBottom: false,
        lead: <Disc size={44} icon={isFine ? PrinterCheck : PrinterX} tone={isFine ? 'green' : 'red'} />,
      }}
      onClose={() => dispatch(setPopupVisible('printersConnectedVisible', false))}
      top={
        <>
          <Legend />
          <ReconnectBar />
        </>
      }
    >
      <Column role="list" gap={8} style={styles.list}>
        {Object.entries(printerList).map(([ip, printer]) => (
          <PrinterStatusRow key={ip} ip={ip} printer={printer} />
        ))}
      </Column>
    </Popup>
  )
}

/**
 * Explains the signs. The sample of a disabled counter borrows the struck style of the rows, so a
 * change there shows in both places.
 */
function Legend() {
  const string = useString()
  return (
    <Row style={styles.legend}>
      <Row gap={8}>
        <Icon name={PrinterX} size={u(20)} color={Colors.redInk} />
        <MyAppText size={14} tone="quiet">
          {string('disconnected')}
        </MyAppText>
      </Row>
      <Row gap={8}>
        <Icon name={PrinterCheck} size={u(20)} color={Colors.greenInk} />
        <MyAppText size={14} tone="quiet">
          {string('connected')}
        </MyAppText>
      </Row>
      <Row gap={8}>
        <MyAppText size={14} style={struck}>
          {string('counterName')}
        </MyAppText>
        <MyAppText size={14} tone="quiet">
          {string('disabledCounter')}
        </MyAppText>
      </Row>
    </Row>
  )
}

/**
 * The link to the steps is left out on one brand of device, where just the hint remains. It opens
 * the steps without closing this popup, so closing them leads back here.
 */
function ReconnectBar() {
  const string = useString()
  const dispatch = useAppDispatch()
  return (
    <Row gap={12} style={styles.bar}>
      <Icon name="refresh" size={u(20)} />
      <MyAppText size={14} numberOfLines={2} style={Styles.grow}>
        {string('reconnectPrinter')}
      </MyAppText>
      {device.brand !== AppConstants.IMIN && (
        <Button
          kind="link"
          icon="forward"
          title={string('viewSteps')}
          style={styles.steps}
          onPress={() => dispatch(setPopupVisible('viewStepsScreenVisible', true))}
        />
      )}
    </Row>
  )
}

/**
 * The steps style reverses the order of the link's contents, and its negative margin lets the link
 * reach a little into the gutter.
 */
const styles = StyleSheet.create({
  legend: {
    flexWrap: 'wrap',
    columnGap: u(32),
    rowGap: u(4),
    paddingHorizontal: gutter,
    paddingVertical: u(12),
    borderTopWidth: 1,
    borderTopColor: Colors.line,
  },
  bar: { minHeight: touch(56), paddingHorizontal: gutter, backgroundColor: Colors.mist },
  steps: { flexDirection: 'row-reverse', marginRight: -u(8) },
  list: { paddingHorizontal: gutter, paddingVertical: u(16) },
})
