import { useContext, useEffect, useMemo, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { now } from '../common/clock'
import { Colors, u } from '../common/theme'
import type { Order } from '../database/schema'
import { ShownScreen } from '../platform/shownScreen'
import { after } from '../platform/timers'
import { Icon, MyAppText, useString } from '../ui'
import { bellDuration, type BellRules } from './bell'

export function ItemAddedBell() {
  const string = useString()
  // Under another screen its pulse would cost that one time in every frame.
  const isShown = useContext(ShownScreen)
  return (
    <View style={styles.bell}>
      <Icon name="bell" size={u(22)} color={Colors.redInk} style={isShown && styles.pulse} />
      <MyAppText center weight="medium" tone="red" style={styles.label}>{string('itemAdded')}</MyAppText>
    </View>
  )
}

/** Whether the bell tells of dishes that were added to this order and accepted without staff. */
export function useAddedDishesBell(order: Order, rules: BellRules): boolean {
  const duration = useMemo(() => bellDuration(order, rules, now()), [order, rules])
  const [rungFor, setRungFor] = useState<Order | null>(null)
  useEffect(() => {
    if (duration > 0 && duration < Infinity) return after(duration, () => setRungFor(order))
  }, [order, duration])
  return duration > 0 && rungFor !== order
}

const styles = StyleSheet.create({
  bell: { maxWidth: u(70), alignItems: 'center' },
  label: { fontSize: u(10), lineHeight: u(12) },
  // The browser runs it by itself, however busy the app is.
  pulse: {
    animationDuration: '2s',
    animationIterationCount: 'infinite',
    animationKeyframes: {
      '25%': { transform: 'scale(1)', animationTimingFunction: 'ease-in-out' },
      '75%': { transform: 'scale(0.5)', animationTimingFunction: 'ease-in' },
      '100%': { transform: 'scale(1)' },
    },
  } as object,
})
