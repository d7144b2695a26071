/*
 * Draws a row of floor tabs that scrolls sideways and marks the one whose floor is selected. The
 * selection belongs to the caller: a press calls setSelectedTableTab, and the mark moves when the
 * new floor comes back as selectedTableTab. A tab that becomes selected is then brought into
 * sight, also when the row first appears.
 */
import { useLayoutEffect, useRef } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { Colors, isTablet, touch, u } from '../../common/theme'
import type { Floor } from '../../database/schema'
import { bringIntoSight } from '../../platform/bringIntoSight'
import { gutter, MyAppText, TabBar, Touchable } from '../../ui'

interface TableTabsProps {
  data: readonly Floor[]
  selectedTableTab: Floor | undefined
  setSelectedTableTab(floor: Floor): void
  /** For a row under the tables; without it the row is lower and stands above them. */
  showBorderTop?: boolean
}

/** A tab for each floor; four fit side by side. Of more one is cut off by the edge, so that staff see them go on. */
export function TableTabs({ data, showBorderTop = true, ...choice }: TableTabsProps) {
  return (
    <View role="tablist" style={showBorderTop ? styles.below : styles.above}>
      <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.row}>
        {data.map((floor) => (
          <TableTab
            key={floor.floor_id}
            data={floor}
            isOfMany={data.length > 4}
            showBorderTop={showBorderTop}
            {...choice}
          />
        ))}
      </ScrollView>
    </View>
  )
}

/**
 * The row decides isOfMany for all tabs at once, so they share one width.
 */
type TableTabProps = Omit<TableTabsProps, 'data'> & { data: Floor; isOfMany: boolean }

function TableTab({ data, isOfMany, selectedTableTab, setSelectedTableTab, showBorderTop }: TableTabProps) {
  const tab = useRef<View>(null)
  // Compared by id, so the mark survives when the floor is replaced by a newer object.
  const isSelected = data.floor_id === selectedTableTab?.floor_id
  // It depends on isSelected alone: a redraw for another reason doesn't pull the row back from
  // where staff have scrolled it.
  useLayoutEffect(() => {
    if (isSelected) bringIntoSight(tab.current)
  }, [isSelected])
  return (
    <Touchable
      ref={tab}
      role="tab"
      aria-selected={isSelected}
      onPress={() => setSelectedTableTab(data)}
      style={[styles.tab, isOfMany && styles.ofMany]}
    >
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

/**
 * On a phone up to four tabs grow to share the row, while on a tablet they keep their width. The
 * scroll margin is about half a tab, 78 of 157 or 48 of 97, so that part of the neighbour stays
 * visible beside a tab that was scrolled into view.
 */
const styles = StyleSheet.create({
  below: { height: touch(isTablet ? 80 : 72), borderTopWidth: 1, borderTopColor: Colors.line },
  above: { height: touch(60), borderBottomWidth: 1, borderBottomColor: Colors.line },
  row: { flexGrow: 1, gap: u(isTablet ? 12 : 8), paddingHorizontal: gutter },
  tab: { justifyContent: 'center', ...(isTablet ? { width: u(173) } : { flexGrow: 1, width: u(80) }) },
  ofMany: { width: u(isTablet ? 157 : 97), scrollMarginInline: u(isTablet ? 78 : 48) } as object,
})
