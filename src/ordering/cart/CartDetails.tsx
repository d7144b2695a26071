import { ShoppingBasket } from 'lucide-react'
import { useLayoutEffect, useRef } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { Colors, u } from '../../common/theme'
import { bringLastIntoSight } from '../../platform/bringIntoSight'
import { useMoney } from '../../shared/useMoney'
import { useAppSelector } from '../../store'
import { Column, Disc, MyAppText, Row, useString } from '../../ui'
import { useTaking } from '../creation/useOrderTaking'
import { TotalRow } from '../Foot'
import { CartBillTotal } from './CartBillTotal'
import { linesToWeigh, selectCartAmounts, selectCartLines } from './cartContents'
import { CartFooter } from './CartFooter'
import { CartHeader } from './CartHeader'
import { CartItem } from './CartItem'
import { useCartBill } from './useCartBill'

/** The cart: for whom it is, its lines and its bill, and the ways to an order. */
export function CartDetails() {
  return (
    <Column grow>
      <CartHeader />
      <CartBody />
      <CartFooter />
    </Column>
  )
}

function CartBody() {
  const string = useString()
  const isEmpty = useAppSelector((state) => selectCartLines(state).length === 0)
  if (isEmpty) {
    return (
      <Column grow gap={24} style={styles.empty}>
        <Disc icon={ShoppingBasket} tone="quiet" size={128} />
        <MyAppText size={16} weight="bold" tone="ink">
          {string('noItemsInCart')}
        </MyAppText>
      </Column>
    )
  }
  return (
    <>
      <CartBodyHeader />
      <CartScroller />
      <CartTotal />
    </>
  )
}

function CartBodyHeader() {
  const string = useString()
  return (
    <Row between style={styles.heads}>
      <MyAppText size={12} weight="medium" tone="quiet">
        {string('item')}
      </MyAppText>
      <MyAppText size={12} weight="medium" tone="quiet">
        {string('price')}
      </MyAppText>
    </Row>
  )
}

/** A new line is brought into sight, for staff to read back to the guest. */
function CartScroller() {
  const count = useAppSelector((state) => selectCartLines(state).length)
  const before = useRef(count)
  const list = useRef<View>(null)
  // Before it is painted: a frame later the list would move under the next tap.
  useLayoutEffect(() => {
    if (count > before.current) bringLastIntoSight(list.current)
    before.current = count
  }, [count])
  return (
    <ScrollView showsVerticalScrollIndicator={false}>
      <View ref={list} role="list">
        <CartItemsBody />
      </View>
      <CartBillTotal />
    </ScrollView>
  )
}

function CartItemsBody() {
  const lines = useAppSelector(selectCartLines)
  const amounts = useAppSelector(selectCartAmounts)
  const weighed = useTaking((state) => state.weighed)
  // On a phone several may have been tapped before the cart was opened.
  const [next] = linesToWeigh(lines, weighed)
  return lines.map((line, place) => (
    <CartItem key={line.cart_item_id} line={line} amount={amounts[place]} isWeighedNext={line === next} />
  ))
}

function CartTotal() {
  const string = useString()
  const money = useMoney()
  return <TotalRow title={string('totalAmount')} amount={money(useCartBill((bill) => bill?.bill_total))} />
}

const styles = StyleSheet.create({
  empty: { alignItems: 'center', justifyContent: 'center' },
  heads: { paddingHorizontal: u(16), paddingVertical: u(4), borderBottomWidth: 1, borderBottomColor: Colors.line },
})
