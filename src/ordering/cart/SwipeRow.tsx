import { useState, type ReactNode } from 'react'
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native'
import { Colors, u } from '../../common/theme'
import { swipeable } from '../../platform/swipe'
import { Icon, MyAppText, Touchable, type IconName } from '../../ui'

interface Action {
  title: string
  icon: IconName
  fill: string
  onPress(): void
}

interface SwipeRowProps {
  left: Action
  right: Action
  style?: StyleProp<ViewStyle>
  children: ReactNode
}

/** A row that a finger pulls aside, with a button beneath each of its ends. */
export function SwipeRow({ left, right, style, children }: SwipeRowProps) {
  const [offset, setOffset] = useState(0)
  // A finger keeps the handlers that it came down on, and with them the offset that it began at.
  const pulled = (dx: number) => Math.max(offset > 0 ? 0 : -width, Math.min(offset < 0 ? 0 : width, offset + dx))
  const swipes = swipeable({
    onMove: (dx) => setOffset(pulled(dx)),
    onEnd: (swipe) => setOffset(Math.round(pulled(swipe?.dx ?? 0) / width) * width),
  })
  const { title, icon, fill, onPress } = offset > 0 ? left : right
  const act = () => {
    setOffset(0)
    onPress()
  }
  return (
    <View {...swipes} style={offset !== 0 && styles.frame}>
      {offset !== 0 && (
        <Touchable onPress={act} style={[styles.action, { backgroundColor: fill, [offset > 0 ? 'left' : 'right']: 0 }]}>
          <Icon name={icon} size={u(24)} color={Colors.white} />
          <MyAppText size={14} weight="bold" tone="white">
            {title}
          </MyAppText>
        </Touchable>
      )}
      <View style={[styles.row, style, offset !== 0 && { transform: [{ translateX: offset }] }]}>{children}</View>
    </View>
  )
}

const width = u(88)

const styles = StyleSheet.create({
  frame: { overflow: 'hidden' },
  row: { backgroundColor: Colors.white },
  action: { position: 'absolute', top: 0, bottom: 0, width, alignItems: 'center', justifyContent: 'center', gap: u(4) },
})
