import { useContext, useEffect, useEffectEvent, type ReactNode } from 'react'
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native'
import { Colors } from '../common/theme'
import { watchActivity } from '../platform/activity'
import { ShownScreen } from '../platform/shownScreen'
import { after } from '../platform/timers'
import { Loader } from '../ui'
import { idleTime } from './lockTimes'

interface UserInactivityProps {
  children: ReactNode
  /** Called when nobody has touched the device for the idle time. */
  onAction(isIdle: true): void
  /** Milliseconds. */
  timeForInactivity?: number
  /** Typing is then no sign of life. */
  skipKeyboard?: boolean
  style?: StyleProp<ViewStyle>
  isLoaderActive?: boolean
}

/** Frames a screen and notices when it is left alone; while another screen covers it, that one's frame does. */
export function UserInactivity({
  children,
  onAction,
  timeForInactivity,
  skipKeyboard = false,
  style,
  isLoaderActive,
}: UserInactivityProps) {
  const isShown = useContext(ShownScreen)
  const time = idleTime(timeForInactivity)
  const onIdle = useEffectEvent(() => onAction(true))
  useEffect(() => (isShown ? watchIdleness(time, skipKeyboard, onIdle) : undefined), [isShown, time, skipKeyboard])

  return (
    <View style={[styles.frame, style]}>
      {children}
      <Loader showLoader={isLoaderActive} bgColor={Colors.transparent} spinnerColor={Colors.primaryBlue} />
    </View>
  )
}

/** Calls `onIdle` once the time has passed without a touch; the next touch starts it anew. */
function watchIdleness(time: number, skipKeyboard: boolean, onIdle: () => void): () => void {
  let stop = after(time, onIdle)
  const restart = () => {
    stop()
    stop = after(time, onIdle)
  }
  const ignore = watchActivity(restart, skipKeyboard)
  return () => {
    ignore()
    stop()
  }
}

const styles = StyleSheet.create({
  frame: { flex: 1 },
})
