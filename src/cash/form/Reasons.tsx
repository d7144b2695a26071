/*
 * Offers a choice among the fixed reasons of the calling popup, plus a free text. It holds no
 * state: the chosen key and the typed text live in the entry form, and each press or keystroke
 * goes back through change. A fixed reason is kept in the form as its text key, the free one as
 * 'other' with its text beside it.
 */
import { StyleSheet, View } from 'react-native'
import { Colors, font, isTablet, Styles, u } from '../../common/theme'
import type { TextKey } from '../../i18n'
import { TypedInput } from '../../platform/TypedInput'
import { Choice, Column, MyAppText, useString } from '../../ui'
import type { FormProps } from './entryForm'

interface ReasonsProps extends FormProps {
  reasons: readonly TextKey[]
  stacked?: boolean
}

/** The fixed reasons and "Other", two in a row where there is room. */
export function Reasons({ reasons, stacked, ...props }: ReasonsProps) {
  const string = useString()
  const cell = isTablet && !stacked ? styles.half : styles.whole
  return (
    <Column gap={8}>
      <MyAppText size={14} weight="medium">
        {string('selectReason')}
      </MyAppText>
      <View role="radiogroup" aria-label={string('selectReason')} style={styles.reasons}>
        {reasons.map((reason) => (
          <Choice
            key={reason}
            mark="radio"
            title={string(reason)}
            chosen={props.form.reason === reason}
            onPress={() => props.change({ reason })}
            style={cell}
          />
        ))}
        <View style={cell}>
          <CustomRadioButtonWithInput {...props} />
        </View>
      </View>
    </Column>
  )
}

/**
 * The input exists only while 'other' is chosen, so autoFocus puts the cursor there on each
 * choice. Otherwise the text typed earlier is shown as plain text, and it can be edited again once
 * 'other' is chosen.
 */
function CustomRadioButtonWithInput({ form: { reason, typedReason }, change }: FormProps) {
  const string = useString()
  const isChosen = reason === 'other'
  return (
    <Choice mark="radio" chosen={isChosen} onPress={() => change({ reason: 'other' })}>
      <MyAppText size={16} weight="medium" tone={isChosen ? 'blue' : 'ink'}>{`${string('other')} :`}</MyAppText>
      {isChosen ? (
        <TypedInput
          autoFocus
          aria-label={string('enterReason')}
          placeholder={string('enterReason')}
          placeholderTextColor={Colors.hint}
          value={typedReason}
          onChangeText={(text) => change({ typedReason: text })}
          style={[styles.input, font.regular]}
        />
      ) : (
        <MyAppText size={16} tone="quiet" numberOfLines={1} style={Styles.grow}>
          {typedReason || string('enterReason')}
        </MyAppText>
      )}
    </Choice>
  )
}

/**
 * Two cells of 48% fit a row and a third wraps; flexGrow stretches them over the rest, so a lone
 * last cell fills its row.
 */
const styles = StyleSheet.create({
  reasons: { flexDirection: 'row', flexWrap: 'wrap', gap: u(isTablet ? 12 : 8) },
  half: { width: '48%', flexGrow: 1 },
  whole: { width: '100%' },
  input: {
    flex: 1,
    minWidth: 0,
    alignSelf: 'stretch',
    fontSize: Math.max(16, u(16)),
    color: Colors.ink,
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
})
