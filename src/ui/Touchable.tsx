import type { Ref } from 'react'
import { StyleSheet, View, type ViewProps } from 'react-native'
import { leastTouch } from '../common/screen'
import { usePress, type Press } from '../platform/press'
import '../platform/press.css'

export interface TouchableProps extends ViewProps, Press {
  /** For a whole page or a veil, whose fill shouldn't flash. */
  unseen?: boolean
  ref?: Ref<View>
}

/** Whatever staff press: large enough for a finger, it answers at once, and the keyboard reaches it. */
export function Touchable(props: TouchableProps) {
  const { onPress, onPressIn, onPressOut, disabled, instant, repeats, unseen, style, ...view } = props
  const handlers: object = usePress({ onPress, onPressIn, onPressOut, disabled, instant, repeats })
  return (
    <View
      role="button"
      aria-disabled={disabled}
      tabIndex={disabled ? -1 : 0}
      {...view}
      {...handlers}
      {...marks[instant ? 'key' : unseen ? 'unseen' : 'control']}
      style={[styles.target, style]}
    />
  )
}

const marks = {
  control: { dataSet: { press: 'control' } },
  key: { dataSet: { press: 'key' } },
  unseen: { dataSet: { press: 'unseen' } },
}

const styles = StyleSheet.create({
  target: { minWidth: leastTouch, minHeight: leastTouch },
})
