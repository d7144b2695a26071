import { useState } from 'react'
import { measureOf, unitsOfPiece } from '../../billing/measures'
import type { CartItem, OrderItem } from '../../database/schema'
import { ActionTypes, useAppDispatch } from '../../store'
import type { DishDiscount } from '../../store/commands'
import { setPopupVisible } from '../../store/popup'
import { useString } from '../../ui'
import { CashDiscount } from './CashDiscount'
import { DiscountItemDetail } from './DiscountItemDetail'
import { DiscountPopup, type OfOrder } from './DiscountPopup'
import { DiscountTabs } from './DiscountTabs'
import { asDishDiscount, showRemove, openDishDiscount } from './form'

interface DiscountOnItemProps extends OfOrder {
  dish: CartItem | OrderItem
  /** How many units of it there are. */
  quantity: number
  /** Null takes the discount off. */
  onSubmit(discount: DishDiscount | null): void
}

/** A discount on some units of one dish, in the cart or in an order. It writes nothing itself. */
export function DiscountOnItem({ dish, quantity, onSubmit, ...ofOrder }: DiscountOnItemProps) {
  const string = useString()
  const dispatch = useAppDispatch()
  const given = dish.item_discount
  // Nobody takes five off a gram: a weighed dish gets its discount as a whole.
  const units = unitsOfPiece(dish, quantity)
  const [form, setForm] = useState(() => openDishDiscount(given, units))
  const [wantedQty, setWantedQty] = useState((given?.type && given.qty) || quantity)
  const discountQty = measureOf(dish) ? quantity : Math.min(wantedQty, quantity)
  const close = () => {
    dispatch(setPopupVisible('discountOnItemVisible', false))
    dispatch({ type: ActionTypes.SET_DISCOUNT_ON_ITEM_DETAIL, payload: null })
  }
  return (
    <DiscountPopup
      title={string('applyDiscount')}
      {...ofOrder}
      form={form}
      tabs={<DiscountTabs form={form} setForm={setForm} />}
      onApply={() => onSubmit(asDishDiscount(form, discountQty, units))}
      removeHandler={showRemove(form, given) ? () => onSubmit(null) : undefined}
      onClose={close}
    >
      <DiscountItemDetail
        itemDetail={dish}
        quantity={quantity}
        discountQty={discountQty}
        setDiscountQty={(change) => setWantedQty(change(discountQty))}
      />
      <CashDiscount
        kind="discount"
        heading="selectDiscountAmountPerItem"
        dish={{ original_price: (dish.original_price ?? 0) * units }}
        form={form}
        setForm={setForm}
      />
    </DiscountPopup>
  )
}
