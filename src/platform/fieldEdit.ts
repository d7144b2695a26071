import type { TextInputChangeEvent } from 'react-native'

/**
 * For the `onChange` of a field that answers with a text of its own. A browser would put the caret behind that text;
 * here it stays behind the digit that was typed or deleted. Tells what was typed or pasted in front of the caret.
 */
export function followEdit({ nativeEvent, target }: TextInputChangeEvent): { inserted: string; caret: number } {
  const field = target as unknown as HTMLInputElement
  const { inputType = '', data } = nativeEvent as unknown as InputEvent
  const typed = field.value
  const caret = field.selectionStart ?? typed.length
  queueMicrotask(() => {
    if (field.value === typed) return
    const place = caret === typed.length ? field.value.length : placeAfter(typed.slice(0, caret), field.value)
    field.setSelectionRange(place, place)
  })
  return { caret, inserted: inputType.startsWith('delete') ? '' : (data ?? typed.slice(0, caret)) }
}

/** Behind as many digits as the text has, and behind the sign that it ends with. */
function placeAfter(text: string, shown: string): number {
  const digits = text.replace(/\D/g, '').length
  const [start] = new RegExp(`^(\\D*\\d){0,${digits}}`).exec(shown)!
  return start.length + (/\D$/.test(text) && text.at(-1) === shown.charAt(start.length) ? 1 : 0)
}

/** For the `onClick` of a field whose text is typed anew rather than mended. */
export const selectText = ({ currentTarget }: { currentTarget: unknown }): void =>
  (currentTarget as HTMLInputElement).select()
