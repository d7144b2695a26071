import { useEffect, useMemo, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { now } from '../common/clock'
import { Colors, u } from '../common/theme'
import type { Order } from '../database/schema'
import { pulse } from '../platform/pulse'
import { useWhileShown } from '../platform/shownScreen'
import { after } from '../platform/timers'
import { Icon, MyAppText, useString } from '../ui'
import { bellDuration, type BellRules } from './bell'

export function ItemAddedBell() {
  const string = useString()
  const picture = useRef<View>(null)
  // Under another screen its pulse would cost that one time in every frame.
  useWhileShown(() => pulse(picture.current!))
  return (
    <View style={styles.bell}>
      <View ref={picture} style={styles.picture}>
        <Icon name="bell" size={u(20)} color={Colors.redInk} />
      </View>
      <MyAppText center size={11} weight="medium" tone="red" style={styles.label}>
        {string('itemAdded')}
      </MyAppText>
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
  bell: { zIndex: 1, maxWidth: 72, alignItems: 'center' },
  picture: { zIndex: 1 },
  // Also in two lines it stays clear of the capsules.
  label: { lineHeight: u(11) },
})
