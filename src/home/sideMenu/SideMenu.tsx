/*
 * Draws the side menu and closes it again after a choice, a press beside it, a back press or when
 * the menu gets hidden. The store's collapsed flag decides between the narrow and the wide form,
 * so other parts can open the menu as well. Panel lists the entries allowed by selectListedEntries
 * and passes the chosen one to chooseMenuEntry.
 */
import { ChevronsLeft, ChevronsRight } from 'lucide-react'
import { useEffect } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { shallowEqual } from 'react-redux'
import { Colors, isTablet, Shadows, touch, u } from '../../common/theme'
import { useBackPress } from '../../platform/backPress'
import { chooseMenuEntry, selectActiveIndex, type SideMenuEntry } from '../../shared/sideMenuEntries'
import { useActions, useAppDispatch, useAppSelector } from '../../store'
import { Icon, MyAppText, Touchable, useString } from '../../ui'
import { selectListedEntries } from './listing'
import { RestaurantBanner } from './RestaurantBanner'
import { SideMenuItem } from './SideMenuItem'

/** A column of pictures at the left edge that opens over the content; on a phone there is no column, only the panel. */
export function SideMenu() {
  const { setCollapsed } = useActions()
  const isClose = useAppSelector(({ sideMenu }) => sideMenu.isCollapsed)
  const isHidden = useAppSelector(({ sideMenu }) => sideMenu.isHidden)
  // `void` keeps the effect from returning a value, which React would take for a cleanup function.
  useEffect(() => void (isHidden && setCollapsed(true)), [isHidden, setCollapsed])
  // Back presses are taken only while the menu is open.
  useBackPress(() => Boolean(setCollapsed(true)), !isClose)

  // The panel is positioned absolutely, so on a tablet `place` keeps 80 free for it and opening
  // covers the content without moving it. `beside` and the panel share a zIndex, so the panel has
  // to come later to lie on top.
  return (
    <>
      {isTablet && <View style={styles.place} />}
      {!isClose && (
        <Touchable unseen aria-hidden tabIndex={-1} onPress={() => setCollapsed(true)} style={styles.beside} />
      )}
      {(isTablet || !isClose) && <Panel isClose={isClose} />}
    </>
  )
}

function Panel({ isClose }: { isClose: boolean }) {
  const string = useString()
  const dispatch = useAppDispatch()
  const { setCollapsed, setNextScreen } = useActions()
  // The selector filters into a new array at each call; shallowEqual compares the entries
  // themselves, so the panel isn't redrawn for an unchanged list.
  const entries = useAppSelector(selectListedEntries, shallowEqual)
  const activeIndex = useAppSelector(selectActiveIndex)

  // The entry is chosen last, so that whatever chooseMenuEntry sets isn't undone by the two
  // resets.
  const choose = (entry: SideMenuEntry) => {
    setCollapsed(true)
    setNextScreen(null)
    chooseMenuEntry(dispatch, entry)
  }
  // Compares the entry's own index, not its position here, which shifts when an entry is left out
  // of the list.
  const items = entries.map((entry) => (
    <SideMenuItem
      key={entry.uid}
      entry={entry}
      isActive={entry.index === activeIndex}
      isClose={isClose}
      onPress={() => choose(entry)}
    />
  ))

  // The last entry stays put below the scrolling ones: of 8 entries, 7 scroll. This relies on the
  // way out being last in the list.
  return (
    <View role="navigation" style={[styles.panel, !isClose && styles.open]}>
      <Touchable
        aria-label={string(isClose ? 'openMenu' : 'close')}
        onPress={() => setCollapsed(!isClose)}
        style={styles.toggle}
      >
        {!isClose && (
          <MyAppText size={16} weight="medium" tone="ink">
            {string('close')}
          </MyAppText>
        )}
        <Icon name={isClose ? ChevronsRight : ChevronsLeft} size={u(24)} color={Colors.darkGray} />
      </Touchable>
      <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={!isTablet && styles.withinReach}>
        {items.slice(0, -1)}
      </ScrollView>
      <View style={styles.wayOut}>{items.at(-1)}</View>
      <RestaurantBanner isClose={isClose} />
    </View>
  )
}

/**
 * `open` follows `panel` in the style array, so its width replaces the 80.
 */
const styles = StyleSheet.create({
  place: { width: u(80) },
  beside: {
    ...StyleSheet.absoluteFill,
    zIndex: 1,
    backgroundColor: isTablet ? Colors.transparent : Colors.modalBackground,
  },
  panel: {
    position: 'absolute',
    zIndex: 1,
    width: u(80),
    height: '100%',
    borderRightWidth: 1,
    borderRightColor: Colors.line,
    backgroundColor: Colors.white,
  },
  open: { width: u(isTablet ? 250 : 290), boxShadow: Shadows.over },
  toggle: {
    height: touch(isTablet ? 80 : 56),
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingLeft: u(28),
    paddingRight: u(24),
    borderBottomWidth: 1,
    borderBottomColor: Colors.line,
  },
  // The entries gather at the foot, where the thumb is.
  withinReach: { flexGrow: 1, justifyContent: 'flex-end' },
  wayOut: { borderTopWidth: 1, borderTopColor: Colors.line },
})
