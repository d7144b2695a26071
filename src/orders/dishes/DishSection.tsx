import { View } from 'react-native'
import { getBitWiseBoolean } from '../../common/restaurantSettings'
import { bitMappings } from '../../common/restaurantTables'
import type { Order } from '../../database/schema'
import { useAppSelector } from '../../store'
import { selectGlobalSettings } from '../../store/selectors/restaurant'
import { MyAppText, NoteAlert, useString } from '../../ui'
import { panel } from '../panelStyles'
import { dishesOfGuest, getCompleteOrderNotes, sortItemsByCreatedAt, type Guest } from './dishLists'
import { DishRow } from './DishRow'

interface DishSectionProps {
  orderDetailInfo: Order
  /** Only this guest's dishes of a split bill. */
  guestDetail?: Guest
  /** Dishes can be voided and discounted. */
  edit?: boolean
  /** A payment is under way on the card terminal. */
  isOnlinePaymentProcessing?: boolean
}

/** What was ordered, the newest dish first, and the notes for whole batches. */
export function DishSection(props: DishSectionProps) {
  const { orderDetailInfo: order, guestDetail, edit = false, isOnlinePaymentProcessing = false } = props
  const string = useString()
  const mask = useAppSelector((state) => selectGlobalSettings(state)?.item_level_discount)
  const itemDiscountOrderType =
    !isOnlinePaymentProcessing && getBitWiseBoolean(mask, bitOfOrderType[order.order_type ?? -1])
  const dishes = guestDetail ? dishesOfGuest(order, guestDetail) : order.items
  return (
    <View style={panel.block}>
      <MyAppText size={16} weight="bold" tone="ink" style={panel.heading}>
        {`${string('dish')} (${dishes.length})`}
      </MyAppText>
      <View role="list">
        {sortItemsByCreatedAt(dishes).map((orderItem) => (
          <DishRow key={orderItem.order_item_id} {...{ order, orderItem, edit, itemDiscountOrderType }} />
        ))}
      </View>
      {!guestDetail && order.special_notes.length > 0 && (
        <View style={panel.note}>
          <NoteAlert title={string('allItemsNote')} desc={getCompleteOrderNotes(order)} />
        </View>
      )}
    </View>
  )
}

const bitOfOrderType = [bitMappings.o_type.dine_in, bitMappings.o_type.delivery, bitMappings.o_type.takeaway]
