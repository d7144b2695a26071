import { useEffect, useImperativeHandle, useRef, useState, type Ref } from 'react'
import {
  TextInput,
  type FocusEvent,
  type TextInputChangeEvent,
  type TextInputKeyPressEvent,
  type TextInputProps,
} from 'react-native'
import { useNoteEntry } from './Draft'

export interface TypedInputProps extends Omit<TextInputProps, 'onChange' | 'onChangeText' | 'selectTextOnFocus'> {
  /** A tap marks the text: whatever is typed next takes its place. */
  typedAnew?: boolean
  /** It is typed anew, and letters and blanks change nothing. */
  number?: boolean
  onChangeText?(text: string, edit: Edit): void
  /** The native field, for moving the focus. */
  ref?: Ref<TextInput>
}

/** What has been typed or pasted, and between what. A key that deletes has typed nothing. */
export interface Edit {
  before: string
  typed: string
  after: string
  /** A keyboard that composes words has taken back its last edit, and this one stands in its place. */
  isAnew: boolean
}

/**
 * Holds what staff have typed into it, all of it and nothing else. Only the log-in's own fields name an `autoComplete`,
 * and only those may the browser fill in.
 */
export function TypedInput(props: TypedInputProps) {
  const {
    number = false,
    typedAnew = number,
    autoComplete = 'off',
    secureTextEntry,
    value,
    onChangeText,
    style,
    ref,
    ...rest
  } = props
  const isOfLogIn = autoComplete !== 'off'
  const read = isOfLogIn ? String : withPlainDigits
  const noteEntry = useNoteEntry()
  const input = useRef<TextInput & HTMLInputElement>(null)
  useImperativeHandle(ref, () => input.current!)
  // Another text than its own would cut off the word that a keyboard composes, and leave both behind.
  const [composed, setComposed] = useState<string | null>(null)
  // Browsers take the mark away when a text is set, and an iPad whenever it likes: the next key finds it again.
  const isMarked = useRef(false)
  const mark = ({ currentTarget }: { currentTarget: unknown }) => {
    isMarked.current = typedAnew
    if (typedAnew) (currentTarget as HTMLInputElement).select()
  }

  useEffect(() => {
    const field = input.current!
    const ignore = (event: InputEvent) => {
      if (number && isStray(event.data)) event.preventDefault()
    }
    const endWord = () => setComposed(null)
    field.addEventListener('beforeinput', ignore)
    field.addEventListener('compositionend', endWord)
    return () => {
      field.removeEventListener('beforeinput', ignore)
      field.removeEventListener('compositionend', endWord)
    }
  }, [number])

  const change = ({ nativeEvent }: TextInputChangeEvent) => {
    const { data, inputType = '', isComposing } = nativeEvent as unknown as InputEvent
    const field = input.current!
    const text = field.value
    const caret = field.selectionStart ?? text.length
    const typed = inputType.startsWith('delete') ? '' : (data ?? text.slice(0, caret))
    setComposed(isComposing ? text : null)
    isMarked.current = number && isStray(typed)
    if (isMarked.current) return
    noteEntry(true)
    keepCaret(field, caret)
    onChangeText?.(read(text), {
      before: text.slice(0, caret - typed.length),
      typed: read(typed),
      after: text.slice(caret),
      isAnew: composed !== null,
    })
  }

  return (
    <TextInput
      autoCorrect={false}
      autoCapitalize="none"
      {...rest}
      ref={input}
      value={composed ?? value}
      autoComplete={autoComplete}
      // A browser takes each field of type "password" for the log-in's, whatever else it says.
      secureTextEntry={secureTextEntry && isOfLogIn}
      style={[style, secureTextEntry && !isOfLogIn && hidden]}
      onChange={change}
      onFocus={(event: FocusEvent) => {
        mark(event)
        rest.onFocus?.(event)
      }}
      onKeyPress={(event: TextInputKeyPressEvent) => {
        if (isMarked.current) input.current!.select()
        isMarked.current = false
        rest.onKeyPress?.(event)
      }}
      {...(typedAnew && {
        // Otherwise the browser would put the caret into the text after this.
        onMouseUp: (event: MouseEvent) => {
          event.preventDefault()
          mark(event)
        },
      })}
    />
  )
}

const hidden = { WebkitTextSecurity: 'disc' } as object

/** Keys that lie beside the digits and mean nothing in a number. What else is none, the field's reader refuses. */
const isStray = (typed: string | null) => /^[\p{L}\s+*/-]+$/u.test(typed ?? '')

/** Keyboards for Chinese, Arabic or Thai have digits of their own. */
const withPlainDigits = (text: string) => text.replace(/\p{Nd}/gu, (digit) => String(valueOf(digit)))

/** Each script has its ten digits in a row. */
function valueOf(digit: string): number {
  const code = digit.codePointAt(0)!
  let zero = code
  while (/\p{Nd}/u.test(String.fromCodePoint(zero - 1))) zero--
  return (code - zero) % 10
}

/** A browser puts the caret behind a text that answers what was typed; here it stays behind the digit at which it was. */
function keepCaret(field: HTMLInputElement, caret: number): void {
  const typed = field.value
  queueMicrotask(() => {
    // A field for e-mail addresses tells no caret, and takes none.
    if (field.value === typed || field.selectionStart === null) return
    const place = caret === typed.length ? field.value.length : placeAfter(typed.slice(0, caret), field.value)
    field.setSelectionRange(place, place)
  })
}

/** Behind as many digits as the text has, and behind the sign that it ends with. */
function placeAfter(text: string, shown: string): number {
  const digits = text.replace(/\D/g, '').length
  const [start] = new RegExp(`^(\\D*\\d){0,${digits}}`).exec(shown)!
  return start.length + (/\D$/.test(text) && text.at(-1) === shown.charAt(start.length) ? 1 : 0)
}
