import { useEffect } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors, font, u } from '../../common/theme'
import { getDateTimeInFormat, isToday } from '../../common/time'
import { ActionTypes, useAppDispatch, useAppSelector } from '../../store'
import { clockInOrOut } from '../../store/commands'
import { Button, Explanation, gutter, Icon, MyAppText, Popup, PopupHeading, useString } from '../../ui'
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
    <Popup width={500} crossColor={Colors.white} onClose={close} footer={!isDone && <Clock mayClockIn={mayClockIn} />}>
      <TimeOfDay color={mayClockIn ? Colors.success : Colors.danger} isDone={isDone} />
      {isDone ? <Farewell mayClockIn={mayClockIn} /> : <Greeting mayClockIn={mayClockIn} />}
    </Popup>
  )
}

function TimeOfDay({ color, isDone }: { color: string; isDone: boolean }) {
  const language = useAppSelector(({ user }) => user.language)
  const time = useClock()
  return (
    <View style={[styles.top, { backgroundColor: color }]}>
      {isDone && <Icon name="done" size={u(48)} color={Colors.white} />}
      <MyAppText style={[styles.time, font.bold]}>
        {getDateTimeInFormat(time, 'hh:mm')}
        <MyAppText style={[styles.half, font.bold]}> {getDateTimeInFormat(time, 'A')}</MyAppText>
      </MyAppText>
      <MyAppText style={styles.date}>{dateLine(time, language)}</MyAppText>
    </View>
  )
}

function Greeting({ mayClockIn }: { mayClockIn: boolean }) {
  const string = useString()
  const name = useAppSelector(({ dashboard }) => dashboard.staffDetails?.user_name)
  const language = useAppSelector(({ user }) => user.language)
  const since = useAppSelector(({ dashboard }) => dashboard.staffAttendanceLastRecord?.start_epoch)
  const lastClockedIn = since ? `${string('lastClockedIn')} ${clockInTime(since, language)}` : ''
  const text = mayClockIn ? string('markYourAttendence') : lastClockedIn
  return <Words heading={`${string('Hey!')} ${name}`} text={text} />
}

/** With its date if somebody forgot to clock out on another day. */
function clockInTime(since: number, language: string): string {
  const time = getDateTimeInFormat(since * 1000, 'hh:mm a')
  return isToday(since) ? time : `${dateLine(since * 1000, language)}, ${time}`
}

function Clock({ mayClockIn }: { mayClockIn: boolean }) {
  const string = useString()
  const dispatch = useAppDispatch()
  const clock = () => {
    dispatch({ type: ActionTypes.SET_STAFF_ATTENDANCE_WRITE_SUCCESS_NOTIFIER, payload: false })
    clockInOrOut(dispatch)
  }
  const title = string(mayClockIn ? 'clockInNow' : 'clockOut')
  return <Button main grow kind={mayClockIn ? 'go' : 'danger'} title={title} onPress={clock} />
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

function Words({ heading, text }: { heading: string; text: string }) {
  return (
    <View style={styles.words}>
      <PopupHeading>{heading}</PopupHeading>
      <Explanation text={text} />
    </View>
  )
}

const styles = StyleSheet.create({
  top: { alignItems: 'center', paddingVertical: u(36) },
  time: { fontSize: u(52), fontVariant: ['tabular-nums'], color: Colors.white },
  half: { fontSize: u(24), color: Colors.white },
  date: { fontSize: u(18), color: Colors.white },
  words: { gap: u(8), paddingHorizontal: gutter, paddingVertical: u(24) },
})
