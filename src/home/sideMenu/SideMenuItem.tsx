/*
 * Draws one entry of the side menu as a button, with a tinted mark when its section is open.
 * Collapsed, only the icon is left.
 */
import { StyleSheet, View } from 'react-native'
import { Colors, touch, u } from '../../common/theme'
import { sideMenuDict, type SideMenuEntry } from '../../shared/sideMenuEntries'
import { Icon, MyAppText, Touchable, useString } from '../../ui'

interface SideMenuItemProps {
  entry: SideMenuEntry
  isActive: boolean
  /** The menu is collapsed: the picture stands alone. */
  isClose: boolean
  onPress(): void
}

export function SideMenuItem({ entry, isActive, isClose, onPress }: SideMenuItemProps) {
  // Also serves as the accessible name, since a collapsed item has no text to read out.
  const label = useString()(sideMenuDict[entry.title])
  return (
    <Touchable aria-label={label} aria-pressed={isActive} onPress={onPress} style={styles.item}>
      {isActive && <View style={styles.active} />}
      <Icon name={entry.icon} size={u(24)} color={isActive ? Colors.primaryBlue : Colors.darkGray} />
      {!isClose && (
        <MyAppText
          numberOfLines={1}
          size={16}
          weight={isActive ? 'medium' : 'regular'}
          tone={isActive ? 'blue' : 'ink'}
        >
          {label}
        </MyAppText>
      )}
    </Touchable>
  )
}

/**
 * Typed as a plain object, so the style sheet's types don't check `backgroundImage`.
 */
const tint: object = {
  backgroundImage: 'linear-gradient(90deg, rgba(51, 119, 255, 0.3), rgba(29, 125, 234, 0.1), rgba(29, 125, 234, 0))',
}

/**
 * The icon is centred in the collapsed menu: 28 + 24 + 28 = 80. The active mark is positioned
 * absolutely, so it shifts neither icon nor label.
 */
const styles = StyleSheet.create({
  item: { height: touch(48), flexDirection: 'row', alignItems: 'center', gap: u(16), paddingLeft: u(28) },
  active: { ...StyleSheet.absoluteFill, ...tint, borderLeftWidth: u(4), borderLeftColor: Colors.primaryBlue },
})
