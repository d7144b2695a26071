import type { StyleProp, TextStyle } from 'react-native'
import { TextParser } from './TextParser'

interface BillCounterSubHeadingProps {
  subHeading?: string
  textStyles?: StyleProp<TextStyle>
}

/** The line under a popup's title that says which billing counter the popup works on. */
export function BillCounterSubHeading({ subHeading, textStyles }: BillCounterSubHeadingProps) {
  return <TextParser text={subHeading} textStyles={textStyles} />
}
