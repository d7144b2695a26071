import { StyleSheet } from 'react-native'
import { Colors, touch, u } from '../../common/theme'
import { openPopup } from '../../shared/openPopup'
import { useAppStore } from '../../store'
import { Icon, MyAppText, Touchable, useString } from '../../ui'
import type { Tone } from '../../ui/MyAppText'

/** The order's table or way out of the house. With `edit` it moves the guests to another table. */
export function ActiveTableBox({ orderId, table, edit }: { orderId: string | null; table: string; edit: boolean }) {
  const string = useString()
  const store = useAppStore()
  if (!table) return null
  const transfer = () => openPopup(store, 'tableSelectionModalVisible', { orderId, permission: 'TABLE_TRANSFER' })
  return (
    <Touchable
      aria-label={edit ? string('tableNo', { tableNo: table }) : table}
      disabled={!edit}
      onPress={transfer}
      style={[styles.box, edit && styles.editable]}
    >
      <TableName table={table} tone={edit ? 'blue' : 'quiet'} />
      {edit && <Icon name="refresh" size={u(16)} color={Colors.primaryBlue} style={styles.mark} />}
    </Touchable>
  )
}

/** The longer the name, the smaller it is written: two tables of a terrace may differ in its last letter. */
export function TableName({ table, tone }: { table: string; tone: Tone }) {
  const size = table.length <= 4 ? 20 : table.length <= 16 ? 14 : 11
  return (
    <MyAppText center size={size} weight="bold" tone={tone} style={size === 14 && styles.twoLines}>
      {table}
    </MyAppText>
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
  twoLines: { lineHeight: u(18) },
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
