/*
 * Draws tables as pressable cells in a scrolling window of fixed height, with a text in their
 * place when there are none. It keeps no selection: the caller passes the chosen table, and a
 * press hands the new one back through tableOnSelect. Window and cells take their measures from
 * the same constants, so that three rows fit exactly.
 */
import { ScrollView, StyleSheet, View } from 'react-native'
import { Colors, isTablet, Styles, touch, u } from '../../common/theme'
import type { Table } from '../../database/schema'
import { useNoteEntry } from '../../platform/Draft'
import { Grid, gutter, MyAppText, Touchable, useString } from '../../ui'

interface TableGridProps extends Pick<TableCellProps, 'tableOnSelect' | 'disabled' | 'fromDynamicQrPopup'> {
  tables: readonly Table[]
  selected?: Table | null
}

/** A floor's tables, four to a row. It is three rows high on every floor, so that the tabs stay where they are. */
export function TableGrid({ tables, selected, ...cell }: TableGridProps) {
  const string = useString()
  return (
    <ScrollView showsVerticalScrollIndicator={false} style={styles.window}>
      {tables.length === 0 && (
        <MyAppText center size={16} tone="quiet" style={styles.none}>
          {string('noTables')}
        </MyAppText>
      )}
      <Grid columns={4} gap={gap} style={styles.grid}>
        {tables.map((table) => (
          <TableCell key={table.table_id} item={table} isSelected={table.table_id === selected?.table_id} {...cell} />
        ))}
      </Grid>
    </ScrollView>
  )
}

interface TableCellProps {
  item: Table
  tableOnSelect(table: Table): void
  isSelected?: boolean
  disabled?: boolean
  fromDynamicQrPopup?: boolean
}

/**
 * The chosen cell is marked by style, weight and tone everywhere, but it is announced as pressed
 * or not only in the QR popup; elsewhere aria-pressed stays undefined. Styles.chosen comes after
 * raised and so wins where both set the same property.
 */
function TableCell({ item, tableOnSelect, isSelected, disabled, fromDynamicQrPopup }: TableCellProps) {
  const noteEntry = useNoteEntry()
  // Decides between the large and the small text. On a phone "T12" is drawn at 32 and "T123" at
  // 18; a table without a number counts as short.
  const isShort = (item.table_no?.length ?? 0) <= (isTablet ? 7 : 3)
  return (
    <Touchable
      aria-pressed={fromDynamicQrPopup ? isSelected : undefined}
      disabled={disabled}
      onPress={() => {
        noteEntry(true)
        tableOnSelect(item)
      }}
      style={[styles.cell, fromDynamicQrPopup && styles.raised, isSelected && Styles.chosen, disabled && styles.off]}
    >
      <View style={styles.edge} />
      <MyAppText
        center
        numberOfLines={2}
        size={isShort ? 32 : 18}
        weight={isSelected ? 'bold' : fromDynamicQrPopup ? 'regular' : 'medium'}
        tone={isSelected ? 'blue' : 'ink'}
      >
        {item.table_no}
      </MyAppText>
    </Touchable>
  )
}

/**
 * Left unscaled because Grid receives it as it is; the window's height passes it through u itself.
 */
const gap = isTablet ? 12 : 8
const cellHeight = touch(isTablet ? 112 : 80)

/**
 * The window holds three cells, the two gaps between them and the grid's padding above and below.
 * flexGrow 0 overrides ScrollView's own growth, which would stretch it past that height.
 */
const styles = StyleSheet.create({
  window: { height: 3 * cellHeight + 2 * u(gap) + 2 * gutter, flexGrow: 0 },
  none: { padding: gutter, paddingTop: cellHeight },
  grid: { padding: gutter },
  cell: {
    height: cellHeight,
    justifyContent: 'center',
    paddingHorizontal: u(6),
    overflow: 'hidden',
    borderWidth: 1,
    borderRadius: u(8),
    borderColor: Colors.lineStrong,
    backgroundColor: Colors.white,
  },
  raised: { borderColor: Colors.line, boxShadow: `0 2px 8px ${Colors.ink}14` },
  off: { opacity: 0.5 },
  edge: { position: 'absolute', top: 0, bottom: 0, left: 0, width: u(4), backgroundColor: Colors.primaryBlue },
})
