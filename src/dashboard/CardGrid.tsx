import { memo, useEffectEvent, useLayoutEffect, useMemo, useRef, useState, type ReactNode } from 'react'
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native'
import { isTablet, u } from '../common/theme'
import { bringPartIntoSight } from '../platform/bringIntoSight'

interface CardGridProps<Item> {
  label: string
  items: readonly Item[]
  columns: number
  heightOf(item: Item): number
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
/** Pixels that are drawn beyond either edge, for a finger that flicks, and of which the list follows it in steps. */
const reserve = 320
const step = 80

/**
 * Cards of which only those near the window exist. Each lies at its place by itself, so one that comes in moves the
 * others without making them anew, and a press that has begun stays with its card.
 */
export function CardGrid<Item>(props: CardGridProps<Item>) {
  const { label, items, columns, heightOf, keyOf, drawCard, footer, search, isSought } = props
  const list = useRef<ScrollView>(null)
  const [scrolledTo, setScrolledTo] = useState(0)
  const { height } = useWindowDimensions()
  const tops = useMemo(() => topsOfRows(items, columns, heightOf), [items, columns, heightOf])
  const end = tops[tops.length - 1]
  const top = Math.min(scrolledTo, Math.max(0, end - height))

  const showSought = useEffectEvent(() => {
    const index = items.findIndex(isSought)
    if (index < 0) return
    const row = Math.floor(index / columns)
    bringPartIntoSight(list.current, tops[row], tops[row + 1] - tops[row])
  })
  useLayoutEffect(() => showSought(), [search])

  return (
    <ScrollView
      ref={list}
      bounces={false}
      showsVerticalScrollIndicator={false}
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) => setScrolledTo(Math.floor(nativeEvent.contentOffset.y / step) * step)}
      style={styles.list}
    >
      <View role="list" aria-label={label} style={[styles.cards, { height: end }]}>
        {items.map((item, index) => {
          const row = Math.floor(index / columns)
          if (tops[row + 1] < top - reserve || tops[row] > top + height + reserve) return null
          return (
            <Place
              key={keyOf(item)}
              item={item}
              column={index % columns}
              columns={columns}
              top={tops[row]}
              height={tops[row + 1] - tops[row]}
              drawCard={drawCard as (item: unknown) => ReactNode}
            />
          )
        })}
      </View>
      {footer}
    </ScrollView>
  )
}

/** Where each row begins, and where the last one ends. A row is as high as its highest card. */
function topsOfRows<Item>(items: readonly Item[], columns: number, heightOf: (item: Item) => number): number[] {
  const tops = [0]
  for (let first = 0; first < items.length; first += columns) {
    const heights = items.slice(first, first + columns).map(heightOf)
    tops.push(tops[tops.length - 1] + Math.max(...heights) + cardGap)
  }
  return tops
}

interface PlaceProps extends Pick<CardGridProps<unknown>, 'columns' | 'drawCard'> {
  item: unknown
  column: number
  top: number
  height: number
}

const Place = memo(function Place({ item, column, columns, top, height, drawCard }: PlaceProps) {
  // Moved by a transform, a card is neither laid out nor painted again.
  const transform = `translate(${column * 100}%, ${top}px)`
  return (
    <View role="listitem" style={[styles.place, { transform, width: `${100 / columns}%`, height }]}>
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
    paddingBottom: cardGap,
    ...({ contain: 'strict', willChange: 'transform' } as object),
  },
})
