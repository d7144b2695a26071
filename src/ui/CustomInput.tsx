/*
 * Draws a labelled text field whose text belongs to the caller: value and onChangeText pass
 * through to TypedInput, and the only state kept here is whether the field has the focus, for the
 * border's colour. When disabled, a ReadOnlyAmount takes the place of the whole box, so there is
 * no input to focus or clear. Otherwise the box lines up lead, icon, input, spinner and either the
 * caller's control or a clear control. The warning stands underneath in both cases.
 */
import { useImperativeHandle, useRef, useState, type ReactNode } from 'react'
import {
  ActivityIndicator,
  StyleSheet,
  View,
  type StyleProp,
  type TextInput,
  type TextStyle,
  type ViewStyle,
} from 'react-native'
import { leastTouch } from '../common/screen'
import { Colors, font, h, m, Styles, v } from '../common/theme'
import { TypedInput, type TypedInputProps } from '../platform/TypedInput'
import { useAppSelector } from '../store'
import { Icon, type IconName } from './Icon'
import { MyAppText } from './MyAppText'
import { ReadOnlyAmount } from './ReadOnlyAmount'
import { Touchable } from './Touchable'
import { useString } from './useString'
import { WarningBox } from './WarningBox'

export interface CustomInputProps extends Omit<TypedInputProps, 'style'> {
  /** Design units; null takes the width that there is. */
  width?: number | null
  /**
   * Design units as well. The box never gets lower than its minHeight, however small this is.
   */
  height?: number
  label?: string
  sublabel?: string
  icon?: IconName
  /** Turns the border red and stands under the field. */
  error?: string | null
  /**
   * Reaches only the WarningBox; the red border depends on error alone.
   */
  hideWarning?: boolean
  hideWarningImg?: boolean
  /**
   * Lies beneath the focus, error and size styles, so it can't override them; style comes last in
   * the box and can.
   */
  containerStyle?: StyleProp<ViewStyle>
  style?: StyleProp<ViewStyle>
  /**
   * Shows the spinner and takes away the clear control, but doesn't stop the typing; that is up to
   * editable.
   */
  loading?: boolean
  /** Called after the clear control has emptied the field. */
  clearDisabledInput?(): void
  /**
   * Has an effect only without clearDisabledInput; together with it the grey icon stays.
   */
  showRedClearIcon?: boolean
  /** Stands at the left end: the currency, a dial code. */
  lead?: ReactNode
  inputStyle?: StyleProp<TextStyle>
  /** Stands at the right end in place of the clear control. */
  control?: ReactNode
  /** Shows `value` as an amount that can't be changed. */
  disabled?: boolean
}

