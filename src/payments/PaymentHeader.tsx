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
  return (
    <TitleBar title={titleOf(settlement)} leave="close" onLeave={backToHome}>
      <Button
        kind="outline"
        title={string('viewOrderDetails')}
        textStyle={!isTablet && styles.small}
        onPress={() => openPopup(store, 'orderDetailsPopupVisible', { orderId: settlement.orderIds[0] })}
      />
    </TitleBar>
  )
}

const styles = StyleSheet.create({
  small: { marginHorizontal: -u(6), fontSize: u(14) },
})
