import { useRef, type ReactNode, type RefObject } from 'react'
import { KeyboardAvoidingView, ScrollView, type StyleProp, type TextInput, type ViewStyle } from 'react-native'
import { Styles, v } from '../common/theme'
import { device } from '../platform/device'
import { useIsFloatingKeyboard } from '../platform/useIsFloatingKeyboard'

interface KeyboardFormProps {
  /** From `useFormScroll`. */
  scroll: RefObject<ScrollView | null>
  style: StyleProp<ViewStyle>
  children: ReactNode
}

/** A form that moves out of the on-screen keyboard's way. */
export function KeyboardForm({ scroll, style, children }: KeyboardFormProps) {
  const isFloatingKeyboard = useIsFloatingKeyboard()
  return (
    <KeyboardAvoidingView
      behavior={device.platform === 'ios' ? 'padding' : 'height'}
      enabled={!isFloatingKeyboard}
      style={Styles.container}
    >
      <ScrollView ref={scroll} keyboardShouldPersistTaps="handled" contentContainerStyle={style}>
        {children}
      </ScrollView>
    </KeyboardAvoidingView>
  )
}

const keyboardIsUp = 150

/** `showForm`, called when a field gets the focus, keeps the first field and so many units below it in sight. */
export function useFormScroll(unitsBelow: number) {
  const scroll = useRef<ScrollView>(null)
  const firstField = useRef<TextInput>(null)
  const showForm = () => {
    setTimeout(() => {
      if (!firstField.current) return
      scroll.current?.scrollResponderScrollNativeHandleToKeyboard(firstField.current, Math.round(v(unitsBelow)), true)
    }, keyboardIsUp)
  }
  return { scroll, firstField, showForm }
}
