/*
 * Draws an optional bold title over a description and, where editing is allowed, a delete button
 * beside them. It removes nothing by itself: a press hands the cart item's id to the caller's
 * callback, and the note stays until the caller stops drawing it.
 */
import { StyleSheet, View } from 'react-native'
import { Colors, font, h, m, v } from '../common/theme'
import { Icon } from './Icon'
import { MyAppText } from './MyAppText'
import { Touchable } from './Touchable'
import { useString } from './useString'

interface NoteAlertProps {
  title?: string | null
  desc?: string | null
  /** The cart item that the note belongs to. */
  item?: { cart_item_id: string | null }
  isEditAllow?: boolean
  removeInstructionCartItem?(cartItemId: string): void
}

/** An amber box with a note, such as a cooking instruction. */
export function NoteAlert({ title, desc, item, isEditAllow, removeInstructionCartItem }: NoteAlertProps) {
  // `isEditAllow` alone decides whether the button shows. A press on it does nothing when the
  // item, its id or the callback is absent.
  const string = useString()
  return (
    <View style={styles.box}>
      <View style={styles.texts}>
        {title && <MyAppText style={[styles.text, font.bold]}>{title}</MyAppText>}
        <MyAppText style={styles.text}>{desc}</MyAppText>
      </View>
      {isEditAllow && (
        <Touchable
          aria-label={string('delete')}
          onPress={() => item?.cart_item_id && removeInstructionCartItem?.(item.cart_item_id)}
          style={styles.delete}
        >
          <Icon name="delete" size={h(20)} color={Colors.red} />
        </Touchable>
      )}
    </View>
  )
}

/**
 * The texts ask for 90% of the row but may shrink, since `Touchable` sets a least width that can
 * exceed the remaining tenth.
 */
const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    borderWidth: h(1),
    borderRadius: h(4),
    borderColor: Colors.warningBorder,
    backgroundColor: Colors.warning,
  },
  texts: { width: '90%', flexShrink: 1, paddingHorizontal: h(12), paddingVertical: v(8) },
  text: { fontSize: m(12) },
  delete: { alignItems: 'center', justifyContent: 'center' },
})
