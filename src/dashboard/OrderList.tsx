/*
 * Turns the found entries into a grid of order cards. OrderList hands entries and search text
 * through useAfterPaint to the memoized Cards, which works out from the window how many columns
 * there are and whether a card is narrow. CardGrid then gets one function that draws a card and
 * one that tells its height; both rest on the same isNarrow, so that a card fits the place kept
 * for it. With no entries a message stands there instead.
 */
import { memo, useCallback, useMemo } from 'react'
import { StyleSheet, useWindowDimensions } from 'react-native'
import { shallowEqual } from 'react-redux'
import { AppConstants } from '../common/appConstants'
import { isTablet, m, u } from '../common/theme'
import { languageFor, type Language } from '../i18n'
import { useAfterPaint } from '../platform/useAfterPaint'
import { MinuteClock } from '../shared/MinuteClock'
import { useAppSelector, useAppStore } from '../store'
import { selectGlobalSettings } from '../store/selectors/restaurant'
import { MyAppText, NoItemsFound, useIsUprightTablet, useString } from '../ui'
import { cardGap, CardGrid, listMargin } from './CardGrid'
import type { OrderListEntry, Tab } from './orderLists'
import { OrderRow, rowHeight } from './OrderRow'
import { selectBellRules } from './selectors'

interface OrderListProps {
  tab: Tab
  entries: readonly OrderListEntry[]
  /** What has been searched for to get them. */
  search: string
  onTouch(orderId: string | null): void
  onOpen(orderId: string | null): void
}

/** A window narrower than this has no room for two cards between side menu and selected order. */
const twoColumnsFrom = u(1200)
/**
 * Taken off a tablet's window width before the width of a card is worked out; a phone has nothing
 * beside its list.
 */
const besideList = u(80 + 360)
/** From this width on a card has room for three capsules and the age side by side. */
const wideCard: Record<Language, number> = { en: m(376), id: m(412) }

/** Whatever changes the list, a step, a letter typed or another device, is answered first; the cards follow. */
export function OrderList({ entries, search, ...rest }: OrderListProps) {
  // Entries and search travel as one object, so the cards never get new entries with an old
  // search. The memo keeps that object the same until one of the two changes.
  const found = useMemo(() => ({ entries, search }), [entries, search])
  return <Cards {...rest} {...useAfterPaint(found)} />
}

const Cards = memo(function Cards({ tab, entries, search, onTouch, onOpen }: OrderListProps) {
  const string = useString()
  const { width } = useWindowDimensions()
  const { getState } = useAppStore()
  const isUpright = useIsUprightTablet()
  const columns = isTablet && width >= twoColumnsFrom ? 2 : 1
  const room = width - (isTablet ? besideList : 0) - 2 * listMargin
  const language = useAppSelector(({ user }) => user.language)
  // The gap is added once because a row has one gap fewer than columns. A room of 700 with a gap
  // of 12 gives two cards of 712 / 2 - 12 = 344 each; with one column the result is the room
  // itself.
  const isNarrow = isUpright || (room + cardGap) / columns - cardGap < wideCard[languageFor(language)]
  const isPartner = useAppSelector((state) => selectGlobalSettings(state)?.partnership === AppConstants.kboost)
  // Rules with equal fields keep their old object. A new one would change drawCard, and with it
  // every card in sight would be drawn again.
  const bellRules = useAppSelector(selectBellRules, shallowEqual)
  const past = tab !== AppConstants.RUNNING_TAB && tab !== AppConstants.UNPAID_RUNNING_TAB
  const drawCard = useCallback(
    ({ orderDetailObj: orderDetailInfo, orderBillObj: orderBillingInfo }: OrderListEntry) => (
      <OrderRow {...{ orderDetailInfo, orderBillingInfo, past, isNarrow, bellRules, onTouch, onOpen }} />
    ),
    [past, isNarrow, bellRules, onTouch, onOpen],
  )
  // CardGrid works out all rows again when this function changes, so it is renewed only with
  // isNarrow.
  const heightOf = useCallback(({ orderDetailObj }: OrderListEntry) => rowHeight(orderDetailObj, isNarrow), [isNarrow])
  if (!entries.length) {
    return <NoItemsFound title={string('orderNotFound')} subTitle={string('orderNotFoundSubLabel')} />
  }
  // isSought reads the selected order from the store when it is called, so a new selection alone
  // doesn't draw the list again.
  return (
    <MinuteClock>
      <CardGrid
        label={string(tab)}
        items={entries}
        columns={columns}
        heightOf={heightOf}
        keyOf={keyOf}
        drawCard={drawCard}
        search={search}
        isSought={({ orderDetailObj }) => orderDetailObj.order_id === getState().dashboard.selectedOrderId}
        footer={
          isPartner && (
            <MyAppText center size={24} weight="bold" tone="red" style={styles.partner}>
              boost
            </MyAppText>
          )
        }
      />
    </MinuteClock>
  )
})

/**
 * Stands outside the component because it needs nothing from it; React uses the key to keep a card
 * with its order when the list shifts.
 */
const keyOf = ({ orderDetailObj }: OrderListEntry) => orderDetailObj._id

const styles = StyleSheet.create({
  partner: { paddingTop: u(8), paddingBottom: u(24) },
})
