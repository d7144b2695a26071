import { useEffect, useState } from 'react'
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native'
import { nowInSeconds } from '../../common/clock'
import { Colors } from '../../common/theme'
import { every } from '../../platform/timers'
import { secondsToPay } from '../../shared/cardTerminalPayments'
import type { PineLabPaymentInfo } from '../../store'

/** Fills as a guest's time at the card terminal passes. */
export function TimeBar({ secondsLeft, style }: { secondsLeft: number; style: StyleProp<ViewStyle> }) {
  const percent = 100 * (1 - Math.max(secondsLeft, 0) / secondsToPay)
  return (
    <View role="progressbar" aria-valuenow={Math.round(percent)} style={[styles.track, style]}>
      <View style={[styles.filled, { width: `${percent}%` }]} />
    </View>
  )
}

/** Read from the clock, so that a device that has slept is right at once. Below 0 the time is over. */
export function useSecondsLeft({ deadlineTime }: PineLabPaymentInfo, isRunning = true): number {
  const [now, setNow] = useState(nowInSeconds)
  // More often than once a second, or a tick that comes late would skip a figure.
  useEffect(() => (isRunning ? every(250, () => setNow(nowInSeconds())) : undefined), [isRunning])
  return deadlineTime - now
}

const styles = StyleSheet.create({
  track: { overflow: 'hidden', borderRadius: 999 },
  filled: { height: '100%', backgroundColor: Colors.primaryBlue },
})
