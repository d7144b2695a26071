import type { Ref } from 'react'
import {
  ActivityIndicator,
  StyleSheet,
  type StyleProp,
  type TextStyle,
  type TouchableOpacityProps,
  type View,
  type ViewStyle,
} from 'react-native'
import { Colors, h, m, v } from '../common/theme'
import { useFont } from './font'
import { Icon, type IconName } from './Icon'
import { MyAppText } from './MyAppText'
import { Touchable } from './Touchable'
import { useString } from './useString'

interface CustomButtonProps extends Omit<TouchableOpacityProps, 'children' | 'onPress' | 'style'> {
  width?: number
  height?: number
  title?: string
  /** Colour of the title on a filled button. */
  color?: string
  /** "secondary" moves an order on, "grey" is the choice not taken, "danger" takes something away. */
  type?: 'primary' | 'secondary' | 'grey' | 'danger'
  outline?: boolean
  /** With "danger": a plain red text in place of a button. */
  link?: boolean
  icon?: IconName
  iconStyles?: StyleProp<ViewStyle>
  isLoading?: boolean
  otherStyles?: StyleProp<ViewStyle>
  textStyle?: StyleProp<TextStyle>
  /** The button itself, for giving it the focus. */
  ref?: Ref<View>
  onPress?(): void
}

export function CustomButton({
  width = 420,
  height = 45,
  title,
  color = Colors.white,
  type = 'primary',
  outline = false,
  link = false,
  icon,
  iconStyles,
  isLoading = false,
  disabled = false,
  otherStyles,
  textStyle,
  onPress,
  ...rest
}: CustomButtonProps) {
  const string = useString()
  const font = useFont('Medium')
  const look = link && type === 'danger' ? redLink : (looks[type] ?? looks.danger)
  const titleColor = outline || look === redLink ? look.title : color
  return (
    <Touchable
      {...rest}
      disabled={disabled}
      aria-busy={isLoading}
      onPress={() => onPress?.()}
      style={[
        styles.body,
        look === redLink ? styles.link : { width: h(width), height: v(height) },
        { backgroundColor: look.fill },
        disabled && styles.disabled,
        otherStyles,
        outline && styles.outline,
        outline && { borderColor: look.border },
      ]}
    >
      {icon && <Icon name={icon} size={v(16)} color={titleColor} style={[styles.icon, iconStyles]} />}
      <MyAppText style={[styles.title, font, { color: titleColor }, look === redLink && styles.plain, textStyle]}>
        {title ?? string('login')}
      </MyAppText>
      {isLoading && <ActivityIndicator size="small" color={titleColor} style={styles.spinner} />}
    </Touchable>
  )
}

const looks = {
  primary: { fill: Colors.primaryBlue, border: Colors.primaryBlue, title: Colors.primaryBlue },
  secondary: { fill: Colors.green, border: Colors.green, title: Colors.green },
  grey: { fill: Colors.darkGray, border: Colors.unSelectTextColor, title: Colors.unSelectTextColor },
  danger: { fill: Colors.red, border: Colors.red, title: Colors.red },
}
const redLink = { fill: Colors.transparent, border: Colors.primaryBlue, title: Colors.red }

const styles = StyleSheet.create({
  body: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    maxWidth: '100%',
    borderRadius: m(4),
  },
  link: { minHeight: v(44), paddingHorizontal: h(8) },
  outline: { borderWidth: h(1), backgroundColor: Colors.white },
  disabled: { opacity: 0.5 },
  icon: { marginHorizontal: h(16) },
  title: { flexShrink: 1, textAlign: 'center' },
  plain: { fontWeight: '400' },
  spinner: { marginLeft: h(8) },
})
