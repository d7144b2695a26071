/*
 * Renders a pressable tile with an icon above a short title; it keeps no state, and its look
 * follows from primary, disabled and the sizes given.
 */
import { StyleSheet, type StyleProp, type ViewStyle } from 'react-native'
import { Colors, h, touch, u, v } from '../common/theme'
import { Icon, type IconName } from './Icon'
import { MyAppText } from './MyAppText'
import { Touchable } from './Touchable'

interface IconButtonProps {
  icon: IconName
  title?: string
  primary?: boolean
  /**
   * Scaled by v() just as height is, so equal numbers give a square tile. Left out, the tile is
   * h(100) wide.
   */
  width?: number
  height?: number
  disabled?: boolean
  /**
   * Applied last, so it also overrides the given sizes and the dimming of a disabled tile.
   */
  style?: StyleProp<ViewStyle>
  onPress?(): void
}

/** A small tile: a picture over its name. */
export function IconButton({ icon, title, primary, width, height, disabled, style, onPress }: IconButtonProps) {
  // Colours the picture only; the title of a primary tile takes blueInk from its own style.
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
      <Icon name={icon} size={u(20)} color={color} />
      <MyAppText style={[styles.title, primary && styles.primaryTitle]}>{title}</MyAppText>
    </Touchable>
  )
}

/**
 * The title's line height has a floor one above that of its font size, so that letters at the
 * least size of 11 still fit their line of 12.
 */
const styles = StyleSheet.create({
  tile: {
    width: h(100),
    height: touch(60),
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: h(1),
    borderRadius: h(4),
    borderColor: Colors.unSelectTextColor,
    backgroundColor: Colors.white,
  },
  primary: { borderColor: Colors.primaryBlue },
  disabled: { opacity: 0.4 },
  // Any smaller and nobody reads it.
  title: { marginTop: u(3), fontSize: Math.max(11, h(11)), lineHeight: Math.max(12, u(13)), textAlign: 'center' },
  primaryTitle: { color: Colors.blueInk },
})
