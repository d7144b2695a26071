import { useContext } from 'react'
import { StyleSheet, type TextProps } from 'react-native'
import { Colors, m } from '../common/theme'
import { useFont } from './font'
import { MyAppText } from './MyAppText'
import { PopupTitleId } from './PopupContainer'

/** The title of a popup that has no `PopupHeader`. */
export function PopupHeading({ style, ...text }: TextProps) {
  const bold = useFont('Bold')
  const id = useContext(PopupTitleId)
  return <MyAppText id={id} {...text} style={[styles.heading, bold, style]} />
}

const styles = StyleSheet.create({
  heading: { fontSize: m(22), textAlign: 'center', color: Colors.black },
})
