/*
 * Shows a counted total with its title and the restaurant's currency, as a large figure in a block
 * on a tablet and as a compact line elsewhere. The caller supplies the sum; nothing is added up
 * here.
 */
import { StyleSheet, View } from 'react-native'
import { strToIdNumber } from '../../common/money'
import { Colors, isTablet, u } from '../../common/theme'
import type { TextKey } from '../../i18n'
import { useAppSelector } from '../../store'
import { selectCountry, selectCurrency } from '../../store/selectors/restaurant'
import { Figure, gutter, MyAppText, Row, useString } from '../../ui'

/** Stands in place of the amount field while cash is counted, and never scrolls away. */
export function CountedSum({ title, sum }: { title: TextKey; sum: number | null }) {
  const string = useString()
  const country = useAppSelector(selectCountry)
  const currency = useAppSelector(selectCurrency)
  // Serves as the visible title and as the figure's accessible name. A sum of null shows a plain
  // 0.00, while 12.5 becomes 12.50 before it is put in the country's format.
  const label = string(title, { currency })
  return (
    <View style={[styles.whole, !isTablet && styles.inLine]}>
      <MyAppText size={isTablet ? 14 : 12} weight="medium" style={styles.label}>
        {label}
      </MyAppText>
      <Row gap={8} style={styles.box}>
        <MyAppText size={20} weight="bold" tone="ink">
          {currency}
        </MyAppText>
        <Figure role="status" aria-label={label} size={isTablet ? 48 : 32}>
          {sum === null ? '0.00' : strToIdNumber(sum.toFixed(2), country)}
        </Figure>
      </Row>
    </View>
  )
}

/**
 * inLine comes after whole in the style list, so its smaller vertical padding wins.
 */
const styles = StyleSheet.create({
  whole: { gap: u(8), paddingHorizontal: gutter, paddingVertical: u(16), borderTopWidth: 1, borderColor: Colors.line },
  inLine: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', paddingVertical: u(6) },
  label: { flexShrink: 1 },
  box: {
    minWidth: u(224),
    paddingHorizontal: u(isTablet ? 20 : 12),
    paddingVertical: u(isTablet ? 12 : 6),
    borderRadius: u(4),
    backgroundColor: Colors.textInputBorderColor,
  },
})
