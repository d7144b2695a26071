/*
 * Draws the payment panel in one of two states: a scrolling list of rows and tiles, or the view of
 * one chosen way, which replaces the list until it is closed. The configured methods and the
 * choice between grid and rows come from one snapshot taken when the panel mounts, while the
 * places of the fixed ways and the cash box follow the store. In row mode a press on a category
 * shows its methods as tiles, and in grid mode the offered methods are tiles from the start.
 */
import { Calculator, CreditCard, Ellipsis, WalletCards } from 'lucide-react'
import { useState } from 'react'
import { ScrollView, StyleSheet } from 'react-native'
import { shallowEqual } from 'react-redux'
import { Colors, isTablet, u } from '../../common/theme'
import { string } from '../../i18n'
import { useAppSelector, useAppStore, type RootState } from '../../store'
import { Column, Grid } from '../../ui'
import { CashBox } from '../counter/CashBox'
import { CardContainer, WayTile } from './CardContainer'
import { categoryOf, filterForPOS, type Category } from './offeredMethods'
import { PaymentModeRow, WayRow } from './PaymentModeRow'
import type { Place, Way } from './way'
import { isNewPaymentDesign, ways } from './ways'

const categories = [
  ['card', CreditCard],
  ['wallets', WalletCards],
  ['edc', Calculator],
  ['others', Ellipsis],
] as const

/** Every way to pay: cash stays in sight, the others scroll beneath it. */
export function PaymentMode() {
  const store = useAppStore()
  // Fixed at the opening: a change in the back office moves no tile under a finger.
  const [{ methods, isGrid }] = useState(() => offerOf(store.getState()))
  // The selector builds a new array on every run, so shallowEqual compares it item by item; by
  // reference alone, every store change would draw the panel again. A place has the same index as
  // its way in ways, and waysAt relies on that.
  const places = useAppSelector((state) => ways.map((way) => way.place(state)), shallowEqual)
  const takesCash = useAppSelector(
    ({ user }) => Number(user.loggedInUser_Details?.restaurant_settings?.global?.cash_registry) === 1,
  )
  const [category, setCategory] = useState<Category | null>(null)
  const [openWay, setOpenWay] = useState<Way | null>(null)

  // All hooks stand above this early return, because React needs the same hooks in the same order
  // on every render.
  if (openWay?.View) {
    const close = () => setOpenWay(null)
    return (
      <ScrollView contentContainerStyle={styles.list}>
        <PaymentModeRow isOpen title={openWay.title()} icon={openWay.icon} color={openWay.color} onPress={close} />
        <openWay.View onClose={close} />
      </ScrollView>
    )
  }

  const choose = (way: Way) => (way.View ? setOpenWay(way) : way.select?.(store))
  // A way whose place is null matches none of the three places, so it is left out without a check
  // of its own.
  const waysAt = (place: Place) =>
    ways.filter((way, position) => places[position] === place && (!category || way.isAlwaysInSight))
  const rowsAt = (place: Place) =>
    waysAt(place).map((way) => <WayRow key={way.title()} way={way} onSelect={() => choose(way)} />)
  const methodsOf = (name: Category) => methods.filter((method) => categoryOf(method) === name)
  // With nothing open, a category without methods gets no row. With one open, its row alone stays
  // and serves as the way back.
  const rows = isGrid ? [] : categories.filter(([name]) => (category ? name === category : methodsOf(name).length > 0))
  const tiles = [
    ...waysAt('tile').map((way) => <WayTile key={way.title()} way={way} onSelect={() => choose(way)} />),
    ...(isGrid ? methods : category ? methodsOf(category) : []).map((method) => (
      <CardContainer key={method._id} method={method} />
    )),
  ]

  return (
    <Column grow>
      {takesCash && <CashBox />}
      <ScrollView contentContainerStyle={styles.list}>
        {rowsAt('above')}
        {rows.map(([name, icon]) => (
          <PaymentModeRow
            key={name}
            title={string(name)}
            icon={icon}
            color={Colors.blueInk}
            isOpen={name === category}
            onPress={() => setCategory(category ? null : name)}
          />
        ))}
        {tiles.length > 0 && (
          <Grid columns={isTablet ? 4 : 3} gap={gap}>
            {tiles}
          </Grid>
        )}
        {rowsAt('below')}
      </ScrollView>
    </Column>
  )
}

function offerOf(state: RootState) {
  const { paymentConfigList, restaurantDetail } = state.realmReducer
  return { methods: filterForPOS(paymentConfigList, restaurantDetail), isGrid: isNewPaymentDesign(state) }
}

/**
 * Must stand above the styles, which read it while the module loads.
 */
const gap = isTablet ? 12 : 8

const styles = StyleSheet.create({
  list: { flexGrow: 1, gap: u(gap), paddingHorizontal: u(16), paddingVertical: u(gap) },
})
