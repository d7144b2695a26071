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
  order: Order
  /** Only this guest's dishes of a split bill. */
  guest?: Guest
  /** Dishes can be voided and discounted. */
  edit?: boolean
  /** A payment is under way on the card terminal. */
  isHeld?: boolean
}

/** What was ordered, the newest dish first, and the notes for whole batches. */
export function DishSection({ order, guest, edit = false, isHeld = false }: DishSectionProps) {
  const string = useString()
  const mask = useAppSelector((state) => selectGlobalSettings(state)?.item_level_discount)
  const hasDiscounts = !isHeld && getBitWiseBoolean(mask, bitOfOrderType[order.order_type ?? -1])
  const dishes = guest ? dishesOfGuest(order, guest) : order.items
  return (
    <View style={panel.block}>
      <MyAppText size={16} weight="bold" tone="ink" style={panel.heading}>
        {`${string('dish')} (${dishes.length})`}
      </MyAppText>
      <View role="list">
        {sortItemsByCreatedAt(dishes).map((dish) => (
          <DishRow key={dish.order_item_id} order={order} dish={dish} edit={edit} hasDiscounts={hasDiscounts} />
        ))}
      </View>
      {!guest && order.special_notes.length > 0 && (
        <View style={panel.note}>
          <NoteAlert title={string('allItemsNote')} desc={getCompleteOrderNotes(order)} />
        </View>
      )}
    </View>
  )
}

const bitOfOrderType = [bitMappings.o_type.dine_in, bitMappings.o_type.delivery, bitMappings.o_type.takeaway]
