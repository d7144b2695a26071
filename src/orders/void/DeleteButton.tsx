import { StyleSheet } from 'react-native'
import { AppConstants } from '../../common/appConstants'
import { Colors, touch } from '../../common/theme'
import { ItemOperationType } from '../../common/voidItem'
import { openPopup } from '../../shared/openPopup'
import { ActionTypes, useAppStore } from '../../store'
import { ToolButton, useString } from '../../ui'

interface DeleteButtonProps {
  orderId: string | null
  orderItem: { order_item_id: string | null; item_name: string | null }
  itemOperationType: ItemOperationType
}

const { Void, Unvoid } = ItemOperationType
const operations = {
  [Void]: { name: AppConstants.kVOID, icon: 'void', title: 'voidDish', flag: 'voidItemVisible' },
  [Unvoid]: { name: AppConstants.kUNVOID, icon: 'add', title: 'unvoidDish', flag: 'unvoidItemVisible' },
} as const

/** Stands on a dish's row and opens the popup that takes the dish off its order, or puts it back. */
export function DeleteButton({ orderId, orderItem, itemOperationType }: DeleteButtonProps) {
  const string = useString()
  const store = useAppStore()
  const { name, icon, title, flag } = operations[itemOperationType]
  const prepare = () => {
    store.dispatch({ type: ActionTypes.SET_ITEM_ID, payload: orderItem.order_item_id })
    store.dispatch({ type: ActionTypes.OPERATION_SELECTED, payload: name })
  }
  return (
    <ToolButton
      icon={icon}
      label={`${string(title)}: ${orderItem.item_name}`}
      color={Colors.darkGray}
      onPress={() => openPopup(store, flag, { orderId, permission: 'VOID_ITEM', prepare })}
      style={styles.button}
    />
  )
}

const styles = StyleSheet.create({
  button: { width: touch(44), height: touch(44) },
})
