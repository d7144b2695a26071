/*
 * Shows a running terminal payment with its amount, countdown and warning, and offers the ways out
 * of it. Running out of time or a refusal hands the payment on as 'over' through an effect.
 * Minimising hides the popup without cancelling, whereas cancelling first asks in a second popup,
 * whose visibility lives in the store. Only the progress of the cancellation is kept here; the
 * debt and the refusal are read from the store, so changes made elsewhere show up at once.
 */
import { Minimize2 } from 'lucide-react'
import { useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { roundUptoN } from '../../common/money'
import { Colors, isTablet, Shadows, u } from '../../common/theme'
import { formatTime } from '../../common/time'
import { string } from '../../i18n'
import { showTerminalPayment } from '../../orders/terminal/terminalPayment'
import { TimeBar, useSecondsLeft } from '../../orders/terminal/TimeBar'
import { ordersOf } from '../../shared/cardTerminalPayments'
import { useMoney } from '../../shared/useMoney'
import { backToHome, useAppSelector, useAppStore } from '../../store'
import { setPopupVisible } from '../../store/popup'
import {
  Button,
  Column,
  gutter,
  Icon,
  MyAppText,
  PopupContainer,
  PopupHeading,
  Row,
  ToolButton,
  useDelay,
} from '../../ui'
import { DeletePaymentPopup, DeleteType } from '../deletion/DeletePaymentPopup'
import { useFigures } from '../useFigures'
import { HowToOffer, PineLabInfoDetail } from './PineLabInfoDetail'
import {
  cancelPaymentActionAfterConfirmation,
  debtOf,
  selectIsRefused,
  setCalledOff,
  type TerminalPopupProps,
} from './terminalActions'
import { TerminalPicture } from './TerminalPicture'

/** Stands while the guest pays on the card terminal: the amount that it charges, and the time that is left. */
export function PineLabTerminalPopup({ payment, isFromPaymentScreen }: TerminalPopupProps) {
  const store = useAppStore()
  const { dispatch } = store
  const money = useMoney()
  const figures = useFigures()
  const isAsking = useAppSelector(({ popup }) => popup.deletePaymentVisible)
  const isHowToShown = useAppSelector(({ popup }) => popup.openPineLabInfoDetailVisible)
  // Null means that no cancellation is under way, 'asked' that its outcome is awaited, and 'done'
  // that it succeeded. Both words keep the cancel button busy.
  const [cancel, setCancel] = useState<'asked' | 'done' | null>(null)
  // The flag turns false only when a cancellation has succeeded; one that is still awaited or has
  // failed leaves it true.
  const secondsLeft = useSecondsLeft(payment, cancel !== 'done')
  // The service works the amount out by itself, perhaps before it has heard of a payment in cash.
  const due = useAppSelector((state) => debtOf(state, ordersOf(payment)).due)
  // The amount is rounded first, so that stray decimals don't count as a change. With 250 on the
  // terminal, a due of 200 brings up the warning with the new sum, while a due of 250 or 0 keeps
  // the usual one.
  const isOff = due > 0 && due !== roundUptoN(Number(payment.amount))

  const isRefused = useAppSelector((state) => selectIsRefused(state, payment))
  // Zero seconds still count as in time, and only a value below that ends the payment. The clock's
  // text is held at 0, so it shows no negative time.
  const isOver = secondsLeft < 0 || isRefused
  // The store must not be changed while rendering, hence the effect. It runs again if the payment
  // object is replaced while the payment is still over.
  useEffect(() => {
    if (isOver) showTerminalPayment(dispatch, payment, 'over')
  }, [dispatch, payment, isOver])

  // A close request from the container comes here too. Coming from the payment screen, staff are
  // taken home as well, so that they aren't left on it once the popup is hidden.
  const minimiseViewHandler = () => {
    if (isFromPaymentScreen) backToHome()
    dispatch(setPopupVisible('openPineLabTerminalVisible', false))
  }
  // Resets the called-off mark before asking, as followDue does before it gives a payment up.
  // Nothing is cancelled until the question is confirmed.
  const cancelPaymentConfirmationAction = () => {
    setCalledOff(dispatch, false)
    dispatch(setPopupVisible('deletePaymentVisible', true))
  }
  // The outcome decides what follows: true keeps the button busy as 'done', false goes back to
  // null so that staff can try again.
  const cancelPaymentHandler = () => {
    setCancel('asked')
    void cancelPaymentActionAfterConfirmation(store, payment).then((isDone) => setCancel(isDone ? 'done' : null))
  }

  // The instructions and the question sit inside this container, so their flags in the store show
  // nothing here unless this popup is mounted.
  return (
    <PopupContainer isOpen onRequestClose={minimiseViewHandler}>
      <View style={styles.stack}>
        <View style={styles.card}>
          <View style={styles.scene}>
            <TerminalPicture lines={[figures(Number(payment.amount))]} height={u(152)} />
            <ToolButton
              icon={Minimize2}
              label={string('minimise')}
              onPress={minimiseViewHandler}
              style={styles.shrink}
            />
            <MinimiseHint />
          </View>
          <Column gap={8} style={styles.words}>
            <PopupHeading size={isTablet ? 24 : 20}>
              {string('paymentProcessing', { amount: money(Number(payment.amount)) })}
            </PopupHeading>
            <MyAppText center size={16} tone="quiet">
              {`${string('paymentProcessingSubHeadingOne')}\n${string('paymentProcessingSubHeadingTwo')}`}
            </MyAppText>
            <Row gap={16} style={styles.time}>
              <TimeBar secondsLeft={secondsLeft} style={styles.bar} />
              <MyAppText money role="timer" size={24} weight="bold" tone="ink">
                {formatTime(Math.max(secondsLeft, 0))}
              </MyAppText>
            </Row>
            <Row gap={8} style={styles.warning}>
              <Icon name="time" size={u(20)} color={Colors.amberInk} />
              <MyAppText size={16} weight="medium" tone="amber" style={styles.wraps}>
                {isOff ? string('billHasChangedTo', { amount: money(due) }) : string('paymentWarnMsg')}
              </MyAppText>
            </Row>
            <Button
              kind="dangerLink"
              title={string('cancelPayment')}
              busy={cancel !== null}
              onPress={cancelPaymentConfirmationAction}
            />
          </Column>
        </View>
        <HowToOffer />
      </View>
      {isHowToShown && <PineLabInfoDetail />}
      {isAsking && <DeletePaymentPopup deleteType={DeleteType.Cancel} onConfirm={cancelPaymentHandler} />}
    </PopupContainer>
  )
}

/** Points at the minimise button for the first seconds: from beside the popup, on a phone from over the picture. */
function MinimiseHint() {
  // Every mount starts with the hint shown, so it appears again when the popup is opened after
  // being minimised.
  const [isShown, setShown] = useState(true)
  useDelay(5000, () => setShown(false))
  if (!isShown) return null
  // On a tablet the box starts at the scene's right edge and its arrow sticks out to the left,
  // back towards the button. On a phone it ends 52 units short of the right edge, and the arrow
  // points right. It takes no presses, so what lies under it can still be used.
  return (
    <View style={[styles.hint, isTablet ? { left: '100%' } : { right: u(52) }]}>
      <View style={[styles.arrow, isTablet ? { left: -u(6) } : { right: -u(6) }]} />
      <MyAppText size={isTablet ? 16 : 14} tone="white">
        {string('pineLabPopupMinimiseInfoMsg')}
      </MyAppText>
    </View>
  )
}

const corner = u(12)
/**
 * Shared by the card and the tinted scene at its top; without it the scene's square corners would
 * cover the card's round ones.
 */
const roundTop = { borderTopLeftRadius: corner, borderTopRightRadius: corner }

/**
 * On a phone the stack sits at the bottom of the screen, and the reversed column puts HowToOffer,
 * last in the markup, above the card. The card's own top corners win over its borderRadius of 0,
 * so only its bottom is square there.
 */
const styles = StyleSheet.create({
  stack: isTablet
    ? { width: u(560), gap: u(12) }
    : { width: '100%', maxHeight: '100%', marginTop: 'auto', flexDirection: 'column-reverse', gap: u(12) },
  card: { ...roundTop, borderRadius: isTablet ? corner : 0, backgroundColor: Colors.white, boxShadow: Shadows.over },
  scene: { ...roundTop, alignItems: 'center', paddingVertical: u(8), backgroundColor: Colors.blueTint },
  shrink: { position: 'absolute', top: u(12), right: u(12), borderRadius: 999, backgroundColor: Colors.white },
  words: { paddingHorizontal: gutter, paddingTop: u(24), paddingBottom: u(12) },
  time: { marginTop: u(12) },
  bar: { flex: 1, height: u(8), backgroundColor: Colors.line },
  warning: { justifyContent: 'center' },
  wraps: { flexShrink: 1 },
  hint: {
    position: 'absolute',
    top: u(12),
    width: u(280),
    marginHorizontal: u(20),
    padding: u(16),
    borderRadius: u(8),
    backgroundColor: Colors.ink,
    pointerEvents: 'none',
  },
  arrow: {
    position: 'absolute',
    top: u(16),
    width: u(16),
    height: u(16),
    backgroundColor: Colors.ink,
    transform: [{ rotate: '45deg' }],
  },
})
