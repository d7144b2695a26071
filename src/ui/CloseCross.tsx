import { StyleSheet } from 'react-native'
import { Colors, touch, u } from '../common/theme'
import { ToolButton } from './Button'
import { useString } from './useString'

/** The one way to close: a cross on a grey disc. */
export function CloseButton({ onPress }: { onPress?(): void }) {
  const string = useString()
  return <ToolButton icon="close" label={string('close')} onPress={onPress} style={[styles.disc, styles.grey]} />
}

/** The same at the upper right of a popup that has no `PopupHeader`; with a `color` of its own it has no disc. */
export function CloseCross({ color, onPress }: { color?: string; onPress(): void }) {
  const string = useString()
  return (
    <ToolButton
      icon="close"
      label={string('close')}
      color={color}
      onPress={onPress}
      style={[styles.disc, !color && styles.grey, styles.corner]}
    />
  )
}

const styles = StyleSheet.create({
  disc: { width: touch(46), height: touch(46), borderRadius: 999 },
  grey: { backgroundColor: Colors.mist },
  corner: { position: 'absolute', top: u(8), right: u(8), zIndex: 1 },
})
