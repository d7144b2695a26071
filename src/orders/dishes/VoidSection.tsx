import { StyleSheet, View } from 'react-native'
import { portionOf } from '../../billing/dishes'
import { parseValueUptoNDigit } from '../../common/money'
import { Colors } from '../../common/theme'
import { ItemOperationType } from '../../common/voidItem'
import type { Order } from '../../database/schema'
import { useAppSelector } from '../../store'
import { selectCurrency } from '../../store/selectors/restaurant'
import { MyAppText, useString } from '../../ui'
import { panel } from '../panelStyles'
import { DeleteButton } from '../void/DeleteButton'
import { DishLine } from './DishLine'

/** What was taken off the order. With `edit` each dish can be put back. */
export function VoidSection({ order, edit }: { order: Order; edit: boolean }) {
  const string = useString()
  return (
    <View style={[panel.block, styles.box]}>
      <MyAppText size={16} weight="bold" tone="red" style={panel.heading}>
        {`${string('voidItem')} (${order.void_items.length})`}
      </MyAppText>
      {order.void_items.map((dish) => (
        <VoidRow key={dish.order_item_id} orderId={order.order_id} dish={dish} edit={edit} />
      ))}
    </View>
  )
}

interface VoidRowProps {
  orderId: string | null
  dish: Order['void_items'][number]
  edit: boolean
}

function VoidRow({ orderId, dish, edit }: VoidRowProps) {
  const symbol = useAppSelector(selectCurrency)
  return (
    <DishLine
      dish={dish}
      price={`${symbol} ${parseValueUptoNDigit((dish.item_price ?? 0) * portionOf(dish))}`}
      control={edit && <DeleteButton orderId={orderId} orderItem={dish} itemOperationType={ItemOperationType.Unvoid} />}
    />
  )
}

const styles = StyleSheet.create({
  box: { borderTopWidth: 1, borderTopColor: Colors.line, boxShadow: `inset 3px 0 0 ${Colors.voidSectionBorderColor}` },
})
