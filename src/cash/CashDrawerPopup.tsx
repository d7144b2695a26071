/*
 * Offers the actions on a cash drawer as tiles and opens the popup that belongs to the one
 * pressed. The `tiles` table ties each title to its icon, permission and popup flag; `choose`
 * reads it to refuse an action or pass it to `openPopup`, and `isCovered` reads the same flags to
 * hide this popup meanwhile. Abandoned drawers are listed below the tiles, and go through `choose`
 * as well, each with its own drawer.
 */
import { BanknoteArrowDown as CashIn, BanknoteArrowUp as CashOut, Inbox, Store } from 'lucide-react'
import { StyleSheet } from 'react-native'
import { shallowEqual } from 'react-redux'
import type { authActions } from '../access/permissions'
import { isDrawerOpen } from '../common/orderStatus'
import { Colors, Styles, u } from '../common/theme'
import type { CashDrawer } from '../database/schema'
import type { TextKey } from '../i18n'
import { showToast } from '../platform/toast'
import { openPopup } from '../shared/openPopup'
import { useAppSelector, useAppStore, type RootState } from '../store'
import type { PopupFlag } from '../store/popup'
import { selectAbandonedDrawers, selectDrawer, selectLacksCounter } from '../store/selectors/cashiers'
import { Column, Disc, Grid, gutter, MyAppText, Popup, Touchable, useString, type IconName } from '../ui'
import { startCount } from './shift/steps'
import { hide } from './till'

interface Tile {
  icon: IconName
  permission: keyof typeof authActions
  /**
   * `isCovered` watches this flag too, so a new entry in `tiles` hides the menu without further
   * code.
   */
  opens: PopupFlag
  /** The answer while the cashier is closed, where the action needs it open. */
  refusal?: TextKey
}

/** By their titles. */
const tiles = {
  openCashier: { icon: Store, permission: 'OPEN_CASHIER', opens: 'openCashierVisible' },
  closeCashier: { icon: Store, permission: 'CLOSE_CASHIER', opens: 'closeCashierVisible' },
  cashIn: { icon: CashIn, permission: 'CASH_IN', opens: 'cashInVisible', refusal: 'cashInCashierOpenError' },
  cashOut: { icon: CashOut, permission: 'CASH_OUT', opens: 'cashOutVisible', refusal: 'cashOutCashierOpenError' },
  drawerKick: { icon: Inbox, permission: 'DRAWER_KICK', opens: 'drawerKickVisible' },
} satisfies Partial<Record<TextKey, Tile>>

/** It waits out of sight while what it has opened is there. */
const isCovered = ({ popup }: RootState) => Object.values(tiles).some(({ opens }) => popup[opens])

/** The way into everything that opens the drawer without a sale. */
export function CashDrawerPopup() {
  const string = useString()
  const store = useAppStore()
  const own = useAppSelector(selectDrawer)
  const lacksCounter = useAppSelector(selectLacksCounter)
  // `shallowEqual` compares the list drawer by drawer, so a new array with the same drawers in it
  // causes no render.
  const abandoned = useAppSelector(selectAbandonedDrawers, shallowEqual)
  const isOpen = isDrawerOpen(own)
  const hidden = useAppSelector(isCovered)
  // `as const` keeps the titles as literal keys; as plain strings they couldn't index `tiles`.
  const shown = [isOpen ? 'closeCashier' : 'openCashier', 'cashIn', 'cashOut', 'drawerKick'] as const

  // Tiles act on the user's own drawer by default; an abandoned one has to be passed in, or the
  // count would start on the wrong drawer.
  const choose = (title: keyof typeof tiles, drawer = own) => {
    // The `Tile` type is needed here: `satisfies` keeps each entry's exact shape, and those
    // without a `refusal` wouldn't let it be read.
    const { permission, opens, refusal }: Tile = tiles[title]
    // Cash in and cash out end here while the own drawer is closed: a toast explains it and no
    // popup opens.
    if (refusal && !isOpen) return showToast(string(refusal))
    const prepare = () => {
      // Closing starts with a count of the drawer. The `!` relies on the callers: the tile for it
      // is shown only while the own drawer is open, and abandoned entries pass theirs.
      if (title === 'closeCashier') startCount(store, drawer!)
    }
    openPopup(store, opens, { permission, prepare })
  }

  // This has to stay below the hooks, which React needs in the same order on every render.
  if (hidden) return null
  // Without a counter there are no tiles, and the message that none is mapped appears only if no
  // abandoned drawer is left to close. `!abandoned.length` gives a boolean, which renders nothing,
  // where a bare 0 would be rendered.
  return (
    <Popup title={string('selectActionOpenDrawer')} width={592} onClose={() => hide(store, 'cashDrawerVisible')}>
      <Column gap={16} style={styles.tiles}>
        {lacksCounter ? (
          !abandoned.length && <MyAppText size={16}>{string('noCashDrawerAndRecieptPrinterMapped')}</MyAppText>
        ) : (
          <Grid columns={2} gap={16}>
            {shown.map((title) => (
              <IconTile key={title} icon={tiles[title].icon} title={string(title)} onPress={() => choose(title)} />
            ))}
          </Grid>
        )}
        {abandoned.map((drawer) => (
          <AbandonedDrawer key={drawer._id} drawer={drawer} onPress={() => choose('closeCashier', drawer)} />
        ))}
      </Column>
    </Popup>
  )
}

/** Its money still has to be counted, though the restaurant has no such counter any more. */
function AbandonedDrawer({ drawer, onPress }: { drawer: CashDrawer; onPress(): void }) {
  const string = useString()
  // A drawer without a `counter_name` shows the title alone, as `filter(Boolean)` drops the empty
  // part before the colon is added.
  return (
    <Touchable onPress={onPress} style={[styles.tile, styles.abandoned]}>
      <Disc icon={Store} />
      <Column gap={4} style={Styles.grow}>
        <MyAppText size={18} weight="bold" tone="ink">
          {[string('closeCashier'), drawer.counter_name].filter(Boolean).join(': ')}
        </MyAppText>
        <MyAppText size={14}>{string('abandonedCashier')}</MyAppText>
      </Column>
    </Touchable>
  )
}

function IconTile({ icon, title, onPress }: { icon: IconName; title: string; onPress(): void }) {
  return (
    <Touchable onPress={onPress} style={styles.tile}>
      <Disc icon={icon} />
      <MyAppText center size={18} weight="bold" tone="ink">
        {title}
      </MyAppText>
    </Touchable>
  )
}

/**
 * `abandoned` is applied after `tile` and overrides it: `height: 'auto'` lifts the fixed 168, and
 * the row puts the icon beside the text.
 */
const styles = StyleSheet.create({
  tiles: { padding: gutter },
  tile: {
    height: u(168),
    alignItems: 'center',
    justifyContent: 'center',
    gap: u(16),
    borderWidth: 1,
    borderRadius: u(8),
    borderColor: Colors.line,
  },
  abandoned: { flexDirection: 'row', height: 'auto', padding: u(16) },
})
