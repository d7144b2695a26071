import { DiscountOnBill } from '../../ordering/discounts/DiscountOnBill'
import { DiscountOnItem } from '../../ordering/discounts/DiscountOnItem'
import { TopupOnBill } from '../../ordering/discounts/TopupOnBill'
import { orderTitle } from '../../orders/orderLabels'
import { usePopupOrder } from '../../shared/usePopupOrder'
import { useAppDispatch, useAppSelector } from '../../store'
import { setDishDiscount, setOrderDiscount, setOrderTopup } from '../../store/commands'

export function OrderDiscount() {
  const dispatch = useAppDispatch()
  const { order } = usePopupOrder('discountOnBillVisible')
  return (
    <DiscountOnBill
      isFromCartScreen={false}
      terms={order}
      subHeading={order && orderTitle(order)}
      applyDiscountOnSubmit={(discount) => order && setOrderDiscount(dispatch, { order, discount })}
    />
  )
}

export function OrderTopup() {
  const dispatch = useAppDispatch()
  const { order } = usePopupOrder('topupOnBillVisible')
  return (
    <TopupOnBill
      terms={order}
      subHeading={order && orderTitle(order)}
      applyTopupOnSubmit={(topup) => order && setOrderTopup(dispatch, { order, topup })}
    />
  )
}

export function OrderDishDiscount() {
  const dispatch = useAppDispatch()
  const { order } = usePopupOrder('discountOnItemVisible')
  const dish = useAppSelector(({ dashboard }) => dashboard.discountOnItemDetail)
  if (!dish || !('order_item_id' in dish)) return null
  return (
    <DiscountOnItem
      dish={dish}
      quantity={dish.item_quantity ?? 0}
      subHeading={order && orderTitle(order)}
      onSubmit={(discount) => order && setDishDiscount(dispatch, { order, dish, discount })}
    />
  )
}
