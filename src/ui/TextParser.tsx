import { StyleSheet, Text, View, type StyleProp, type TextStyle, type ViewStyle } from 'react-native'
import { Colors, font, m } from '../common/theme'
import { MyAppText } from './MyAppText'
import { textPieces } from './textPieces'

interface TextParserProps {
  text?: string
  textStyles?: StyleProp<TextStyle>
  containerStyles?: StyleProp<ViewStyle>
}

/** Shows a text in which the parts between "$" signs are bold, such as the name of a billing counter. */
export function TextParser({ text, textStyles, containerStyles }: TextParserProps) {
  return (
    <View style={[styles.row, containerStyles]}>
      <MyAppText style={[styles.text, textStyles]}>
        {textPieces(text).map((piece, position) => (
          <Text key={position} style={piece.isBold && [font.bold, textStyles]}>
            {`${piece.text} `}
          </Text>
        ))}
      </MyAppText>
    </View>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  text: { flexShrink: 1, fontSize: m(24), color: Colors.black },
})
