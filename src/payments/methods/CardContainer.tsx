import type { ReactNode } from 'react'
import { Image, StyleSheet } from 'react-native'
import { AppConstants } from '../../common/appConstants'
import { Colors, isTablet, Styles, u } from '../../common/theme'
import type { PaymentMethod } from '../../database/schema'
import { getCompleteImageUrl } from '../../platform/images'
import { ActionTypes, useAppDispatch } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { MyAppText, Touchable } from '../../ui'

/** The tile of a configured method. */
export function CardContainer({ method }: { method: PaymentMethod }) {
  const dispatch = useAppDispatch()
  const open = () => {
    dispatch({ type: ActionTypes.SET_PAYMENT_METHOD, payload: method })
    dispatch(setPopupVisible('paymentCardPopupVisible', true))
  }
  const uri = getCompleteImageUrl(AppConstants.kPaymentLogoImage, method.icon)
  return (
    <Tile name={method.name ?? ''} onPress={open}>
      <Image aria-hidden source={{ uri }} resizeMode="contain" style={styles.logo} />
    </Tile>
  )
}

/** A name under its picture. */
export function Tile({ name, onPress, children }: { name: string; onPress(): void; children?: ReactNode }) {
  return (
    <Touchable onPress={onPress} style={[Styles.card, styles.tile]}>
      {children}
      <MyAppText center size={isTablet ? 16 : 14} weight="medium" tone="ink" numberOfLines={3}>
        {name}
      </MyAppText>
    </Touchable>
  )
}

const styles = StyleSheet.create({
  tile: { minHeight: u(100), alignItems: 'center', gap: u(6), padding: u(4), paddingTop: u(14) },
  logo: { width: u(40), height: u(40), borderRadius: u(8), backgroundColor: Colors.mist },
})
