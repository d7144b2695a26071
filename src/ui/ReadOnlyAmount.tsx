import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native'
import { strToIdNumber } from '../common/money'
import { Colors, h } from '../common/theme'
import { useAppSelector } from '../store'
import { selectCountry } from '../store/selectors/restaurant'
import { MyAppText } from './MyAppText'

/** What a disabled amount field shows in its place: the amount in the form of the restaurant's country. */
export function ReadOnlyAmount({ value, style }: { value?: string; style?: StyleProp<ViewStyle> }) {
  const country = useAppSelector(selectCountry)
  return (
    <View style={[styles.box, style]}>
      <MyAppText>{value ? strToIdNumber(value, country ?? undefined) : '0.00'}</MyAppText>
    </View>
  )
}

const styles = StyleSheet.create({
  box: {
    maxWidth: '100%',
    justifyContent: 'center',
    paddingHorizontal: h(12),
    borderTopRightRadius: h(4),
    borderBottomRightRadius: h(4),
    backgroundColor: Colors.textInputBorderColor,
  },
})
