import { Children, useEffect, useRef, useState, type ReactNode } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { Colors, isTablet, u } from '../../common/theme'
import { useIsWide } from '../../ui'

const gap = u(isTablet ? 12 : 8)
const margin = u(isTablet ? 16 : 24)

/**
 * Guests stand in rows of three on a tablet (of two when it is upright), and side by side on a phone. The edge of the
 * next card shows that there are more, and a new one comes into sight.
 */
export function CardShelf({ children }: { children: ReactNode }) {
  const shelf = useRef<ScrollView>(null)
  const [room, setRoom] = useState<{ width: number; height: number } | null>(null)
  const count = Children.count(children)
  const before = useRef(count)
  useEffect(() => {
    if (count > before.current) shelf.current?.scrollToEnd()
    before.current = count
  }, [count])

  const inRow = useIsWide() ? 3 : 2
  const size =
    room &&
    (isTablet
      ? {
          width: Math.floor((room.width - 2 * margin + gap) / inRow - gap),
          height: room.height - (count > inRow ? 6 : 2) * margin,
        }
      : { width: room.width - 2 * margin })
  return (
    <ScrollView
      ref={shelf}
      horizontal={!isTablet}
      showsVerticalScrollIndicator={false}
      style={styles.shelf}
      contentContainerStyle={styles.cards}
      onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout)}
    >
      {size && Children.map(children, (card) => <View style={size}>{card}</View>)}
    </ScrollView>
  )
}

const styles = StyleSheet.create({
  shelf: { flex: 1, backgroundColor: Colors.mist },
  cards: {
    flexDirection: 'row',
    flexWrap: isTablet ? 'wrap' : 'nowrap',
    gap,
    paddingHorizontal: margin,
    paddingVertical: isTablet ? margin : u(12),
  },
})
