import { useEffect, useRef, useState } from 'react'
import {
  ScrollView,
  StyleSheet,
  useWindowDimensions,
  View,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
} from 'react-native'
import { Styles, u } from '../../common/theme'
import type { MenuItem } from '../../database/schema'
import { Grid, NoItemsFound, Pane, useString } from '../../ui'
import { DishTile } from './DishTile'
import { columns, gap, margin, tileHeight } from './metrics'
import type { Listing } from './offer'
import { useDishLabels } from './useDishLabels'

interface DishGridProps {
  listings: readonly Listing[]
  /** What is being listed; another list is shown from its top. */
  heading: string
  /** Each letter brings other dishes: the tiles stay and show them, which is quicker than new ones. */
  isSearch: boolean
  selectedOpenItem?: MenuItem | null
  onPress(dish: MenuItem): void
  swipes: object
}

/** The tiles of a list of dishes. However long it is, only the rows in and around the window are drawn. */
export function DishGrid({ listings, heading, isSearch, selectedOpenItem, onPress, swipes }: DishGridProps) {
  const string = useString()
  const labelOf = useDishLabels()
  const { first, end, scroller } = useDrawnRows(heading)

  const rows = { minHeight: Math.ceil(listings.length / columns) * rowHeight, paddingTop: first * rowHeight }
  return (
    <Pane style={Styles.grow}>
      <ScrollView {...scroller} contentContainerStyle={styles.fill}>
        <View {...swipes} style={[styles.fill, rows]}>
          <Grid columns={columns} gap={gap} style={styles.grid}>
            {listings.slice(first * columns, end * columns).map((listing, place) => (
              <DishTile
                key={isSearch ? first * columns + place : listing.item._id}
                listing={listing}
                labelOf={labelOf}
                isChosen={listing.item.id === selectedOpenItem?.id}
                onPress={onPress}
              />
            ))}
          </Grid>
          {listings.length === 0 && <NoItemsFound title={string('itemNotFound')} />}
        </View>
      </ScrollView>
    </Pane>
  )
}

const rowHeight = tileHeight + u(gap)

/** One window's worth at first, which is all that most lists are ever looked at; once it scrolls, one to each side. */
function useDrawnRows(heading: string) {
  const ref = useRef<ScrollView>(null)
  const inWindow = Math.ceil(useWindowDimensions().height / rowHeight)
  const [rows, setRows] = useState(0)
  const [listed, setListed] = useState(heading)
  if (listed !== heading) {
    setListed(heading)
    setRows(0)
  }
  // Only a list that has been scrolled is sent back: asking costs a layout.
  const isScrolled = rows > 0
  useEffect(() => {
    const list = ref.current
    if (isScrolled) return () => list?.scrollTo({ y: 0, animated: false })
  }, [isScrolled])

  const scroller = {
    ref,
    scrollEventThrottle: 16,
    onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) =>
      setRows(Math.ceil(nativeEvent.contentOffset.y / rowHeight)),
  }
  return { first: Math.max(0, rows - inWindow), end: rows ? rows + 2 * inWindow : inWindow, scroller }
}

const styles = StyleSheet.create({
  fill: { flexGrow: 1 },
  grid: { paddingHorizontal: margin },
})
