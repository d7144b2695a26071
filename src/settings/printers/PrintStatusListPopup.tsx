/*
 * Hangs a panel with two cards from the header's printer button, one for late slips and one for
 * printers that are away. The counts come from the store and the notices, and choose each card's
 * colour, text and target. The button's place on the screen is measured after layout, and the
 * sign, the panel and the arrow are all set out from it. Opening a card's popup closes this one.
 */
import { ClockAlert, ClockCheck, PrinterCheck, PrinterX } from 'lucide-react'
import { useLayoutEffect, useState } from 'react'
import { StyleSheet, useWindowDimensions, View, type LayoutRectangle } from 'react-native'
import { topLine } from '../../common/screen'
import { Colors, Shadows, touch, u } from '../../common/theme'
import { useNotices } from '../../print/notices'
import { troubleText } from '../../print/troubles'
import { printerButtonPlace, PrinterSign } from '../../shared/PrinterButton'
import { useAppDispatch, useAppSelector, type RootState } from '../../store'
import { setPopupVisible, type PopupFlag } from '../../store/popup'
import {
  selectDelayedOrderCount,
  selectNoOfPrinterNotConnected,
  selectPrintersAreThere,
} from '../../store/selectors/printers'
import { Column, Disc, Icon, MyAppText, PopupContainer, Touchable, useString, type IconName } from '../../ui'

/** Drops down from the header's printer button: are slips late, are printers away? Each card leads on. */
export function PrintStatusListPopup() {
  const string = useString()
  const dispatch = useAppDispatch()
  const late = useAppSelector(selectDelayedOrderCount)
  // Late orders and notices make one number: 2 late orders and 1 notice show as 3.
  const delayed = late + useNotices().length
  const disconnected = useAppSelector(selectNoOfPrinterNotConnected)
  const areThere = useAppSelector(selectPrintersAreThere)
  // One joined string, not an array: the same text compares as equal, whereas a new array would
  // differ at each selection.
  const needs = useAppSelector(selectPrinterNeeds)
  const place = usePlace()
  // Any number above zero counts as trouble here. The areThere flag then picks the heading and
  // lets the printers' own needs replace the general text.
  const [heading, text] = disconnected
    ? ([areThere ? 'printerStopped' : 'printerDisconnnected', 'somePrintersAreNotConnected'] as const)
    : (['allPrintersAreConnected', 'allPrintersCurrentStatusDesc'] as const)

  const close = () => dispatch(setPopupVisible('printStatusListVisible', false))
  // Raises the flag of the next popup first and then lowers this one's.
  const open = (flag: PopupFlag) => {
    dispatch(setPopupVisible(flag, true))
    close()
  }

  return (
    <PopupContainer isOpen onRequestClose={close}>
      <Touchable unseen aria-label={string('back')} onPress={close} style={StyleSheet.absoluteFill} />
      {place && (
        <>
          <View style={[styles.sign, place.sign]}>
            <PrinterSign />
          </View>
          <Column gap={12} style={[styles.panel, place.panel]}>
            <Card
              count={delayed}
              icon={delayed ? ClockAlert : ClockCheck}
              heading={string(delayed ? 'delayInOrderPrinting' : 'noPrintDelayDetected')}
              text={string('ordersNotPrintedWithThreeMinsMsg')}
              onPress={() => {
                // Goes by late orders, not by the sum. With 0 late orders and 2 notices the card
                // is red, but the list of orders would be empty and close itself, so the press
                // just closes this panel.
                if (late) open('delayPrintEventListVisible')
                else if (delayed) close()
                else open('noDelayPrintVisible')
              }}
            />
            <Card
              count={disconnected}
              icon={disconnected ? PrinterX : PrinterCheck}
              heading={string(heading)}
              text={areThere && disconnected ? needs : string(text)}
              onPress={() => open('printersConnectedVisible')}
            />
          </Column>
          <View style={[styles.arrow, place.arrow]} />
        </>
      )}
    </PopupContainer>
  )
}

