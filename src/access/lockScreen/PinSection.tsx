import { useEffect, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { isTablet, leastTouch } from '../../common/screen'
import { Colors, font, h, m, v } from '../../common/theme'
import { useKeyPress } from '../../platform/keyPress'
import { answersOnceRead } from '../../platform/onceRead'
import { ActionTypes, unlockToHome, unlockToWork, useAppSelector, useAppStore, type AppStore } from '../../store'
import { CustomButton, MyAppText, useString } from '../../ui'
import { getStaffCredentials } from '../staffPin'
import { NumberPad, PadInput } from './NumberPad'

interface PinSectionProps {
  mayClockIn: boolean
  openClockPopup(): void
  /** While a popup is open the keyboard belongs to it. */
  isCovered: boolean
}

const pinLength = 4

export function PinSection({ mayClockIn, openClockPopup, isCovered }: PinSectionProps) {
  const string = useString()
  const store = useAppStore()
  const typed = useAppSelector(({ user }) => user.loginPin.length)
  const [isAccepted, setAccepted] = useState(false)
  const [onceRead, setOnceRead] = useState(answersOnceRead)
  const onDuty = () => store.getState().dashboard.staffDetails?.user_id
  const [lastOnDuty] = useState(onDuty)
  const isFull = typed >= pinLength
  const isSignedIn = isFull && isAccepted

  const isWhole = () => store.getState().user.loginPin.length >= pinLength
  const typeDigit = (digit: number) => {
    // Whoever comes next begins with four empty dots. A finger that slips right after the last digit changes nothing.
    if (isWhole()) onceRead(() => store.dispatch({ type: ActionTypes.CLEAR_PIN }))()
    if (isWhole()) return
    store.dispatch({ type: ActionTypes.SET_LOGIN_PIN, payload: digit })
    if (!isWhole()) return
    setAccepted(putOnDuty(store))
    setOnceRead(answersOnceRead)
  }
  const deleteDigit = () => {
    if (store.getState().user.loginPin.length) store.dispatch({ type: ActionTypes.DELETE_PIN })
  }
  useKeyPress((key) => {
    if (/^\d$/.test(key)) typeDigit(Number(key))
    if (key === 'Backspace') deleteDigit()
  }, !isCovered)

  const signIn = () => {
    store.dispatch({ type: ActionTypes.CLEAR_PIN })
    store.dispatch({ type: ActionTypes.SET_HIDDEN, payload: false })
    if (onDuty() === lastOnDuty) return unlockToWork()
    // Somebody else begins at the desk, and gets nothing that was open.
    store.dispatch({ type: ActionTypes.CLOSE_ALL_POPUPS })
    unlockToHome()
    store.dispatch({ type: ActionTypes.SET_SELECTED_ORDER_ID, payload: null })
    store.dispatch({ type: ActionTypes.DELETE_MERGE_BILL_RECORDS })
  }
  const openClock = () => {
    store.dispatch({ type: ActionTypes.SET_STAFF_ATTENDANCE_WRITE_SUCCESS_NOTIFIER, payload: false })
    openClockPopup()
  }

  return (
    <View style={styles.half}>
      <PinInputRow typed={typed} />
      <View role="status" style={styles.message}>
        {isFull && <PinMessage isAccepted={isAccepted} />}
      </View>
      <NumberPad onDigit={typeDigit} onDelete={deleteDigit}>
        {isSignedIn && (
          <PadInput
            type={mayClockIn ? 'success' : 'danger'}
            title={string(mayClockIn ? 'clockIn' : 'clockOut')}
            onPress={openClock}
          />
        )}
      </NumberPad>
      <View style={styles.signIn}>{isSignedIn && <SignInButton isCovered={isCovered} onPress={signIn} />}</View>
    </View>
  )
}

/** Whether the typed PIN is somebody's, who then is on duty. */
function putOnDuty(store: AppStore): boolean {
  const { user, realmReducer } = store.getState()
  const staff = getStaffCredentials(
    realmReducer.restaurantUserList,
    user.loggedInHQ_ID,
    user.loggedInUser_Details,
    user.loginPin,
    realmReducer.rolePermissionList,
  )
  if (!staff) return false
  store.dispatch({ type: ActionTypes.SET_ROLE_PERMISSION, payload: [...staff.permissions] })
  store.dispatch({ type: ActionTypes.SET_STAFF_DETAILS, payload: staff })
  return true
}

function PinInputRow({ typed }: { typed: number }) {
  return (
    <View style={styles.dots}>
      {Array.from({ length: pinLength }, (_, position) => (
        <View key={position} style={[styles.dot, position < typed && styles.typed]} />
      ))}
    </View>
  )
}

function PinMessage({ isAccepted }: { isAccepted: boolean }) {
  const string = useString()
  const username = useAppSelector(({ dashboard }) => dashboard.staffDetails?.user_name)
  if (!isAccepted) return <MyAppText style={[styles.text, styles.wrong]}>{string('invalidPin')}</MyAppText>
  return <MyAppText style={[styles.text, font.medium]}>{string('successfulPinText', { username })}</MyAppText>
}

/** Has the focus whenever it can be pressed, so that Enter ends a PIN typed on a keyboard. */
function SignInButton({ isCovered, onPress }: { isCovered: boolean; onPress(): void }) {
  const string = useString()
  const button = useRef<View>(null)
  useEffect(() => {
    if (!isCovered) button.current?.focus()
  }, [isCovered])
  return (
    <CustomButton ref={button} type="secondary" width={296} height={48} title={string('signIn')} onPress={onPress} />
  )
}

const styles = StyleSheet.create({
  half: { width: isTablet ? '50%' : '100%', flexGrow: 1, alignItems: 'center', justifyContent: 'center' },
  dots: { flexDirection: 'row', gap: h(20) },
  dot: { width: m(20), height: m(20), borderWidth: m(1), borderRadius: m(10), borderColor: Colors.textColor },
  typed: { backgroundColor: Colors.textColor },
  // A small phone has no room to spare.
  message: { flexGrow: 1, minHeight: v(isTablet ? 64 : 32), maxHeight: v(64), justifyContent: 'center' },
  text: { fontSize: m(18) },
  wrong: { color: Colors.danger },
  signIn: { height: Math.max(leastTouch, v(48)), marginTop: v(16) },
})
