/*
 * Connects the discount and top-up popups to the cart: each takes its terms from the store and
 * sends the answer back as a command.
 */
import { useAppDispatch, useAppSelector } from '../../store'
import { setCartDiscount, setCartTopup, setLineDiscount } from '../../store/commands'
import { DiscountOnBill } from './DiscountOnBill'
import { DiscountOnItem } from './DiscountOnItem'
import { TopupOnBill } from './TopupOnBill'

export function CartDiscount() {
  const dispatch = useAppDispatch()
  return (
    <DiscountOnBill
      isFromCartScreen
      terms={useCart()}
      applyDiscountOnSubmit={(discount) => setCartDiscount(dispatch, { discount })}
    />
  )
}

export function CartTopup() {
  const dispatch = useAppDispatch()
  return <TopupOnBill terms={useCart()} applyTopupOnSubmit={(topup) => setCartTopup(dispatch, { topup })} />
}

export function CartLineDiscount() {
  const dispatch = useAppDispatch()
  const line = useAppSelector(({ dashboard }) => dashboard.discountOnItemDetail)
  // Closing the popup clears this detail, which ends the drawing here. A dish with an
  // order_item_id is passed over too, and the check narrows the type to a cart line for
  // setLineDiscount.
  if (!line || 'order_item_id' in line) return null
  return (
    <DiscountOnItem
      dish={line}
      quantity={line.quantity ?? 0}
      onSubmit={(discount) => setLineDiscount(dispatch, { line, discount })}
    />
  )
}

const useCart = () => useAppSelector(({ cartReducer }) => cartReducer.currentCart)
