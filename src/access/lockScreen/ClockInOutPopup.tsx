import { useEffect, type ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors, font, h, m, v } from '../../common/theme'
import { getDateTimeInFormat } from '../../common/time'
import { ActionTypes, useAppDispatch, useAppSelector } from '../../store'
import { clockInOrOut } from '../../store/commands'
import { CloseCross, CustomButton, Icon, MyAppText, PopupContainer, PopupHeading, useString } from '../../ui'
import { dateLine } from '../localDate'
import { useClock } from '../useClock'

interface ClockInOutPopupProps {
  /** False for a staff member who is clocked in, and may clock out. */
  mayClockIn: boolean
  close(): void
}

export function ClockInOutPopup({ close, mayClockIn }: ClockInOutPopupProps) {
  const isDone = useAppSelector(({ dashboard }) => dashboard.staffAttendanceWriteSuccess)
  return (
    <PopupContainer isOpen onRequestClose={close}>
      <View style={[styles.card, { minHeight: v(isDone ? 333 : 360) }]}>
        <TimeOfDay color={colorOf(mayClockIn)} isDone={isDone} close={close} />
        {isDone ? <Farewell mayClockIn={mayClockIn} /> : <Question mayClockIn={mayClockIn} />}
      </View>
    </PopupContainer>
  )
}

const colorOf = (mayClockIn: boolean) => (mayClockIn ? Colors.success : Colors.danger)

function TimeOfDay({ color, isDone, close }: { color: string; isDone: boolean; close(): void }) {
  const language = useAppSelector(({ user }) => user.language)
  const time = useClock()
  return (
    <View style={[styles.top, { backgroundColor: color }]}>
      <CloseCross color={Colors.white} onPress={close} />
      {isDone && <Icon name="done" size={m(48)} color={Colors.white} />}
      <MyAppText style={[styles.time, font.bold]}>
        {getDateTimeInFormat(time, 'hh:mm')}
        <MyAppText style={[styles.half, font.bold]}> {getDateTimeInFormat(time, 'A')}</MyAppText>
      </MyAppText>
      <MyAppText style={styles.date}>{dateLine(time, language)}</MyAppText>
    </View>
  )
}

function Question({ mayClockIn }: { mayClockIn: boolean }) {
  const string = useString()
  const dispatch = useAppDispatch()
  const name = useAppSelector(({ dashboard }) => dashboard.staffDetails?.user_name)
  const since = useAppSelector(({ dashboard }) => dashboard.staffAttendanceLastRecord?.start_epoch)
  const clock = () => {
    dispatch({ type: ActionTypes.SET_STAFF_ATTENDANCE_WRITE_SUCCESS_NOTIFIER, payload: false })
    clockInOrOut(dispatch)
  }
  const lastClockedIn = since ? `${string('lastClockedIn')} ${getDateTimeInFormat(since * 1000, 'hh:mm a')}` : ''
  return (
    <Words heading={`${string('Hey!')} ${name}`} text={mayClockIn ? string('markYourAttendence') : lastClockedIn}>
      <CustomButton
        width={460}
        height={60}
        title={string(mayClockIn ? 'clockInNow' : 'clockOut')}
        onPress={clock}
        otherStyles={{ backgroundColor: colorOf(mayClockIn) }}
      />
    </Words>
  )
}

function Farewell({ mayClockIn }: { mayClockIn: boolean }) {
  const string = useString()
  const dispatch = useAppDispatch()
  const name = useAppSelector(({ dashboard }) => dashboard.staffDetails?.user_name)
  // The stay is written: whatever comes next has to look at the records again.
  useEffect(() => {
    dispatch({ type: ActionTypes.SET_STAFF_ATTENDANCE_LAST_RECORD, payload: null })
    dispatch({ type: ActionTypes.SET_STAFF_ATTENDANCE_CLOCK_STATE, payload: null })
  }, [dispatch])
  const [heading, text] = mayClockIn
    ? (['clockInMessage', 'haveGreatDay'] as const)
    : (['clockOutMessage', 'lastClockOutMessage'] as const)
  return <Words heading={`${name}! ${string(heading)}`} text={string(text)} />
}

function Words({ heading, text, children }: { heading: string; text: string; children?: ReactNode }) {
  return (
    <View style={styles.bottom}>
      <PopupHeading>{heading}</PopupHeading>
      <MyAppText style={styles.text}>{text}</MyAppText>
      {children}
    </View>
  )
}

const styles = StyleSheet.create({
  card: { width: h(500), maxWidth: '94%', overflow: 'hidden', borderRadius: m(16), backgroundColor: Colors.white },
  top: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', paddingVertical: v(20) },
  time: { fontSize: m(52), fontVariant: ['tabular-nums'], color: Colors.white },
  half: { fontSize: m(24), color: Colors.white },
  date: { fontSize: m(18), color: Colors.white },
  bottom: { alignItems: 'center', padding: h(20) },
  text: { marginTop: v(4), marginBottom: v(16), textAlign: 'center' },
})
