import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { itemsWord } from '../../common/orderTexts'
import { Colors, Shadows, touch, u } from '../../common/theme'
import { NoDraft } from '../../platform/Draft'
import { useMoney } from '../../shared/useMoney'
import { useAppSelector, useAppStore } from '../../store'
import { Figure, Icon, MyAppText, PopupBoundary, PopupContainer, ToolButton, Touchable, useString } from '../../ui'
import { useOrderTaking } from '../creation/useOrderTaking'
import { holdsPortions, linesToWeigh, selectCartCount, selectCartLines } from './cartContents'
import { CartDetails } from './CartDetails'
import { useCartBill } from './useCartBill'

/** The cart in a narrow window: its count and total under the thumb, the rest in a sheet over the dishes. */
export function CartBar() {
  const string = useString()
  const money = useMoney()
  const count = useAppSelector(selectCartCount)
  const total = useCartBill((bill) => bill?.bill_total)
  const store = useAppStore()
  const taking = useOrderTaking()
  const [isOpen, setOpen] = useState(false)
  const open = () => {
    taking.endWeighing(linesToWeigh(selectCartLines(store.getState()), taking.state.weighed).filter(holdsPortions))
    setOpen(true)
  }
  const close = () => setOpen(false)
  return (
    <>
      <Touchable aria-haspopup="dialog" onPress={open} style={styles.bar}>
        <View style={styles.count}>
          <MyAppText money size={20} weight="bold" tone="white">
            {count}
          </MyAppText>
        </View>
        <MyAppText size={18} weight="bold" tone="white">
          {itemsWord(count)}
        </MyAppText>
        <Figure size={24} tone="white">
          {money(count && total)}
        </Figure>
        <Icon name="up" size={u(24)} color={Colors.white} />
      </Touchable>
      <PopupBoundary isOpen={isOpen} close={close}>
        <PopupContainer isOpen={isOpen} onRequestClose={close}>
          <View style={styles.sheet}>
            <ToolButton
              icon="down"
              label={string('close')}
              color={Colors.darkGray}
              onPress={close}
              style={styles.shut}
            />
            <NoDraft>
              <CartDetails />
            </NoDraft>
          </View>
        </PopupContainer>
      </PopupBoundary>
    </>
  )
}

const styles = StyleSheet.create({
  bar: {
    height: touch(64),
    flexDirection: 'row',
    alignItems: 'center',
    gap: u(12),
    margin: u(12),
    paddingHorizontal: u(12),
    borderRadius: u(8),
    backgroundColor: Colors.btnBgColor,
    boxShadow: `0 8px 24px ${Colors.primaryBlue}59`,
  },
  count: {
    minWidth: u(40),
    height: u(40),
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: u(6),
    borderRadius: 999,
    backgroundColor: `${Colors.black}3d`,
  },
  sheet: {
    width: '100%',
    height: '95%',
    marginTop: 'auto',
    overflow: 'hidden',
    borderTopLeftRadius: u(12),
    borderTopRightRadius: u(12),
    backgroundColor: Colors.white,
    boxShadow: Shadows.over,
  },
  shut: { width: '100%', height: touch(44), marginBottom: -u(12), zIndex: 1 },
})
