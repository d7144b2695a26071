/*
 * Joins the parts of the order desk. The store gives the tab, its list and the filter, a hook
 * gives the typed text, and searchOrders turns them into the entries that OrderList shows. A tap
 * on a card goes through onClickHandler, which selects the order in the store and remembers it
 * here as tapped. A tablet shows the order beside the list; a phone lays it over the list, which
 * stays mounted underneath.
 */
import { memo, useCallback, useEffect, useLayoutEffect, useMemo, useState, type ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { AppConstants } from '../common/appConstants'
import { Colors, isTablet, Styles } from '../common/theme'
import { useAppSelector, useAppStore } from '../store'
import { setPopupVisible } from '../store/popup'
import { selectHomeContent } from '../store/selectors/home'
import { DashboardHeader } from './DashboardHeader'
import { DeskTools } from './DeskTools'
import { FilterSearchBar } from './FilterSearchBar'
import { followLists } from './followLists'
import { followPermissions } from './followPermissions'
import { Greetings } from './greetings/Greetings'
import { OrderList } from './OrderList'
import { searchOrders } from './search'
import { OrderBeside, OrderOutOfSight, OrderOver } from './SelectedOrder'
import { selectOrderLists, selectTab } from './selectors'
import { useSearchText } from './useSearchText'
import { selectOrder, useSelection } from './useSelection'

interface DashboardScreenProps {
  /** Stands under the header. */
  banner?: ReactNode
}

/** The order desk: the orders by tab, and the selected one. Out of sight it draws nothing, yet keeps up with them. */
export const DashboardScreen = memo(function DashboardScreen({ banner }: DashboardScreenProps) {
  const store = useAppStore()
  const isInSight = useAppSelector((state) => selectHomeContent(state) === 'desk')
  const tab = useAppSelector(selectTab)
  const list = useAppSelector((state) => selectOrderLists(state)[selectTab(state)])
  const filter = useAppSelector(({ dashboard }) => dashboard.filter)
  const [text, setText] = useSearchText(tab)
  const found = useMemo(() => searchOrders(list, filter, text), [list, filter, text])

  // A tap holds until the selection leaves its order; on a phone that lies over the list so long, or until Back.
  const [tappedId, setTappedId] = useState<string | null>(null)
  const isTapped = useAppSelector(({ dashboard }) => tappedId !== null && tappedId === dashboard.selectedOrderId)
  // Setting state while rendering makes React render again at once, before any child is drawn with
  // the outdated id. The test for null ends this after one round.
  if (tappedId !== null && !isTapped) setTappedId(null)
  const isOpenOverList = isTapped && !isTablet
  // Only carried across: OrderList reports the touched order, and OrderBeside receives it.
  const [touchedId, setTouchedId] = useState<string | null>(null)

  const isEmptyView = useSelection({ tab, found, isOpenOverList })
  useLayoutEffect(() => followLists(store), [store])
  useEffect(() => followPermissions(store), [store])

  const onClickHandler = useCallback(
    (orderId: string | null) => {
      // The store's selection goes first, because a tapped id that differs from selectedOrderId is
      // dropped at the next render.
      selectOrder(store, orderId)
      for (const flag of ['declineVisible', 'filterOptionsVisible'] as const) {
        // Read from the store at the moment of the tap, so the handler needs no subscription and
        // stays the same function for the memoized cards. A flag that is already down costs no
        // dispatch.
        if (store.getState().popup[flag]) store.dispatch(setPopupVisible(flag, false))
      }
      setTappedId(orderId)
    },
    [store],
  )
  const close = useCallback(() => setTappedId(null), [])

  // This has to come after all the hooks: React needs the same ones at each render, and the
  // effects above must go on while the desk is out of sight.
  if (!isInSight) return null
  // Asks for the whole list, not for what was found; otherwise a search without results would take
  // away the field needed to change it.
  const isSearchable = tab !== AppConstants.SCHEDULED_TAB && list.length > 0
  const isCovered = isOpenOverList && !isEmptyView
  // OrderList is keyed by the tab, so another tab starts with a new list and its own scroll
  // position.
  return (
    <View style={styles.desk}>
      <View style={[Styles.grow, isCovered && styles.covered]}>
        <DashboardHeader />
        {banner}
        {isEmptyView ? (
          <Greetings />
        ) : (
          <View style={styles.main}>
            <View style={Styles.grow}>
              {isSearchable && <FilterSearchBar text={text} setText={setText} />}
              <OrderList
                key={tab}
                tab={tab}
                entries={found}
                search={`${filter} ${text}`}
                onTouch={setTouchedId}
                onOpen={onClickHandler}
              />
            </View>
            {isTablet && <OrderBeside isTapped={isTapped} touchedId={touchedId} />}
          </View>
        )}
        {!isTablet && <DeskTools />}
      </View>
      {isCovered ? <OrderOver onBack={close} /> : !isTablet && <OrderOutOfSight />}
    </View>
  )
})

const styles = StyleSheet.create({
  desk: { flex: 1, minWidth: 0, backgroundColor: Colors.mist },
  main: { flex: 1, minHeight: 0, flexDirection: 'row' },
  // Out of reach of keyboard and screen reader, but scrolled as it was.
  covered: { visibility: 'hidden' } as object,
})
