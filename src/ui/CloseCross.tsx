import { StyleSheet } from 'react-native'
import { Colors, m } from '../common/theme'
import { Icon } from './Icon'
import { Touchable } from './Touchable'
import { useString } from './useString'

/** The cross at the upper right of a popup that has no `PopupHeader`. */
export function CloseCross({ color = Colors.textColor, onPress }: { color?: string; onPress(): void }) {
  const string = useString()
  return (
    <Touchable aria-label={string('close')} onPress={onPress} style={styles.cross}>
      <Icon name="close" size={m(26)} color={color} />
    </Touchable>
  )
}

const styles = StyleSheet.create({
  cross: {
    position: 'absolute',
    top: 0,
    right: 0,
    width: m(56),
    height: m(56),
    alignItems: 'center',
    justifyContent: 'center',
    zIndex: 1,
  },
})
