import { ScrollView, StyleSheet, View } from 'react-native'
import { Colors, isTablet, touch, u } from '../../common/theme'
import type { Floor } from '../../database/schema'
import { gutter, MyAppText, TabBar, Touchable } from '../../ui'

interface TableTabsProps {
  data: readonly Floor[]
  selectedTableTab: Floor | undefined
  setSelectedTableTab(floor: Floor): void
  /** For a row under the tables; without it the row is lower and stands above them. */
  showBorderTop?: boolean
}

/** A tab for each floor; four fit side by side, more scroll. */
export function TableTabs({ data, showBorderTop = true, ...choice }: TableTabsProps) {
  return (
    <View role="tablist" style={showBorderTop ? styles.below : styles.above}>
      <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.row}>
        {data.map((floor) => (
          <TableTab key={floor.floor_id} data={floor} showBorderTop={showBorderTop} {...choice} />
        ))}
      </ScrollView>
    </View>
  )
}

type TableTabProps = Omit<TableTabsProps, 'data'> & { data: Floor }

function TableTab({ data, selectedTableTab, setSelectedTableTab, showBorderTop }: TableTabProps) {
  const isSelected = data.floor_id === selectedTableTab?.floor_id
  return (
    <Touchable role="tab" aria-selected={isSelected} onPress={() => setSelectedTableTab(data)} style={styles.tab}>
      <MyAppText
        center
        numberOfLines={2}
        size={isTablet ? 18 : 16}
        weight={showBorderTop ? 'medium' : 'regular'}
        tone={isSelected ? 'blue' : showBorderTop ? 'ink' : 'quiet'}
      >
        {data.floor_name}
      </MyAppText>
      {isSelected && <TabBar />}
    </Touchable>
  )
}

const styles = StyleSheet.create({
  below: { height: touch(isTablet ? 80 : 72), borderTopWidth: 1, borderTopColor: Colors.line },
  above: { height: touch(60), borderBottomWidth: 1, borderBottomColor: Colors.line },
  row: { flexGrow: 1, gap: u(isTablet ? 12 : 8), paddingHorizontal: gutter },
  tab: { justifyContent: 'center', ...(isTablet ? { width: u(173) } : { flexGrow: 1, width: u(80) }) },
})
