/*
 * Draws one order of the late list as a radio button, with its age and either its count of late
 * slips or a success line. Whether it counts as done is worked out from the store, while the
 * selection belongs to the parent, which gets the order's id at a press.
 */
import { StyleSheet, View } from 'react-native'
import { Colors, Styles, touch, u } from '../../common/theme'
import { getDuration } from '../../common/time'
import { useMinute } from '../../shared/MinuteClock'
import { useAppSelector, type DelayPrintOrder } from '../../store'
import { Column, Icon, MyAppText, tints, toneColors, Touchable, useString } from '../../ui'
import { checkOrderPrintedCompletely } from './lateSlips'

interface Props {
  delayPrintOrderObj: DelayPrintOrder
  isSelectedOrder: boolean
  selectedOrderObjectId(orderId: string): void
}

export function DelayPrintOrderRow({ delayPrintOrderObj: order, isSelectedOrder, selectedOrderObjectId }: Props) {
  const { order_seq, order_name, order_created_at, order_delay_print_event_count: noOfDelayPrints } = order
  const string = useString()
  // Looks at the slips of all the order's batches together: one outstanding slip that wasn't
  // printed by hand keeps the order amber.
  const isCompleted = useAppSelector((state) => checkOrderPrintedCompletely(state, order))
  useMinute() // its age grows
  // The creation time comes in seconds and is turned into milliseconds: 1,700,000,000 becomes
  // 1,700,000,000,000.
  const age = getDuration(order_created_at * 1000, undefined, true)
  // Colours the left stripe and the age pill. The icon goes its own way and is red, not amber,
  // while slips are due.
  const tone = isCompleted ? 'green' : 'amber'
  return (
    <Touchable
      role="radio"
      aria-checked={isSelectedOrder}
      onPress={() => selectedOrderObjectId(order.order_id)}
      style={[Styles.card, styles.row, isSelectedOrder && Styles.chosen, { borderLeftColor: Colors[tone] }]}
    >
      <Icon name={isCompleted ? 'done' : 'alert'} size={u(24)} color={toneColors[isCompleted ? 'green' : 'red']} />
      <Column grow>
        <MyAppText size={16} weight="bold" tone="ink" numberOfLines={2}>
          {`#${order_seq} ${order_name || 'Corvana'}'s ${string('order')}`}
        </MyAppText>
        <MyAppText size={14} tone="quiet">
          {isCompleted ? string('allEventPrintSuccess') : string('delayInNoPrintEvents', { noOfDelayPrints })}
        </MyAppText>
      </Column>
      <View style={[styles.pill, { backgroundColor: tints[tone] }]}>
        <MyAppText size={12} weight="medium" tone={tone}>
          {age}
        </MyAppText>
      </View>
    </Touchable>
  )
}

const styles = StyleSheet.create({
  row: {
    minHeight: touch(80),
    flexDirection: 'row',
    alignItems: 'center',
    gap: u(12),
    padding: u(12),
    borderLeftWidth: u(6),
  },
  pill: { paddingHorizontal: u(10), paddingVertical: u(4), borderRadius: 999 },
})
