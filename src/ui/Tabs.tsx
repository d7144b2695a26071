import { ScrollView, StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native'
import { Colors, isTablet, touch, u } from '../common/theme'
import { Badge } from './Badge'
import { MyAppText } from './MyAppText'
import { Touchable } from './Touchable'

export interface Tab<Key> {
  key: Key
  title: string
  count?: number
}

interface TabsProps<Key> {
  tabs: readonly Tab<Key>[]
  chosen: Key | null | undefined
  onChoose(key: Key): void
  /** The tabs share the width; otherwise each is as wide as its title, and they scroll sideways. */
  even?: boolean
  style?: StyleProp<ViewStyle>
}

/** A row of titles with a blue bar under the chosen one. */
export function Tabs<Key extends string | number>({ tabs, chosen, onChoose, even, style }: TabsProps<Key>) {
  const row = tabs.map(({ key, title, count }) => {
    const isChosen = key === chosen
    return (
      <Touchable
        key={key}
        role="tab"
        aria-selected={isChosen}
        onPress={() => onChoose(key)}
        style={[styles.tab, even && styles.even]}
      >
        <MyAppText
          center
          size={even || !isTablet ? 16 : 18}
          weight={isChosen ? 'bold' : 'medium'}
          tone={isChosen ? 'blue' : 'quiet'}
          style={styles.title}
        >
          {title}
        </MyAppText>
        {count !== undefined && (
          <Badge count={count} tone={isChosen ? 'blue' : 'grey'} style={[styles.count, !count && styles.none]} />
        )}
        {isChosen && <View style={styles.bar} />}
      </Touchable>
    )
  })
  return (
    <View role="tablist" style={[styles.tabs, style]}>
      {even ? row : <ScrollView horizontal showsHorizontalScrollIndicator={false}>{row}</ScrollView>}
    </View>
  )
}

const inset = u(isTablet ? 16 : 5)

const styles = StyleSheet.create({
  tabs: { minHeight: touch(56), flexDirection: 'row', borderBottomWidth: 1, borderBottomColor: Colors.line },
  tab: {
    flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: inset / 2, paddingHorizontal: inset,
  },
  even: { flex: 1 },
  title: { flexShrink: 1, lineHeight: u(20) },
  // Wide enough for two figures, so that the next tab stays where it is.
  count: { minWidth: u(isTablet ? 28 : 26) },
  none: { visibility: 'hidden' } as object,
  bar: {
    position: 'absolute',
    left: inset,
    right: inset,
    bottom: 0,
    height: u(4),
    borderTopLeftRadius: u(4),
    borderTopRightRadius: u(4),
    backgroundColor: Colors.primaryBlue,
  },
})
