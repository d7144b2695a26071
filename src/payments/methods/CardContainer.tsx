/*
 * Draws the tiles from which staff choose how a bill is paid. Configured methods and built-in ways
 * share one tile layout but differ in what a press does: a method goes into the store and opens
 * the card popup, while a way is handed back to the caller. A way that cannot be used offline
 * shows the reason instead of its sign.
 */
import type { ReactNode } from 'react'
import { Image, StyleSheet } from 'react-native'
import { AppConstants } from '../../common/appConstants'
import { Colors, isTablet, Styles, u } from '../../common/theme'
import type { PaymentMethod } from '../../database/schema'
import { getCompleteImageUrl } from '../../platform/images'
import { ActionTypes, useAppDispatch } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { MyAppText, Touchable } from '../../ui'
import { Sign, useOfflineReason } from './PaymentModeRow'
import type { Way } from './way'

/** The tile of a configured method. */
export function CardContainer({ method }: { method: PaymentMethod }) {
  const dispatch = useAppDispatch()
  // The method is stored before the popup becomes visible, so the popup does not open on the one
  // chosen earlier.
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

export function WayTile({ way, onSelect }: { way: Way; onSelect(): void }) {
  // This one value decides both whether the tile can be pressed and what stands in the picture's
  // place, so a disabled way tells why.
  const reason = useOfflineReason(way)
  return (
    <Tile name={way.title()} disabled={reason !== undefined} onPress={onSelect}>
      {reason === undefined ? (
        <Sign icon={way.icon} color={way.color} size={40} />
      ) : (
        <MyAppText center size={11} tone="quiet" style={styles.reason}>
          {reason}
        </MyAppText>
      )}
    </Tile>
  )
}

interface TileProps {
  name: string
  disabled?: boolean
  onPress(): void
  children?: ReactNode
}

/** A name under its picture. */
export function Tile({ name, disabled, onPress, children }: TileProps) {
  // The name may run to three lines before it is cut, and a disabled tile is recognisable by its
  // quieter text.
  return (
    <Touchable disabled={disabled} onPress={onPress} style={[Styles.card, styles.tile]}>
      {children}
      <MyAppText center size={isTablet ? 16 : 14} weight="medium" tone={disabled ? 'quiet' : 'ink'} numberOfLines={3}>
        {name}
      </MyAppText>
    </Touchable>
  )
}

const styles = StyleSheet.create({
  tile: { minHeight: u(100), alignItems: 'center', gap: u(6), padding: u(4), paddingTop: u(14) },
  // In the place of the picture, so that no tile moves when the network goes.
  reason: { minHeight: u(40) },
  logo: { width: u(40), height: u(40), borderRadius: u(8), backgroundColor: Colors.mist },
})
