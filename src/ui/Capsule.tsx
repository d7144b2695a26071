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
  const color = solid ? Colors.ink : look.title
  const fill = solid && { backgroundColor: look.border }
  return (
    <View style={[styles.pill, { borderColor: look.border, backgroundColor: look.fill }, style, fill]}>
      {type === 'icon' && icon && <Icon name={icon} size={h(20)} color={color} />}
      {sideIcon && <Icon name={sideIcon} size={14} color={color} />}
      <MyAppText numberOfLines={1} style={[styles.title, { color }, type === 'new_item' && font.medium]}>
        {title}
      </MyAppText>
    </View>
  )
}

const looks: Record<string, { border: string; title: string; fill?: string }> = {
  success: { border: Colors.success, title: Colors.success },
  danger: { border: Colors.danger, title: Colors.danger },
  warning: { border: Colors.warningBorder, title: Colors.warningBorder },
  disabled: { border: Colors.unSelectTextColor, title: Colors.unSelectTextColor },
  icon: { border: Colors.badgeText, title: Colors.badgeText, fill: Colors.badgeBg },
  new_item: { border: Colors.newItemOrange, title: Colors.textColor, fill: Colors.newItemLightOrange },
}

const styles = StyleSheet.create({
  pill: {
    alignSelf: 'flex-start',
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: h(4),
    paddingHorizontal: h(10),
    paddingVertical: v(3),
    borderWidth: h(1),
    borderRadius: h(35),
  },
  title: { flexShrink: 1, fontSize: m(12) },
})
