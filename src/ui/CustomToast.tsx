import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { Animated, Easing, StyleSheet, type StyleProp, type ViewStyle } from 'react-native'
import { Colors, h, m } from '../common/theme'
import { Icon, type IconName } from './Icon'
import { MyAppText } from './MyAppText'

interface CustomToastProps {
  visible: boolean
  setVisible(visible: boolean): void
  /** Every change shows the toast anew, also when the message stays the same. */
  click?: unknown
  title?: string | null
  icon?: IconName
  style?: StyleProp<ViewStyle>
  /** Milliseconds until it hides; a message that comes meanwhile doesn't prolong them. */
  duration?: number
}

/** A message that a screen shows over its own content for a few seconds. */
export function CustomToast({
  visible,
  setVisible,
  click,
  title,
  icon = 'alert',
  style,
  duration = 5000,
}: CustomToastProps) {
  const [opacity] = useState(() => new Animated.Value(0))
  const timers = useRef<ReturnType<typeof setTimeout>[]>([])

  const show = useEffectEvent(() => {
    Animated.timing(opacity, { toValue: 1, duration: 2000, easing: fastAtFirst, useNativeDriver: false }).start()
    timers.current.push(setTimeout(() => setVisible(false), duration))
  })
  useEffect(() => {
    if (visible) show()
  }, [visible, click])
  useEffect(() => () => timers.current.forEach(clearTimeout), [])

  if (!visible) return null
  return (
    <Animated.View role="alert" style={[styles.toast, { opacity }, style]}>
      <Icon name={icon} size={h(20)} color={Colors.white} />
      <MyAppText style={styles.title}>{title}</MyAppText>
    </Animated.View>
  )
}

const fastAtFirst = Easing.out(Easing.exp)

const styles = StyleSheet.create({
  toast: {
    position: 'absolute',
    top: '80%',
    alignSelf: 'center',
    zIndex: 100,
    maxWidth: '100%',
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: h(16),
    borderRadius: h(4),
    backgroundColor: Colors.danger,
  },
  title: { flexShrink: 1, marginLeft: h(8), fontSize: m(16), color: Colors.white },
})
