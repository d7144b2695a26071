/*
 * Warns staff that a printer isn't connected, both with a toast and with a row that takes the
 * place of the buttons for a while. A caller draws the row while the hook's flag is up and calls
 * its warn function with the address; tellNotConnected can also be used alone for the toast. The
 * row leads to the popup about the connected printers.
 */
import { PrinterX } from 'lucide-react'
import { useState } from 'react'
import { StyleSheet } from 'react-native'
import { Colors, isTablet, touch, u } from '../common/theme'
import { string } from '../i18n'
import { showToast } from '../platform/toast'
import { nameOfPrinter } from '../print/printerList'
import { tellTrouble } from '../print/troubles'
import { useAppDispatch, useAppStore, type RootState } from '../store'
import { setPopupVisible } from '../store/popup'
import { Button, Icon, MyAppText, Row, useDelay, useString } from '../ui'

const warningStays = 5000

/** Stands for a while in place of the buttons whose printer doesn't answer. */
export function PrinterNotConnectedRow() {
  // Hides the imported function of the same name, which tellNotConnected below uses because it is
  // no component and can't call a hook.
  const string = useString()
  const dispatch = useAppDispatch()
  return (
    <Row gap={8} style={styles.row}>
      {/* A phone has no room for it without moving the rows, and the toast says the same. */}
      {isTablet && (
        <>
          <Icon name={PrinterX} size={u(24)} color={Colors.redInk} />
          <MyAppText size={14} tone="red" style={styles.text}>
            {string('pleaseCheckPrinterConnection').replace('\n ', '\n')}
          </MyAppText>
        </>
      )}
      <Button
        kind="link"
        title={string('checkPrinterStatus')}
        textStyle={styles.link}
        onPress={() => dispatch(setPopupVisible('printersConnectedVisible', true))}
      />
    </Row>
  )
}

/** Whether a row shows that warning, and what raises it. */
export function useConnectionWarning(): [isWarning: boolean, warn: (address: string | null | undefined) => void] {
  const [isWarning, setWarning] = useState(false)
  // Null while no warning shows, so the delay has something to end only once one is raised.
  useDelay(isWarning ? warningStays : null, () => setWarning(false))
  const store = useAppStore()
  const warn = (address: string | null | undefined) => {
    // Reads the state at the moment of the call. The hook doesn't subscribe to the printer list,
    // so changes there don't draw its component again.
    tellNotConnected(store.getState(), address)
    setWarning(true)
  }
  return [isWarning, warn]
}

export function tellNotConnected(state: RootState, address: string | null | undefined): void {
  // An address that is missing or not in the list has no known trouble and gets the general
  // message.
  const trouble = state.user.printerList[address ?? '']?.trouble
  if (address && trouble) tellTrouble(nameOfPrinter(state, address), trouble)
  else showToast(`${string('checkPrinterConnection')} : ${address ?? ''}`)
}

const styles = StyleSheet.create({
  row: { minHeight: touch(48), maxWidth: '100%' },
  text: { flexShrink: 1, maxWidth: u(150) },
  link: { textDecorationLine: 'underline' },
})
