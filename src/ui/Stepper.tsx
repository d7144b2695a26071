import type { ReactNode } from 'react'
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native'
import { Colors, touch, u } from '../common/theme'
import { useNoteEntry } from '../platform/Draft'
import { ToolButton } from './Button'
import { MyAppText } from './MyAppText'
import { useString } from './useString'

interface StepperProps {
  value: number
  /** With -1 or 1, so that two quick taps are two steps even when `value` hasn't followed yet. */
  onStep(by: -1 | 1): void
  min?: number
  max?: number
  small?: boolean
  /** In a list that scrolls it acts on release; elsewhere when touched. */
  inList?: boolean
  /** What is counted, for those who can't see it. */
  label?: string
  /** In place of the count: a field to type it into. */
  children?: ReactNode
  style?: StyleProp<ViewStyle>
}

/** Minus, count, plus. */
export function Stepper(props: StepperProps) {
  const { value, onStep, min = 0, max = Infinity, small, inList, label, children, style } = props
  const string = useString()
  const noteEntry = useNoteEntry()
  const step = (by: -1 | 1) => (
    <ToolButton
      icon={by < 0 ? 'minus' : 'add'}
      label={string(by < 0 ? 'oneLess' : 'oneMore')}
      color={Colors.ink}
      instant={!inList}
      disabled={by < 0 ? value <= min : value >= max}
      onPress={() => {
        noteEntry(true)
        onStep(by)
      }}
      style={styles.step}
    />
  )
  return (
    <View role="group" aria-label={label} style={[styles.frame, small && styles.small, style]}>
      {step(-1)}
      <View style={styles.count}>
        {children ?? (
          <MyAppText money center size={small ? 18 : 24} weight="bold" tone="ink">
            {value}
          </MyAppText>
        )}
      </View>
      {step(1)}
    </View>
  )
}

/** Its size, to keep its place free. */
export const smallStepper = { width: 3 * touch(48), height: touch(44) }

const styles = StyleSheet.create({
  frame: {
    width: 3 * touch(60),
    height: touch(56),
    flexDirection: 'row',
    borderRadius: u(4),
    backgroundColor: Colors.white,
    boxShadow: `inset 0 0 0 1px ${Colors.lineStrong}`,
  },
  small: smallStepper,
  step: { flex: 1, height: '100%' },
  count: { flex: 1, justifyContent: 'center', borderLeftWidth: 1, borderRightWidth: 1, borderColor: Colors.lineStrong },
})
