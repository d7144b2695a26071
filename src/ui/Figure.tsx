import { StyleSheet, View } from 'react-native'
import { Styles, u } from '../common/theme'
import { MyAppText, type MyAppTextProps } from './MyAppText'

interface FigureProps extends Pick<MyAppTextProps, 'tone' | 'role' | 'aria-label' | 'style'> {
  size: 24 | 28 | 32 | 48 | 64
  /** At the right it ends a row and takes the room that is left; otherwise it has a line of its own. */
  align?: 'left' | 'center' | 'right'
  children: string
}

/** Of the font's size, over digits and separators. */
const widthOfSign = 0.59

/** An amount that is read at arm's length. One in millions of rupiah shrinks until it fits its room. */
export function Figure({ size, align = 'right', tone = 'ink', style, children, ...text }: FigureProps) {
  const fitting: object = {
    fontSize: `min(${u(size)}px, ${100 / (Math.max(1, children.length) * widthOfSign)}cqw)`,
    textAlign: align,
  }
  return (
    <View style={[styles.room, align === 'right' ? Styles.grow : styles.line]}>
      <MyAppText {...text} money size={size} weight="bold" tone={tone} style={[styles.tight, fitting, style]}>
        {children}
      </MyAppText>
    </View>
  )
}

const styles = StyleSheet.create({
  room: { containerType: 'inline-size' } as object,
  line: { alignSelf: 'stretch' },
  tight: { letterSpacing: '-0.02em' } as object,
})
