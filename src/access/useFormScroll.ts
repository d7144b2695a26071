import { useRef } from 'react'
import type { ScrollView, TextInput } from 'react-native'
import { v } from '../common/theme'

const keyboardIsUp = 150

/** Keeps a form's first field, and so many units below it, above the on-screen keyboard. */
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
