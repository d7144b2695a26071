/*
 * Lets staff pick a table and a validity, and prints a code that expires accordingly. The outer
 * component stays mounted and keeps what must outlast the form: the last validity, the code asked
 * for and the print throttle. The form is mounted only while the popup is open, so each opening
 * starts without a table. On closing, it hands its validity back for the next opening.
 */
import { useRef, useState } from 'react'
import { StyleSheet } from 'react-native'
import { nowInSeconds } from '../../common/clock'
import { Colors, font, isTablet, Styles, touch, u } from '../../common/theme'
import type { Table } from '../../database/schema'
import { showToast } from '../../platform/toast'
import { usePrint } from '../../print'
import { TableGrid, TableTabs, useFloors } from '../../shared/tables'
import { useThrottle } from '../../shared/useThrottle'
import { useAppSelector, useAppStore } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { selectGlobalSettings } from '../../store/selectors/restaurant'
import { Button, Choice, Column, Field, gutter, MyAppText, Popup, Row, useCountField, useString } from '../../ui'
import { getTimeFromSettings, isLongEnough, qrValidTime, units, type Unit, type Validity } from './validity'

/**
 * The expiry is a moment in seconds on the clock of nowInSeconds, not a duration.
 */
interface TableCode {
  table: Table
  expiry: number
}

/** Prints the code with which a table's guests order for a while. Last validity and pace outlast an opening. */
export function DynamicQrPopup() {
  const print = usePrint()
  const isOpen = useAppSelector(({ popup }) => popup.dynamicQRVisible)
  const [lastValidity, setLastValidity] = useState<Validity>({ qrDuration: '', unit: 'minutes' })
  // A ref, because a print that the throttle holds back must read the newest code when it runs,
  // and not the one from the render that set it up.
  const asked = useRef<TableCode>(null)
  const printAsked = useThrottle(() => void print({ kind: 'tableQr', ...asked.current! }), 3000, { trailing: true })
  const onPressPrintHandler = (code: TableCode) => {
    // Must come before printAsked, which may print at once and reads the ref.
    asked.current = code
    printAsked()
  }
  return isOpen && <QrForm lastValidity={lastValidity} onLeave={setLastValidity} onPrint={onPressPrintHandler} />
}

interface QrFormProps {
  lastValidity: Validity
  onLeave(validity: Validity): void
  onPrint(code: TableCode): void
}

function QrForm({ lastValidity, onLeave, onPrint }: QrFormProps) {
  const string = useString()
  const store = useAppStore()
  const { floors, tables, ...floorChoice } = useFloors({ remembers: false })
  const [selectedTable, setSelectedTable] = useState<Table | null>(null)
  // The restaurant's default wins over the last validity, which counts only where there is none.
  // Read once for each opening, so a later change of the settings doesn't overwrite what staff
  // have typed.
  const [validity, setValidity] = useState(
    () => getTimeFromSettings(selectGlobalSettings(store.getState())) ?? lastValidity,
  )
  // The validity is handed over first, since hiding the popup unmounts the form and its state with
  // it.
  const close = () => {
    onLeave(validity)
    store.dispatch(setPopupVisible('dynamicQRVisible', false))
  }
  // The button already requires a table and a figure above 0, so what is caught here is a time
  // that is too short, such as 5 minutes. The expiry counts from the press: 30 minutes at second
  // 1000 gives 2800, even if the throttle delays the print.
  const printQrHandler = () => {
    if (isLongEnough(validity)) onPrint({ table: selectedTable!, expiry: qrValidTime(validity, nowInSeconds()) })
    else showToast(string(units[validity.unit].tooShort))
  }

  return (
    <Popup
      title={string('generateDynamicQR')}
      header={{ showBorderBottom: false }}
      width={778}
      scrolls={false}
      onClose={close}
      top={<TableTabs data={floors} {...floorChoice} showBorderTop={false} />}
      footer={
        <>
          <Column grow>
            <MyAppText size={16}>{string('printQrForTable')}</MyAppText>
            <MyAppText size={24} weight="bold" tone="ink" numberOfLines={1}>
              {selectedTable?.table_no ?? '–'}
            </MyAppText>
          </Column>
          <Button
            main
            icon="print"
            title={string('printQr')}
            disabled={!selectedTable?.table_id || !(Number(validity.qrDuration) > 0)}
            onPress={printQrHandler}
            style={styles.print}
          />
        </>
      }
    >
      <TableGrid fromDynamicQrPopup tables={tables} selected={selectedTable} tableOnSelect={setSelectedTable} />
      <QrValidTile validity={validity} onChange={setValidity} />
    </Popup>
  )
}

/**
 * Keeps no state of its own: the figure and the unit live in the form, and each change hands back
 * both together.
 */
function QrValidTile({ validity, onChange }: { validity: Validity; onChange(validity: Validity): void }) {
  const string = useString()
  const { qrDuration, unit } = validity
  // A count of 0 is kept as an empty string, which Number reads as 0 again, so an emptied field
  // disables the print button.
  const inputHandler = (counted: number) => onChange({ unit, qrDuration: counted ? String(counted) : '' })
  const { field, isWrong } = useCountField({
    count: Number(qrDuration),
    onCount: inputHandler,
    most: units[unit].most,
  })
  // The figure is not converted. From 90 minutes, a press on hours gives that unit's usual 1,
  // which also keeps the figure within the new unit's limits.
  const handleRadioBtnPress = (chosen: Unit) => onChange({ unit: chosen, qrDuration: units[chosen].usual })
  return (
    <Row gap={16} style={styles.validity}>
      <MyAppText size={16} style={!isTablet && styles.ownLine}>
        {string('qrValid')}
      </MyAppText>
      <Field
        {...field}
        hideWarning
        aria-label={string('qrValid')}
        textAlign="center"
        control={<></>}
        style={styles.duration}
        inputStyle={[font.bold, styles.figures, isWrong && Styles.wrong]}
      />
      {(Object.keys(units) as Unit[]).map((each) => (
        <Choice
          key={each}
          bare
          mark="radio"
          chosen={each === unit}
          onPress={() => handleRadioBtnPress(each)}
          style={styles.unit}
        >
          <MyAppText size={16} weight="medium" tone={each === unit ? 'ink' : 'quiet'} style={styles.capitalised}>
            {string(units[each].title)}
          </MyAppText>
        </Choice>
      ))}
    </Row>
  )
}

/**
 * On phones the label takes a full line, so the field and the units wrap below it.
 */
const styles = StyleSheet.create({
  validity: {
    flexWrap: 'wrap',
    rowGap: u(8),
    paddingHorizontal: gutter,
    paddingVertical: u(12),
    borderTopWidth: 1,
    borderTopColor: Colors.line,
  },
  ownLine: { width: '100%' },
  duration: { width: u(96), height: touch(56) },
  figures: { fontSize: u(20) },
  unit: { paddingHorizontal: u(isTablet ? 12 : 4) },
  capitalised: { textTransform: 'capitalize' },
  print: { minWidth: u(isTablet ? 222 : 150) },
})
