/*
 * Connects the shared discount and top-up forms to the order whose popup is open on the home
 * screen. Each component gets its order from usePopupOrder by the popup's flag, hands the form a
 * subheading and a refusal, and sends the submitted terms on as a store command. Without an order,
 * submitting does nothing.
 */
import { changeRefusal } from '../../common/orderEnding'
import type { Order } from '../../database/schema'
import { DiscountOnBill } from '../../ordering/discounts/DiscountOnBill'
import { DiscountOnItem } from '../../ordering/discounts/DiscountOnItem'
import { TopupOnBill } from '../../ordering/discounts/TopupOnBill'
import { orderTitle } from '../../orders/orderLabels'
import { lineOf } from '../../orders/void/voidDish'
import { usePopupOrder } from '../../shared/usePopupOrder'
import { useAppDispatch, useAppSelector } from '../../store'
import { setDishDiscount, setOrderDiscount, setOrderTopup } from '../../store/commands'

/**
 * Asked for a refusal even while there is no order, so changeRefusal has to take undefined.
 */
const ofOrder = (order: Order | undefined) => ({
  subHeading: order && orderTitle(order),
  refusal: changeRefusal(order),
})

export function OrderDiscount() {
  const dispatch = useAppDispatch()
  const { order } = usePopupOrder('discountOnBillVisible')
  return (
    <DiscountOnBill
      isFromCartScreen={false}
      terms={order}
      {...ofOrder(order)}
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
      {...ofOrder(order)}
      applyTopupOnSubmit={(topup) => order && setOrderTopup(dispatch, { order, topup })}
    />
  )
}

export function OrderDishDiscount() {
  const dispatch = useAppDispatch()
  const { order } = usePopupOrder('discountOnItemVisible')
  const opened = useAppSelector(({ dashboard }) => dashboard.discountOnItemDetail)
  // The stored detail can also be of a kind without an order line, and then there is nothing to
  // discount.
  if (!opened || !('order_item_id' in opened)) return null
  // Another till may have voided some of its units, or all.
  const dish = lineOf(order?.items, opened.order_item_id)
  // The line as it is now wins over the one that was opened. `refusal` has to follow the spread,
  // which sets it too: the order's own reason comes first, then 'dishVoided' for a line that is
  // gone.
  return (
    <DiscountOnItem
      dish={dish ?? opened}
      quantity={(dish ?? opened).item_quantity ?? 0}
      {...ofOrder(order)}
      refusal={changeRefusal(order) ?? (dish ? null : 'dishVoided')}
      onSubmit={(discount) => order && dish && setDishDiscount(dispatch, { order, dish, discount })}
    />
  )
}
