import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native'
import { Colors, font, h, m, v } from '../common/theme'
import { Icon, type IconName } from './Icon'
import { MyAppText } from './MyAppText'

interface CapsuleProps {
  /** How things stand; any other text, or none, looks like "success". */
  type?: string
  title?: string
  /** Leads the badge of type "icon". */
  icon?: IconName
  sideIcon?: IconName
  /** Filled with its colour: told from the others at a distance, and without an eye for colours. */
  solid?: boolean
  style?: StyleProp<ViewStyle>
}

/** A rounded pill whose colour says how an order, a printer or a dish stands. */
export function Capsule({ type = '', title, icon, sideIcon, solid, style }: CapsuleProps) {
  const look = Object.hasOwn(looks, type) ? looks[type] : looks.success
  const ink = solid ? styles.onFill : look.title
  return (
    <View style={[styles.pill, look.pill, style, solid && look.solid]}>
      {type === 'icon' && icon && <Icon name={icon} size={h(20)} color={ink.color} />}
      {sideIcon && <Icon name={sideIcon} size={14} color={ink.color} />}
      <MyAppText center style={[styles.title, ink, type === 'new_item' && font.medium]}>
        {title}
      </MyAppText>
    </View>
  )
}

const lookOf = (border: string, title = border, fill?: string) =>
  StyleSheet.create({
    pill: { borderColor: border, backgroundColor: fill },
    solid: { backgroundColor: border },
    title: { color: title },
  })

const looks: Record<string, ReturnType<typeof lookOf>> = {
  success: lookOf(Colors.success),
  danger: lookOf(Colors.danger),
  warning: lookOf(Colors.warningBorder),
  disabled: lookOf(Colors.unSelectTextColor),
  icon: lookOf(Colors.badgeText, Colors.badgeText, Colors.badgeBg),
  new_item: lookOf(Colors.newItemOrange, Colors.textColor, Colors.newItemLightOrange),
}

// In parts of a pixel, a browser would set the letters above the middle of so low a line.
const fontSize = Math.round(m(12))

const styles = StyleSheet.create({
  pill: {
    alignSelf: 'flex-start',
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: h(4),
    paddingHorizontal: h(10),
    paddingVertical: v(3) + 1,
    borderWidth: h(1),
    borderRadius: h(35),
  },
  // Short of room it takes a second line, and no word is cut.
  title: { flexShrink: 1, fontSize, lineHeight: fontSize + 1 },
  onFill: { color: Colors.ink },
})
