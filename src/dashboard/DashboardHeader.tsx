/*
 * Draws the desk's header in two shapes. An upright tablet gets two rows, the tools above the
 * tabs; otherwise one row holds the tabs, with the menu button before them on a phone or the tools
 * after them on a tablet. The chosen tab, the set of tabs and their counts come from the store,
 * and a press on a tab dispatches the new one there, so nothing is kept here.
 */
import { memo } from 'react'
import { StyleSheet, View } from 'react-native'
import { shallowEqual } from 'react-redux'
import { Colors, isTablet, touch, u } from '../common/theme'
import { ActionTypes, useActions, useAppDispatch, useAppSelector } from '../store'
import { selectGlobalSettings } from '../store/selectors/restaurant'
import { Row, Tabs, ToolButton, useIsUprightTablet, useString } from '../ui'
import { DeskTools } from './DeskTools'
import { selectTab } from './selectors'

/** The tabs; with them the tools on a tablet, and the way to the side menu on a phone. */
export const DashboardHeader = memo(function DashboardHeader() {
  const string = useString()
  const { setCollapsed } = useActions()
  const isUpright = useIsUprightTablet()
  // Beside the tools there would be room for two tabs only.
  if (isUpright) {
    return (
      <View>
        <Row style={[styles.bar, styles.toolsAlone]}>
          <DeskTools />
        </Row>
        <Row style={[styles.bar, styles.tabsAlone]}>
          <DashboardTabs even />
        </Row>
      </View>
    )
  }
  return (
    <Row style={styles.bar}>
      {!isTablet && <ToolButton icon="menu" label={string('openMenu')} onPress={() => setCollapsed(false)} />}
      <DashboardTabs />
      {isTablet && <DeskTools />}
    </Row>
  )
})

/**
 * Each key does three jobs: it is the tab's value in the store, the name of its title among the
 * strings, and the field of its count. A new key therefore needs an entry in the counts below too.
 */
const tabSets = {
  together: ['running', 'scheduled', 'past'],
  apart: ['unpaidRunning', 'paidRunning', 'scheduled', 'past'],
} as const

function DashboardTabs({ even }: { even?: boolean }) {
  const string = useString()
  const dispatch = useAppDispatch()
  const chosen = useAppSelector(selectTab)
  const keys = useAppSelector((state) =>
    selectGlobalSettings(state)?.separate_unpaid_paid_tab === 1 ? tabSets.apart : tabSets.together,
  )
  // The selector builds a new object at each call; without shallowEqual every change in the store
  // would draw the tabs again.
  const counts = useAppSelector(
    ({ realmReducer }) => ({
      running: realmReducer.runningOrdersCount,
      unpaidRunning: realmReducer.unpaidRunningOrdersCount,
      paidRunning: realmReducer.paidRunningOrdersCount,
      scheduled: realmReducer.scheduleOrdersCount,
      past: realmReducer.pastOrdersCount,
    }),
    shallowEqual,
  )
  return (
    <Tabs
      even={even}
      tabs={keys.map((key) => ({ key, title: string(key), count: counts[key] }))}
      chosen={chosen}
      onChoose={(payload) => dispatch({ type: ActionTypes.SET_ORDER_TAB, payload })}
      style={styles.tabs}
      tabStyle={even && styles.byTitle}
    />
  )
}

/**
 * In a list of styles the later one wins, so tabsAlone replaces the height and left padding of
 * bar.
 */
const styles = StyleSheet.create({
  bar: {
    height: touch(isTablet ? 80 : 56),
    paddingLeft: u(isTablet ? 8 : 4),
    borderBottomWidth: 1,
    borderBottomColor: Colors.line,
    backgroundColor: Colors.white,
  },
  toolsAlone: { justifyContent: 'flex-end' },
  tabsAlone: { height: touch(56), paddingLeft: 0 },
  tabs: { flex: 1, minWidth: 0, minHeight: 0, alignSelf: 'stretch', borderBottomWidth: 0 },
  // In equal quarters the long titles of the running tabs would break.
  byTitle: { flexBasis: 'auto', minWidth: 'min-content', paddingHorizontal: u(12) } as object,
})