export function CustomInput({
  width = 420,
  height = 48,
  label,
  sublabel,
  icon,
  error,
  hideWarning,
  hideWarningImg,
  containerStyle,
  style,
  editable = true,
  loading = false,
  clearDisabledInput,
  showRedClearIcon = false,
  lead,
  inputStyle,
  control,
  disabled = false,
  ref,
  ...field
}: CustomInputProps) {
  const string = useString()
  // Applies only where the caller gives no textAlign; an alignment in inputStyle still beats both.
  const alignment = useAppSelector(({ user }) => user.textAlign)
  const [isFocused, setFocused] = useState(false)
  const input = useRef<TextInput>(null)
  // Without a dependency list this runs again after each render, so the caller's ref follows the
  // input when disabled switches. While disabled is set, the ref holds null.
  useImperativeHandle(ref, () => input.current!)

  // Adds before scaling: with a width of 420 the box gets h(420) and the read-only amount h(368).
  // With null both get undefined, and so no fixed width.
  const fit = (more: number) => (width === null ? undefined : h(width + more))
  // The caller's value is emptied first, then the input itself. The blur sets the border back
  // through onBlur, and clearDisabledInput comes last, so it can rely on onChangeText having been
  // called.
  const clear = () => {
    field.onChangeText?.('', nothingLeft)
    input.current?.clear()
    input.current?.blur()
    clearDisabledInput?.()
  }

  return (
    <View style={styles.whole}>
      {label && <MyAppText style={[styles.label, !sublabel && styles.lastLabel]}>{label}</MyAppText>}
      {sublabel && <MyAppText style={styles.sublabel}>{sublabel}</MyAppText>}
      {disabled ? (
        <ReadOnlyAmount value={field.value} style={[style, { width: fit(-52), height: v(height - 1) }]} />
      ) : (
        <View
          style={[
            styles.box,
            containerStyle,
            isFocused && styles.focused,
            Boolean(error) && styles.wrong,
            { width: fit(0), height: v(height) },
            style,
          ]}
        >
          {lead}
          {icon && <Icon name={icon} size={h(20)} color={Colors.darkGray} style={styles.icon} />}
          <TypedInput
            ref={input}
            aria-label={label}
            editable={editable}
            numberOfLines={4}
            placeholderTextColor={Colors.textInputPlaceholderColor}
            underlineColorAndroid={Colors.transparent}
            {...field}
            onFocus={(event) => {
              // These handlers stand after the spread of field and so replace the caller's own,
              // which is why each must call it on. The props before the spread are mere defaults:
              // a caller's aria-label or placeholderTextColor wins.
              setFocused(true)
              field.onFocus?.(event)
            }}
            onBlur={(event) => {
              setFocused(false)
              field.onBlur?.(event)
            }}
            style={[
              Styles.textInput,
              styles.input,
              field.multiline && styles.paragraph,
              font.regular,
              { textAlign: field.textAlign ?? alignment },
              inputStyle,
            ]}
          />
          {loading && <ActivityIndicator size="small" color={Colors.green} style={styles.spinner} />}
          {control}
          {editable && !loading && !control && Boolean(field.value) && (
            <Touchable aria-label={string('remove')} onPress={clear} style={styles.clear}>
              {showRedClearIcon && !clearDisabledInput ? (
                <Icon name="cancel" size={h(22)} color={Colors.red} />
              ) : (
                <Icon name="clear" size={h(20)} color={Colors.darkGray} />
              )}
            </Touchable>
          )}
        </View>
      )}
      <WarningBox error={error} hide={hideWarning} hideWarningImg={hideWarningImg} />
    </View>
  )
}

/**
 * The edit that goes with an emptied field, since TypedInput's handlers expect one beside the
 * text. MoneyField, for example, reads isAnew and typed from it and would fail without it.
 */
const nothingLeft = { before: '', typed: '', after: '', isAnew: false }

/**
 * In the box, wrong comes after focused, so a field with an error stays red while it is typed in.
 * The input's minWidth of 0 lets it shrink beside lead and control, and its outline is switched
 * off because the border already shows the focus.
 */
const styles = StyleSheet.create({
  whole: { maxWidth: '100%' },
  label: { textAlign: 'left' },
  lastLabel: { marginBottom: v(10) },
  sublabel: { marginBottom: v(7), fontSize: m(10), color: Colors.darkGray },
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    maxWidth: '100%',
    // What takes the touch is the field inside the border.
    minHeight: leastTouch + 2,
    borderWidth: h(1),
    borderRadius: h(5),
    borderColor: Colors.textInputPlaceholderColor,
    backgroundColor: Colors.white,
  },
  focused: { borderColor: Colors.primaryBlue },
  wrong: { borderWidth: h(1), borderColor: Colors.red },
  icon: { marginLeft: h(12) },
  input: { minWidth: 0, height: '100%', paddingHorizontal: h(12), outlineStyle: 'solid', outlineWidth: 0 },
  paragraph: { paddingVertical: v(12) },
  spinner: { marginHorizontal: h(12) },
  clear: { alignSelf: 'stretch', alignItems: 'center', justifyContent: 'center' },
})
