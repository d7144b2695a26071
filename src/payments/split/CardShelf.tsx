import { Children, useEffect, useRef, type ReactNode } from 'react'
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native'
import { Colors, isTablet, u } from '../../common/theme'

const gap = u(isTablet ? 12 : 8)
const margin = u(isTablet ? 16 : 24)

/**
 * Guests stand side by side however many they are, since dishes move left and right between them: three to a tablet,
 * one to a phone. The edge of the next shows that there are more, and a new one comes into sight.
 */
export function CardShelf({ children }: { children: ReactNode }) {
  const shelf = useRef<ScrollView>(null)
  const count = Children.count(children)
  const before = useRef(count)
  useEffect(() => {
    if (count > before.current) shelf.current?.scrollToEnd()
    before.current = count
  }, [count])

  const inSight = !isTablet ? 1 : count > 3 ? 3.15 : 3
  const width = (useWindowDimensions().width - 2 * margin + gap) / inSight - gap
  return (
    <ScrollView ref={shelf} horizontal style={styles.shelf} contentContainerStyle={styles.cards}>
      {Children.map(children, (card) => <View style={{ width }}>{card}</View>)}
    </ScrollView>
  )
}

const styles = StyleSheet.create({
  shelf: { flex: 1, backgroundColor: Colors.mist },
  cards: { gap, paddingHorizontal: margin, paddingVertical: u(isTablet ? 16 : 12) },
})
