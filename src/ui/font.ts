import { StyleSheet, type TextStyle } from 'react-native'
import { useAppSelector } from '../store'

type Cut = 'Light' | 'Regular' | 'Medium' | 'Bold'

const styles = new Map<string, TextStyle>()

/** The style of one cut of the app's font: ready-made, so that a text makes nothing new when it is drawn. */
export function useFont(cut: Cut): TextStyle {
  const fontFamily = useAppSelector(({ user }) => user[`fontFamily${cut}`])
  let style = styles.get(fontFamily)
  if (!style) styles.set(fontFamily, (style = StyleSheet.create({ font: { fontFamily } }).font))
  return style
}
