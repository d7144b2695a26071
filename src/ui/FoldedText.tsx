import { useState } from 'react'
import { MyAppText, type MyAppTextProps } from './MyAppText'
import { Touchable } from './Touchable'
import { useString } from './useString'

const shortText = 35

/** A quiet line, such as a dish's add-ons; a long one is cut until it is pressed. */
export function FoldedText({ text, size, weight }: { text: string } & Pick<MyAppTextProps, 'size' | 'weight'>) {
  const string = useString()
  const [isWhole, setIsWhole] = useState(false)
  const truncate = isWhole ? undefined : shortText
  const line = <MyAppText size={size} weight={weight} tone="quiet" truncate={truncate}>{text}</MyAppText>
  if (text.length <= shortText) return line
  return (
    <Touchable aria-expanded={isWhole} onPress={() => setIsWhole(!isWhole)}>
      <MyAppText size={size} weight="medium" tone="blue">{line}{`  ${string(isWhole ? 'less' : 'more')}`}</MyAppText>
    </Touchable>
  )
}
