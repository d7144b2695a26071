import { StyleSheet, type StyleProp, type TouchableOpacityProps, type ViewStyle } from 'react-native'
import { Colors, h, v } from '../common/theme'
import { Icon, type IconName } from './Icon'
import { MyAppText } from './MyAppText'
import { Touchable } from './Touchable'

interface IconButtonProps {
  icon: IconName
  title?: string
  primary?: boolean
  width?: number
  height?: number
  disabled?: boolean
  style?: StyleProp<ViewStyle>
  onPress?: TouchableOpacityProps['onPress']
}

/** A small tile: a picture over its name. */
export function IconButton({ icon, title, primary, width, height, disabled, style, onPress }: IconButtonProps) {
  const color = primary ? Colors.primaryBlue : Colors.darkGray
  return (
    <Touchable
      disabled={disabled}
      onPress={onPress}
      style={[
        styles.tile,
        primary && styles.primary,
        width !== undefined && { width: v(width) },
        height !== undefined && { height: v(height) },
        disabled && styles.disabled,
        style,
      ]}
    >
      <Icon name={icon} size={v(18)} color={color} />
      <MyAppText style={[styles.title, primary && styles.primaryTitle]}>{title}</MyAppText>
    </Touchable>
  )
}

const styles = StyleSheet.create({
  tile: {
    width: h(100),
    height: v(60),
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: h(1),
    borderRadius: h(4),
    borderColor: Colors.unSelectTextColor,
    backgroundColor: Colors.white,
  },
  primary: { borderColor: Colors.primaryBlue },
  disabled: { opacity: 0.4 },
  // Below 10 pixels nobody reads it; only phones narrower than the one it is drawn for come to that.
  title: { marginTop: h(5), fontSize: Math.max(10, h(10)), textAlign: 'center' },
  primaryTitle: { color: Colors.primaryBlue },
})
