import { Bell } from 'lucide-react'
import { useEffect, useReducer } from 'react'
import { View } from 'react-native'
import { portionOf } from '../../billing/dishes'
import { unitsOfPiece } from '../../billing/measures'
import { now } from '../../common/clock'
import { isDeclined } from '../../common/orderStatus'
import { ItemOperationType } from '../../common/voidItem'
import type { ItemDiscount, Order, OrderItem } from '../../database/schema'
import { openPopup } from '../../shared/openPopup'
import { discountTerms } from '../../shared/priceTexts'
import { useMoney } from '../../shared/useMoney'
import { ActionTypes, useAppSelector, useAppStore } from '../../store'
import { selectCountry } from '../../store/selectors/restaurant'
import { Capsule, MyAppText, NoteAlert, useString } from '../../ui'
import { panel } from '../panelStyles'
import { DeleteButton } from '../void/DeleteButton'
import { DishLine } from './DishLine'
import { newItemUntil } from './dishLists'

interface DishRowProps {
  order: Order
  orderItem: OrderItem
  edit: boolean
  /** The restaurant gives discounts on single dishes of such an order. */
  itemDiscountOrderType: boolean
}

export function DishRow({ order, orderItem: dish, edit, itemDiscountOrderType }: DishRowProps) {
  const string = useString()
  const money = useMoney()
  const store = useAppStore()
  const newUntil = useAppSelector(({ realmReducer }) => newItemUntil(dish, order, realmReducer.restaurantDetail))
  const isNew = useIsBefore(newUntil)
  const orderId = order.order_id ?? ''
  const discount = itemDiscountOrderType ? dish.item_discount : null
  const giveDiscount = () =>
    openPopup(store, 'discountOnItemVisible', {
      orderId,
      prepare: () => store.dispatch({ type: ActionTypes.SET_DISCOUNT_ON_ITEM_DETAIL, payload: dish }),
    })
  return (
    <View role="listitem">
      <DishLine
        dish={dish}
        price={money((dish.item_price ?? 0) * portionOf(dish))}
        onPressName={edit && itemDiscountOrderType ? giveDiscount : undefined}
        control={edit && <DeleteButton orderId={orderId} orderItem={dish} itemOperationType={ItemOperationType.Void} />}
        mark={isNew && <Capsule type="new_item" title={string('newItem')} sideIcon={Bell} />}
        status={
          isDeclined(dish) && (
            <MyAppText size={14} weight="bold" tone="red">
              ({string('declined')})
            </MyAppText>
          )
        }
        discount={
          discount?.value ? <Discount discount={discount} units={unitsOfPiece(dish, dish.item_quantity ?? 0)} /> : null
        }
      />
      {Boolean(dish.special_note) && (
        <View style={panel.note}>
          <NoteAlert title={string('notes')} desc={dish.special_note} />
        </View>
      )}
    </View>
  )
}

function Discount({ discount, units }: { discount: ItemDiscount; units: number }) {
  const string = useString()
  const money = useMoney()
  const country = useAppSelector(selectCountry)
  const terms = discountTerms(discount, units, money, country)
  return <MyAppText size={12} tone="green">{`${string('Discount')}: ${terms} - ${discount.reason ?? ''}`}</MyAppText>
}

/** Whether a moment is still to come; draws anew when it has passed. */
function useIsBefore(moment: number): boolean {
  const [ticks, tick] = useReducer((count: number) => count + 1, 0)
  useEffect(() => {
    const left = moment - now()
    if (left <= 0 || left === Infinity) return
    const timer = setTimeout(tick, left)
    return () => clearTimeout(timer)
  }, [moment, ticks])
  return now() < moment
}
