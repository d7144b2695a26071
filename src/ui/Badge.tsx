/*
 * Draws two small round marks, a count in a pill and an icon on a tinted disc. Their colour tables
 * also define the tones that callers may pass, so a new tone begins as a key there.
 */
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native'
import { Colors, u } from '../common/theme'
import { Icon, type IconName } from './Icon'
import { MyAppText, toneColors } from './MyAppText'

interface BadgeProps {
  count: number
  tone?: keyof typeof badgeFills
  style?: StyleProp<ViewStyle>
}

/** A count in a pill. */
export function Badge({ count, tone = 'grey', style }: BadgeProps) {
  // Caps the text, not the count: 99 shows as 99, 100 as 99+. Zero is drawn too, so hiding it is
  // up to the caller.
  return (
    <View style={[styles.badge, { backgroundColor: badgeFills[tone] }, style]}>
      <MyAppText money size={12} weight="bold" tone={tone === 'grey' ? 'ink' : 'white'}>
        {count > 99 ? '99+' : count}
      </MyAppText>
    </View>
  )
}

/** A picture on a disc of its own tint. */
export function Disc({ icon, tone = 'blue', size = 72 }: { icon: IconName; tone?: Tint; size?: number }) {
  // The icon takes half the disc's width: a size of 72 holds one of 36, both scaled by `u`.
  return (
    <View style={[styles.disc, { width: u(size), height: u(size), backgroundColor: tints[tone] }]}>
      <Icon name={icon} size={u(size / 2)} color={toneColors[tone]} />
    </View>
  )
}

export type Tint = keyof typeof tints

export const tints = {
  blue: Colors.blueTint,
  green: Colors.greenTint,
  amber: Colors.amberTint,
  red: Colors.redTint,
  quiet: Colors.mist,
}

const badgeFills = { grey: Colors.line, blue: Colors.btnBgColor, red: Colors.redInk }

const styles = StyleSheet.create({
  badge: {
    minWidth: u(22),
    height: u(22),
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: u(6),
    borderRadius: 999,
  },
  disc: { alignItems: 'center', justifyContent: 'center', borderRadius: 999 },
})
