import { TouchableOpacity, type TouchableOpacityProps } from 'react-native'

/** Whatever staff press: it answers the finger at once, and the keyboard reaches it. */
export function Touchable(props: TouchableOpacityProps) {
  return <TouchableOpacity role="button" activeOpacity={0.6} delayPressIn={0} {...props} />
}
