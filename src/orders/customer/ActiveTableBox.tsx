import { StyleSheet } from 'react-native'
import { Colors, touch, u } from '../../common/theme'
import type { Order } from '../../database/schema'
import { openPopup } from '../../shared/openPopup'
import { useAppStore } from '../../store'
import { Icon, MyAppText, Touchable, useString } from '../../ui'
import { placeCode } from '../orderLabels'

/** The order's table or way out of the house. With `edit` it moves the guests to another table. */
export function ActiveTableBox({ order, edit }: { order: Order; edit: boolean }) {
  const string = useString()
  const store = useAppStore()
  const code = placeCode(order)
  if (!code) return null
  const transfer = () =>
    openPopup(store, 'tableSelectionModalVisible', { orderId: order.order_id, permission: 'TABLE_TRANSFER' })
  return (
    <Touchable
      aria-label={edit ? string('tableNo', { tableNo: code }) : code}
      disabled={!edit}
      onPress={transfer}
      style={[styles.box, edit && styles.editable]}
    >
      <MyAppText size={code.length > 4 ? 14 : 20} weight="bold" tone={edit ? 'blue' : 'quiet'} center numberOfLines={2}>
        {code}
      </MyAppText>
      {edit && <Icon name="refresh" size={u(16)} color={Colors.primaryBlue} style={styles.mark} />}
    </Touchable>
  )
}

const styles = StyleSheet.create({
  box: {
    minWidth: touch(48),
    maxWidth: u(88),
    height: touch(44),
    justifyContent: 'center',
    paddingHorizontal: u(6),
    borderWidth: 2,
    borderRadius: u(4),
    borderColor: Colors.lineStrong,
  },
  editable: { borderColor: Colors.primaryBlue },
  mark: {
    position: 'absolute',
    top: -u(8),
    right: -u(8),
    borderRadius: 999,
    backgroundColor: Colors.white,
    boxShadow: `0 0 0 2px ${Colors.white}`,
  },
})
