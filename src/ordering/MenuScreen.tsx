import { useLayoutEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors, u } from '../common/theme'
import { Draft } from '../platform/Draft'
import { Modal } from '../platform/Modal'
import { StaffScreen } from '../shared/StaffScreen'
import { closeScreen, useAppStore, type PropsOf } from '../store'
import { Loader, Pane, useIsWide } from '../ui'
import { CartBar } from './cart/CartBar'
import { CartDetails } from './cart/CartDetails'
import { useExitOnceCartIsGone } from './creation/leftCart'
import { isUnderWay, OrderTaking } from './creation/OrderTaking'
import { beginShowing } from './creation/showing'
import { OrderTakingContext, useOrderTaking, useTaking } from './creation/useOrderTaking'
import { OrderMenu } from './menu/OrderMenu'
import { OpenItem } from './openItem/OpenItem'
import type { OpenItemChoice } from './openItem/openItemForm'
import { MenuScreenPopups } from './popups/MenuScreenPopups'

/** Where staff fill a cart and make an order of it, or a further round of a running one. */
export function MenuScreen({ componentId, addItemOrderInfo, left }: PropsOf<'MenuScreen'>) {
  const store = useAppStore()
  const [taking] = useState(() => new OrderTaking(store, () => closeScreen(componentId), addItemOrderInfo))
  useLayoutEffect(() => beginShowing(store, taking, left), [store, taking, left])
  useExitOnceCartIsGone(taking)
  return (
    <OrderTakingContext value={taking}>
      <StaffScreen>
        <MenuAndCart />
        <MenuScreenPopups />
        <CreationLoader />
      </StaffScreen>
    </OrderTakingContext>
  )
}

/** Side by side where there is room; else the cart is a bar under the thumb. An open item takes the cart's place. */
function MenuAndCart() {
  const isWide = useIsWide()
  const [openItem, setOpenItem] = useState<OpenItemChoice | null>(null)
  return (
    <View style={[styles.page, isWide && styles.sideBySide]}>
      <OrderMenu openItem={openItem} setOpenItem={setOpenItem} />
      {openItem || isWide ? (
        <Pane style={isWide ? styles.side : styles.below}>
          {openItem ? (
            <Draft>
              <OpenItem key={openItem.selectedOpenItem?._id} choice={openItem} onChange={setOpenItem} />
            </Draft>
          ) : (
            <CartDetails />
          )}
        </Pane>
      ) : (
        <CartBar />
      )}
    </View>
  )
}

/**
 * A layer of its own, so that it also covers a phone's cart and keeps the keyboard out. Back may shorten the wait after
 * the order has gone out, and never calls it off.
 */
function CreationLoader() {
  const { leave } = useOrderTaking()
  const isPlaced = useTaking(({ step }) => step === 'leaving')
  return (
    <Modal visible={useTaking(isUnderWay)} onRequestClose={isPlaced ? leave : undefined}>
      <Loader showLoader />
    </Modal>
  )
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.mist },
  sideBySide: { flexDirection: 'row' },
  side: { width: u(440), borderLeftWidth: 1, borderLeftColor: Colors.line, backgroundColor: Colors.white },
  below: {
    height: u(460),
    maxHeight: '80%',
    borderTopWidth: 1,
    borderTopColor: Colors.line,
    backgroundColor: Colors.white,
  },
})
