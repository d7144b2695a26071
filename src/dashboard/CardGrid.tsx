import { memo, useEffectEvent, useLayoutEffect, useRef, useState, type ReactNode } from 'react'
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native'
import { isTablet, u } from '../common/theme'
import { bringPartIntoSight } from '../platform/bringIntoSight'

interface CardGridProps<Item> {
  label: string
  items: readonly Item[]
  columns: number
  cardHeight: number
  keyOf(item: Item): string
  /** The same function from one drawing to the next, so that a card whose item and place are the same is left alone. */
  drawCard(item: Item): ReactNode
  footer?: ReactNode
  /** After each change of it the card that `isSought` names is in sight. */
  search: string
  isSought(item: Item): boolean
}

export const listMargin = u(isTablet ? 16 : 12)
export const cardGap = u(isTablet ? 12 : 8)
/** Rows that are drawn beyond either edge, for a finger that flicks. */
const reserve = 3

/**
 * Cards of one height, of which only those near the window exist. Each lies at its place by itself, so one that comes
 * in moves the others without making them anew, and a press that has begun stays with its card.
 */
export function CardGrid<Item>(props: CardGridProps<Item>) {
  const { label, items, columns, cardHeight, keyOf, drawCard, footer, search, isSought } = props
  const list = useRef<ScrollView>(null)
  const [topRow, setTopRow] = useState(0)
  const pitch = cardHeight + cardGap
  const rows = Math.ceil(items.length / columns)
  const rowsInSight = Math.ceil(useWindowDimensions().height / pitch)
  const top = Math.min(topRow, Math.max(0, rows - rowsInSight))
  const first = Math.max(0, top - reserve) * columns
  const drawn = items.slice(first, (top + rowsInSight + reserve) * columns)

  const showSought = useEffectEvent(() => {
    const index = items.findIndex(isSought)
    if (index >= 0) bringPartIntoSight(list.current, Math.floor(index / columns) * pitch, pitch)
  })
  useLayoutEffect(() => showSought(), [search])

  return (
    <ScrollView
      ref={list}
      bounces={false}
      showsVerticalScrollIndicator={false}
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) => setTopRow(Math.max(0, Math.floor(nativeEvent.contentOffset.y / pitch)))}
      style={styles.list}
    >
      <View role="list" aria-label={label} style={[styles.cards, { height: rows * pitch }]}>
        {drawn.map((item, offset) => (
          <Place
            key={keyOf(item)}
            item={item}
            index={first + offset}
            columns={columns}
            pitch={pitch}
            drawCard={drawCard as (item: unknown) => ReactNode}
          />
        ))}
      </View>
      {footer}
    </ScrollView>
  )
}

type PlaceProps = Pick<CardGridProps<unknown>, 'columns' | 'drawCard'> & { item: unknown; index: number; pitch: number }

const Place = memo(function Place({ item, index, columns, pitch, drawCard }: PlaceProps) {
  // Moved by a transform, a card is neither laid out nor painted again.
  const transform = `translate(${(index % columns) * 100}%, ${Math.floor(index / columns) * pitch}px)`
  return (
    <View role="listitem" style={[styles.place, { transform, width: `${100 / columns}%`, height: pitch }]}>
      {drawCard(item)}
    </View>
  )
})

const styles = StyleSheet.create({
  // The browser would follow a card that moves, and a new order at the top would stay out of sight.
  list: { marginTop: cardGap, overflowAnchor: 'none', overscrollBehavior: 'none' } as object,
  cards: { marginHorizontal: listMargin - cardGap / 2 },
  // A layer each: else the browser works out at every change what the ringing bells might overlap.
  place: {
    position: 'absolute',
    paddingHorizontal: cardGap / 2,
    ...({ contain: 'strict', willChange: 'transform' } as object),
  },
})
