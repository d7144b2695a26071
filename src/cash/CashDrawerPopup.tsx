import { BanknoteArrowDown as CashIn, BanknoteArrowUp as CashOut, Inbox, Store } from 'lucide-react'
import { StyleSheet } from 'react-native'
import type { authActions } from '../access/permissions'
import { isDrawerOpen } from '../common/orderStatus'
import { Colors, u } from '../common/theme'
import type { TextKey } from '../i18n'
import { showToast } from '../platform/toast'
import { openPopup } from '../shared/openPopup'
import { useAppSelector, useAppStore } from '../store'
import type { PopupFlag } from '../store/popup'
import { selectDrawer } from '../store/selectors/cashiers'
import { Disc, Grid, gutter, MyAppText, Popup, Touchable, useString, type IconName } from '../ui'
import { hide } from './till'

interface Tile {
  icon: IconName
  permission: keyof typeof authActions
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

/** The way into everything that opens the drawer without a sale. */
export function CashDrawerPopup() {
  const string = useString()
  const store = useAppStore()
  const isOpen = useAppSelector((state) => isDrawerOpen(selectDrawer(state)))
  const shown = [isOpen ? 'closeCashier' : 'openCashier', 'cashIn', 'cashOut', 'drawerKick'] as const

  const choose = ({ permission, opens, refusal }: Tile) =>
    refusal && !isOpen ? showToast(string(refusal)) : openPopup(store, opens, { permission })

  return (
    <Popup title={string('selectActionOpenDrawer')} width={592} onClose={() => hide(store, 'cashDrawerVisible')}>
      <Grid columns={2} gap={16} style={styles.tiles}>
        {shown.map((title) => (
          <IconTile key={title} icon={tiles[title].icon} title={string(title)} onPress={() => choose(tiles[title])} />
        ))}
      </Grid>
    </Popup>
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
})
