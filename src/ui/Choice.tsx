import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors, Styles, touch, u } from '../common/theme'
import { useNoteEntry } from '../platform/Draft'
import { Icon } from './Icon'
import { MyAppText } from './MyAppText'
import { Touchable, type TouchableProps } from './Touchable'

interface ChoiceProps extends TouchableProps {
  title?: string
  /** A second, quiet line. */
  note?: string
  chosen: boolean
  /** One of several, or any of several; without a mark the title stands in the middle. */
  mark?: 'radio' | 'checkbox'
  /** A line of a list, without a box around it. */
  bare?: boolean
  /** Stands at the right end: a price, a field. */
  children?: ReactNode
}

/** Something to choose: when it is, it has a blue frame and a blue tint. */
export function Choice({ title, note, chosen, mark, bare, children, style, onPress, ...rest }: ChoiceProps) {
  const noteEntry = useNoteEntry()
  const isMarked = chosen && !bare
  return (
    <Touchable
      role={mark ?? 'radio'}
      aria-checked={chosen}
      {...rest}
      onPress={() => {
        noteEntry(true)
        onPress?.()
      }}
      style={[styles.line, !bare && styles.box, isMarked && Styles.chosen, rest.disabled && !bare && styles.off, style]}
    >
      {mark && <Tick round={mark === 'radio'} chosen={chosen} disabled={rest.disabled} />}
      {title !== undefined && (
        <View style={Styles.grow}>
          <MyAppText
            center={!mark}
            size={16}
            weight="medium"
            tone={rest.disabled ? 'quiet' : isMarked ? 'blue' : 'ink'}
          >
            {title}
          </MyAppText>
          {Boolean(note) && (
            <MyAppText center={!mark} size={14} tone="quiet">
              {note}
            </MyAppText>
          )}
        </View>
      )}
      {children}
    </Touchable>
  )
}

/** The box with its tick, or the ring with its dot; what lies around it takes the press. */
export function Tick({ chosen, round, disabled }: { chosen: boolean; round?: boolean; disabled?: boolean }) {
  return (
    <View
      style={[
        styles.tick,
        round && styles.round,
        disabled && styles.tickOff,
        chosen && (round ? styles.dot : styles.ticked),
      ]}
    >
      {chosen && !round && <Icon name="check" size={u(18)} color={Colors.white} />}
    </View>
  )
}

const styles = StyleSheet.create({
  line: { minHeight: touch(48), flexDirection: 'row', alignItems: 'center', gap: u(12), borderRadius: u(4) },
  box: {
    minHeight: touch(56),
    paddingHorizontal: u(12),
    paddingVertical: u(4),
    borderWidth: 1,
    borderColor: Colors.lineStrong,
    backgroundColor: Colors.white,
  },
  off: { borderColor: Colors.mist, backgroundColor: Colors.mist },
  tick: {
    width: u(24),
    height: u(24),
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: u(4),
    borderColor: Colors.unSelectTextColor,
    backgroundColor: Colors.white,
  },
  round: { borderRadius: 999 },
  tickOff: { borderColor: Colors.line, backgroundColor: Colors.mist },
  ticked: { borderColor: Colors.primaryBlue, backgroundColor: Colors.primaryBlue },
  dot: { borderWidth: u(7), borderColor: Colors.primaryBlue },
})