/** What the printers say that they need, each in a line. */
const selectPrinterNeeds = ({ user }: RootState): string =>
  Object.values(user.printerList)
    .flatMap(({ counter_name, trouble }) => (trouble ? troubleText(counter_name.join(', '), trouble) : []))
    .join('\n')

/**
 * The count drives the look: zero gives a green card, more than zero a red one with the number in
 * brackets and an arrow.
 */
interface CardProps {
  count: number
  icon: IconName
  heading: string
  text: string
  onPress(): void
}

function Card({ count, icon, heading, text, onPress }: CardProps) {
  return (
    <Touchable onPress={onPress} style={[styles.card, count > 0 ? styles.failing : styles.fine]}>
      <Disc size={48} icon={icon} tone={count > 0 ? 'red' : 'green'} />
      <Column grow>
        <MyAppText size={16} weight="bold" tone="ink">
          {heading}
          {count > 0 && <MyAppText size={16} tone="red">{` (${count})`}</MyAppText>}
        </MyAppText>
        <MyAppText size={14} tone="quiet">
          {text}
        </MyAppText>
      </Column>
      {count > 0 && <Icon name="forward" size={u(24)} />}
    </Touchable>
  )
}

const margin = u(12)
const arrowSize = u(16)

/** Under the button wherever that stands; above it on a phone, where it stands at the foot. */
function usePlace() {
  const window = useWindowDimensions()
  const [button, setButton] = useState<LayoutRectangle | null>(null)
  // Measures again whenever the window changes, so the panel follows a button that moved on
  // rotation. If the button isn't mounted, nothing is measured.
  useLayoutEffect(() => {
    // Popups begin under the line at the top.
    printerButtonPlace.current?.measureInWindow((x, y, width, height) => {
      setButton({ x, y: y - topLine, width, height })
    })
  }, [window])
  // Until the first measurement there is no place, and the popup shows nothing but its closing
  // backdrop.
  if (!button) return null

  const middle = button.x + button.width / 2
  // Centred on the button, but kept a margin away from both edges. Taking u(n) as n: in a window
  // 1000 wide with the button's middle at 930, the panel is 496 wide, would start at 682 and is
  // pulled back to 492. In a window 400 wide it shrinks to 376 and starts at 12.
  const width = Math.min(u(496), window.width - 2 * margin)
  const left = Math.max(margin, Math.min(middle - width / 2, window.width - margin - width))
  // Shortened by topLine, just as the measured y is, so that both count from where popups begin.
  const room = window.height - topLine
  const isBelow = button.y < room / 2
  // Sets the distance from the button's near edge. Taking u(n) as n, with room 800: a button at
  // 10, 48 high, puts the panel's top at 10 + 48 + 16 = 74, and one at 740 puts its bottom at 800
  // - 740 + 16 = 76.
  const away = (distance: number) =>
    isBelow ? { top: button.y + button.height + distance } : { bottom: room - button.y + distance }
  // The arrow starts at half the panel's distance, so its centre falls on the panel's edge and
  // half of the turned square sticks out towards the button.
  return {
    sign: { left: button.x, top: button.y },
    arrow: { left: middle - arrowSize / 2, ...away(arrowSize / 2) },
    panel: { left, width, ...away(arrowSize) },
  }
}

const styles = StyleSheet.create({
  sign: { position: 'absolute', borderRadius: u(4), backgroundColor: Colors.white },
  arrow: {
    position: 'absolute',
    width: arrowSize,
    height: arrowSize,
    transform: [{ rotate: '45deg' }],
    backgroundColor: Colors.white,
  },
  panel: {
    position: 'absolute',
    padding: u(16),
    borderRadius: u(8),
    backgroundColor: Colors.white,
    boxShadow: Shadows.over,
  },
  card: {
    minHeight: touch(80),
    flexDirection: 'row',
    alignItems: 'center',
    gap: u(12),
    padding: u(12),
    borderWidth: 1,
    borderLeftWidth: u(6),
    borderRadius: u(8),
  },
  fine: { borderColor: Colors.printStatusSuccessDark, backgroundColor: Colors.printStatusSuccessLight },
  failing: { borderColor: Colors.printStatusFailureDark, backgroundColor: Colors.printStatusFailureLight },
})
