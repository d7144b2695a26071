import { ActivityIndicator, StyleSheet, type StyleProp, type TextStyle } from 'react-native'
import { Colors, touch, u } from '../common/theme'
import { Badge } from './Badge'
import { Icon, type IconName } from './Icon'
import { MyAppText } from './MyAppText'
import { Touchable, type TouchableProps } from './Touchable'

export interface ButtonProps extends Omit<TouchableProps, 'children'> {
  title: string
  kind?: keyof typeof kinds
  /** Higher and bolder: the button that a view is there for, and those in its row. */
  main?: boolean
  /** Shares its row with its neighbours. */
  grow?: boolean
  icon?: IconName
  /** Looks disabled, and answers a press with the reason. */
  dimmed?: boolean
  /** Shows a spinner and takes no further press. */
  busy?: boolean
  /** In place of the kind's own colour of title and picture. */
  color?: string
  textStyle?: StyleProp<TextStyle>
}

/** As wide as its title in a row, as wide as its column in a column. */
export function Button(props: ButtonProps) {
  const { title, kind = 'primary', main, grow, icon, dimmed, busy, color, textStyle, style, onPress, ...rest } = props
  const look: Look = kinds[kind]
  const isOff = rest.disabled || dimmed
  const ink = isOff ? Colors.hint : (color ?? look.ink)
  return (
    <Touchable
      {...rest}
      aria-busy={busy}
      onPress={busy ? undefined : onPress}
      style={[
        styles.button,
        main && styles.main,
        grow && styles.grow,
        look.fill ? { backgroundColor: look.fill, borderColor: look.frame ?? look.fill } : styles.link,
        isOff && look.fill && styles.off,
        { minHeight: touch(main ? 56 : look.fill ? 48 : 44) },
        style,
      ]}
    >
      {icon && <Icon name={icon} size={u(20)} color={ink} />}
      <MyAppText
        center
        weight={main ? 'bold' : 'medium'}
        style={[styles.title, main && styles.mainTitle, { color: ink }, textStyle]}
      >
        {title}
      </MyAppText>
      {busy && <ActivityIndicator size="small" color={ink} />}
    </Touchable>
  )
}

interface ToolButtonProps extends Omit<TouchableProps, 'children'> {
  icon: IconName
  /** What it does, for those who can't see the picture. */
  label: string
  color?: string
  /** Shown at its corner while above 0. */
  count?: number
}

/** A picture alone. */
export function ToolButton({ icon, label, color, count = 0, style, ...rest }: ToolButtonProps) {
  return (
    <Touchable aria-label={label} {...rest} style={[styles.tool, style]}>
      <Icon name={icon} size={u(24)} color={rest.disabled ? Colors.disabledBackground : color} />
      {count > 0 && <Badge count={count} tone="red" style={styles.count} />}
    </Touchable>
  )
}

interface Look {
  ink: string
  fill?: string
  frame?: string
}

/** Blue opens, green moves an order on, red destroys. A view has one filled button. */
const kinds = {
  primary: { ink: Colors.white, fill: Colors.primaryBlue },
  go: { ink: Colors.ink, fill: Colors.green },
  danger: { ink: Colors.white, fill: Colors.redInk },
  outline: { ink: Colors.blueInk, fill: Colors.white, frame: Colors.primaryBlue },
  plain: { ink: Colors.textColor, fill: Colors.white, frame: Colors.lineStrong },
  dangerOutline: { ink: Colors.redInk, fill: Colors.white, frame: Colors.red },
  link: { ink: Colors.blueInk },
  dangerLink: { ink: Colors.redInk },
} satisfies Record<string, Look>

const styles = StyleSheet.create({
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: u(8),
    maxWidth: '100%',
    paddingHorizontal: u(16),
    borderWidth: 1,
    borderRadius: u(4),
  },
  // A long word takes room from the neighbours rather than break.
  grow: { flex: 1, minWidth: 'min-content' } as object,
  main: { paddingHorizontal: u(12) },
  link: { paddingHorizontal: u(8), borderWidth: 0 },
  off: { borderColor: Colors.line, backgroundColor: Colors.mist },
  title: { flexShrink: 1, fontSize: u(16), lineHeight: u(20) },
  mainTitle: { fontSize: u(18), lineHeight: u(22) },
  tool: { width: touch(48), height: touch(48), alignItems: 'center', justifyContent: 'center', borderRadius: u(4) },
  count: { position: 'absolute', top: 0, right: 0 },
})
