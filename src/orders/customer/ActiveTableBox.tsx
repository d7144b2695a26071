import { StyleSheet } from 'react-native'
import { Colors, touch, u } from '../../common/theme'
import { openPopup } from '../../shared/openPopup'
import { useAppStore } from '../../store'
import { Icon, MyAppText, Touchable, useString } from '../../ui'

/** The order's table or way out of the house. With `edit` it moves the guests to another table. */
export function ActiveTableBox({ orderId, table, edit }: { orderId: string | null; table: string; edit: boolean }) {
  const string = useString()
  const store = useAppStore()
  if (!table) return null
  const transfer = () => openPopup(store, 'tableSelectionModalVisible', { orderId, permission: 'TABLE_TRANSFER' })
  const size = table.length > 4 ? 14 : 20
  return (
    <Touchable
      aria-label={edit ? string('tableNo', { tableNo: table }) : table}
      disabled={!edit}
      onPress={transfer}
      style={[styles.box, edit && styles.editable]}
    >
      <MyAppText size={size} weight="bold" tone={edit ? 'blue' : 'quiet'} center numberOfLines={2}>
        {table}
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
