import { useState } from 'react'
import { MyAppText, type MyAppTextProps } from './MyAppText'
import { Touchable } from './Touchable'
import { useString } from './useString'

const shortText = 35

interface FoldedTextProps extends Pick<MyAppTextProps, 'size' | 'weight'> {
  text: string
  /** Stands before the text, and doesn't count towards its length. */
  label?: string
}

/** A quiet line, such as a dish's add-ons; a long one is cut until it is pressed. */
export function FoldedText({ text, label, size, weight }: FoldedTextProps) {
  const string = useString()
  const [isWhole, setIsWhole] = useState(false)
  const lead = label ? `${label} : ` : ''
  const line = (
    <MyAppText size={size} weight={weight} tone="quiet" truncate={isWhole ? undefined : lead.length + shortText}>
      {lead + text}
    </MyAppText>
  )
  if (text.length <= shortText) return line
  return (
    <Touchable aria-expanded={isWhole} onPress={() => setIsWhole(!isWhole)}>
      <MyAppText size={size} weight="medium" tone="blue">
        {line}
        {`  ${string(isWhole ? 'less' : 'more')}`}
      </MyAppText>
    </Touchable>
  )
}
