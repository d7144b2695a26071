import { useImperativeHandle, useRef, type Ref } from 'react'
import { StyleSheet, View, type TextInput, type TextInputKeyPressEvent } from 'react-native'
import { Colors, font, h, m, touch } from '../common/theme'
import { TypedInput, type Edit } from '../platform/TypedInput'
import { useString } from '../ui'

interface PinBoxesProps {
  /** What stands in the four boxes. */
  pin: readonly string[]
  /** `added`: the digits that were typed or pasted, none if one was taken back. */
  onChange(pin: string[], changedBox: number, added: string): void
  /** The last box's return key. */
  onDone?(): void
  onFocus?(): void
  look?: 'right' | 'wrong' | null
  autoFocus?: boolean
  /** The first box. */
  ref?: Ref<TextInput>
}

export const emptyPin: readonly string[] = ['', '', '', '']

/** A PIN digit by digit, each in a box of its own; the focus moves on with the typing, and back with Backspace. */
export function PinBoxes({ pin, onChange, onDone, onFocus, look, autoFocus, ref }: PinBoxesProps) {
  const string = useString()
  const boxes = useRef<(TextInput | null)[]>([])
  useImperativeHandle(ref, () => boxes.current[0]!)
  const last = pin.length - 1
  const goTo = (box: number) => boxes.current[box]?.focus()

  const change = (box: number, { typed, isAnew: isComposed }: Edit) => {
    // A keyboard that composes says the box's digit once more before the next one.
    const added = isComposed && typed.startsWith(pin[box]) ? typed.slice(pin[box].length) : typed
    if (/\D/.test(typed) || (typed && !added)) return
    if (!typed) {
      onChange(pin.with(box, ''), box, '')
      return goTo(Math.max(box - 1, 0))
    }
    // Nobody sees which digit was wrong: whoever types on after a refusal types the whole PIN anew.
    const isAnew = look === 'wrong' && box === last && pin[last]
    const [kept, first] = isAnew ? [emptyPin, 0] : [pin, box]
    const digits = added.slice(0, pin.length - first)
    const next = first + digits.length
    onChange([...kept.slice(0, first), ...digits, ...kept.slice(next)], next - 1, added)
    goTo(Math.min(next, last))
  }
  const leaveEmptyBox = (event: TextInputKeyPressEvent, box: number) => {
    if (event.nativeEvent.key !== 'Backspace' || pin[box] || box === 0) return
    // Otherwise the key would still delete the digit of the box that gets the focus.
    event.preventDefault()
    // The digit there stays until the next one takes its place.
    onChange([...pin], box - 1, '')
    goTo(box - 1)
  }

  return (
    <View style={styles.row}>
      {pin.map((digit, box) => (
        <TypedInput
          key={box}
          ref={(input) => void (boxes.current[box] = input)}
          aria-label={`${string('pin')} ${box + 1}`}
          value={digit}
          onChangeText={(_, edit) => change(box, edit)}
          onKeyPress={(event) => leaveEmptyBox(event, box)}
          onSubmitEditing={() => (box < last ? goTo(box + 1) : onDone?.())}
          onFocus={onFocus}
          submitBehavior="submit"
          autoFocus={autoFocus && box === 0}
          secureTextEntry
          inputMode="numeric"
          placeholder="-"
          placeholderTextColor={Colors.hint}
          returnKeyType={box < last ? 'next' : 'done'}
          returnKeyLabel={string(box < last ? 'keyLabelNext' : 'keyLabelDone')}
          style={[styles.box, font.medium, look && styles[look]]}
        />
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  row: { width: h(420), maxWidth: '100%', flexDirection: 'row', justifyContent: 'space-between', gap: h(12) },
  box: {
    width: h(96),
    minWidth: 0,
    flexShrink: 1,
    height: touch(56),
    borderWidth: m(1),
    borderRadius: m(6),
    fontSize: m(20),
    textAlign: 'center',
    color: Colors.textColor,
    borderColor: Colors.textInputBorderColor,
    outlineColor: Colors.primaryBlue,
  },
  right: { color: Colors.greenInk, borderColor: Colors.success, outlineColor: Colors.success },
  wrong: { color: Colors.redInk, borderColor: Colors.red, outlineColor: Colors.red },
})
