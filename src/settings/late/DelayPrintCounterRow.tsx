/*
 * Shows one counter's late slips in a card, with a button to print them and a link to strike them
 * off. Both presses hand the same slips to the actions in lateSlips, and the row learns the
 * outcome from the store through arePrinted, not from what those actions return. A connection
 * warning takes precedence over the success line, and that over the buttons.
 */
import { StyleSheet } from 'react-native'
import { Colors, isTablet, Styles, touch, u } from '../../common/theme'
import { addressOf } from '../../print/renderJobs'
import { useAppSelector, useAppStore, type DelayPrintCounter } from '../../store'
import { selectHasPrinters } from '../../store/selectors/printers'
import { Button, Icon, MyAppText, Row, useString } from '../../ui'
import { mayPrintAt } from '../mayPrintAt'
import { PrinterNotConnectedRow, useConnectionWarning } from '../PrinterNotConnectedRow'
import { arePrinted, onClickPrintManuallyAction, onClickPrintNotNeededAction } from './lateSlips'

export function DelayPrintCounterRow({ delayPrintBatchObj }: { delayPrintBatchObj: DelayPrintCounter }) {
  const { counter_name, printer_events: events } = delayPrintBatchObj
  const string = useString()
  const store = useAppStore()
  // False as well when none of the slips is outstanding, so an empty list shows the buttons and
  // not a success.
  const isPrinted = useAppSelector((state) => arePrinted(state, events))
  const [isWarning, warn] = useConnectionWarning()

  const printManually = () => {
    // The first piece of print data of the first slip speaks for the whole counter. Without slips
    // or print data, an empty object goes in.
    const address = addressOf(events[0]?.print_data?.[0] ?? {})
    const state = store.getState()
    // The state is read at the press, so the check uses the printers as they are now. No printers,
    // an empty address or a listed printer that isn't connected ends in the warning, while an
    // address that isn't in the list goes through.
    if (!selectHasPrinters(state) || !mayPrintAt(state, address)) return warn(address)
    void onClickPrintManuallyAction(store, events)
  }

  return (
    <Row role="listitem" between gap={8} style={[Styles.card, styles.row]}>
      <MyAppText size={18} weight="bold" tone="ink" truncate={12} style={!isTablet && styles.ownLine}>
        {counter_name}
      </MyAppText>
      {isWarning ? (
        <PrinterNotConnectedRow />
      ) : isPrinted ? (
        <Row gap={8} style={styles.success}>
          <Icon name="done" size={u(20)} color={Colors.greenInk} />
          <MyAppText size={16} weight="medium" tone="green">
            {string('printingSuccessful')}
          </MyAppText>
        </Row>
      ) : (
        <Row between gap={16} style={!isTablet && styles.ownLine}>
          <Button
            kind="link"
            color={Colors.textColor}
            title={string('printNotNeeded')}
            textStyle={styles.underlined}
            style={styles.shrinks}
            onPress={() => void onClickPrintNotNeededAction(store, events)}
          />
          <Button kind="outline" icon="print" title={string('printManually')} onPress={printManually} />
        </Row>
      )}
    </Row>
  )
}

const styles = StyleSheet.create({
  row: { flexWrap: 'wrap', padding: u(12) },
  ownLine: { width: '100%' },
  success: { minHeight: touch(48) },
  shrinks: { flexShrink: 1 },
  underlined: { textDecorationLine: 'underline' },
})
