import { useEffect, useRef, useState } from 'react'
import {
  ScrollView,
  StyleSheet,
  useWindowDimensions,
  View,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
} from 'react-native'
import { menuPrice } from '../../billing/dishes'
import { u } from '../../common/theme'
import type { MenuItem } from '../../database/schema'
import { useMoney } from '../../shared/useMoney'
import { useAppSelector } from '../../store'
import { selectOrderType, selectPlatform } from '../../store/selectors/prices'
import { Grid, NoItemsFound, useString } from '../../ui'
import { perMeasure, selectCountry } from '../priceTexts'
import { DishTile } from './DishTile'
import { columns, gap, margin, tileHeight } from './metrics'
import type { Listing } from './offer'
import { selectPhotos } from './photos'

interface DishGridProps {
  listings: readonly Listing[]
  /** What is being listed; another list is shown from its top. */
  heading: string
  selectedOpenItem?: MenuItem | null
  onPress(dish: MenuItem): void
  swipes: object
}

/** The tiles of a list of dishes. However long it is, only the rows in and around the window are drawn. */
export function DishGrid({ listings, heading, selectedOpenItem, onPress, swipes }: DishGridProps) {
  const string = useString()
  const money = useMoney()
  const country = useAppSelector(selectCountry)
  const photoOf = useAppSelector(selectPhotos)
  const channel = { platform: useAppSelector(selectPlatform), order_type: useAppSelector(selectOrderType) }
  const { first, end, scroller } = useDrawnRows(heading)

  const rows = { minHeight: Math.ceil(listings.length / columns) * rowHeight, paddingTop: first * rowHeight }
  return (
    <ScrollView {...scroller} contentContainerStyle={styles.fill}>
      <View {...swipes} style={[styles.fill, rows]}>
        <Grid columns={columns} gap={gap} style={styles.grid}>
          {listings.slice(first * columns, end * columns).map(({ item, name }) => (
            <DishTile
              key={item._id}
              item={item}
              name={name}
              price={item.open_price ? string('openPrice') : money(menuPrice(item, channel))}
              per={item.open_price ? '' : perMeasure(item, country)}
              photo={photoOf(item)}
              isChosen={item.id === selectedOpenItem?.id}
              onPress={onPress}
            />
          ))}
        </Grid>
        {listings.length === 0 && <NoItemsFound title={string('itemNotFound')} />}
      </View>
    </ScrollView>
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
  useEffect(() => {
    if (rows === 0) ref.current?.scrollTo({ y: 0, animated: false })
  }, [rows])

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
