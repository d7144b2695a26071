/*
 * Draws the payment screen's title bar from the settlement selected in the store, so the title
 * follows that selection as it changes. Closing leads back home, and the one button opens the
 * order details.
 */
import { StyleSheet } from 'react-native'
import { isTablet, u } from '../common/theme'
import { string } from '../i18n'
import { openPopup } from '../shared/openPopup'
import { backToHome, useAppSelector, useAppStore } from '../store'
import { Button } from '../ui'
import { selectSettlement } from './settlement'
import { TitleBar } from './TitleBar'
import { titleOf } from './titles'

export function PaymentHeader() {
  const store = useAppStore()
  const settlement = useAppSelector(selectSettlement)
  // The popup gets the id of the first order in the settlement, also when several are being
  // settled together.
  return (
    <TitleBar title={titleOf(settlement)} leave="close" onLeave={backToHome}>
      <Button
        kind="outline"
        title={string('viewOrderDetails')}
        style={!isTablet && styles.narrow}
        textStyle={!isTablet && styles.small}
        onPress={() => openPopup(store, 'orderDetailsPopupVisible', { orderId: settlement.orderIds[0] })}
      />
    </TitleBar>
  )
}

const styles = StyleSheet.create({
  // On two lines, so that the title has room.
  narrow: { width: u(104), paddingHorizontal: u(6) },
  small: { fontSize: u(14), lineHeight: u(18) },
})
