import { ScrollView, StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native'
import { Colors, isTablet, touch, u } from '../common/theme'
import { Badge } from './Badge'
import { Icon, type IconName } from './Icon'
import { MyAppText } from './MyAppText'
import { Touchable } from './Touchable'

interface Tab<Key> {
  key: Key
  title: string
  /** Shown in a row. */
  count?: number
  /** Shown in a column. */
  icon?: IconName
}

interface TabsProps<Key> {
  tabs: readonly Tab<Key>[]
  chosen: Key | null | undefined
  onChoose(key: Key): void
  /** The tabs share the width; otherwise each is as wide as its title, and they scroll sideways. */
  even?: boolean
  /** They stand one under another, beside what they show. */
  column?: boolean
  style?: StyleProp<ViewStyle>
  /** For each tab of a row. */
  tabStyle?: StyleProp<ViewStyle>
}

/** A row of titles with a blue bar under the chosen one, or a column in which that one is tinted. */
export function Tabs<Key extends string | number>(props: TabsProps<Key>) {
  const { tabs, chosen, onChoose, even, column, style, tabStyle } = props
  const all = tabs.map(({ key, ...tab }) => {
    const isChosen = key === chosen
    return (
      <Touchable
        key={key}
        role="tab"
        aria-selected={isChosen}
        onPress={() => onChoose(key)}
        style={column ? [styles.inColumn, isChosen && styles.tinted] : [styles.inRow, even && styles.even, tabStyle]}
      >
        {column ? <ColumnFace {...tab} isChosen={isChosen} /> : <RowFace {...tab} isChosen={isChosen} even={even} />}
      </Touchable>
    )
  })
  return (
    <View role="tablist" style={[column ? styles.column : styles.row, style]}>
      {even || column ? (
        all
      ) : (
        <ScrollView horizontal showsHorizontalScrollIndicator={false}>
          {all}
        </ScrollView>
      )}
    </View>
  )
}

/** Lies along the lower edge of the chosen tab. */
export const TabBar = ({ style }: { style?: StyleProp<ViewStyle> }) => <View style={[styles.bar, style]} />

type FaceProps = Omit<Tab<unknown>, 'key'> & { isChosen: boolean }

function RowFace({ title, count, isChosen, even }: FaceProps & { even?: boolean }) {
  return (
    <>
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
      {isChosen && <TabBar style={styles.inset} />}
    </>
  )
}

function ColumnFace({ title, icon, isChosen }: FaceProps) {
  return (
    <>
      {icon && <Icon name={icon} size={u(24)} color={isChosen ? Colors.blueInk : undefined} />}
      <MyAppText size={18} weight={isChosen ? 'bold' : 'regular'} tone={isChosen ? 'blue' : 'ink'}>
        {title}
      </MyAppText>
    </>
  )
}

const inset = u(isTablet ? 16 : 5)

const styles = StyleSheet.create({
  row: { minHeight: touch(56), flexDirection: 'row', borderBottomWidth: 1, borderBottomColor: Colors.line },
  inRow: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: inset / 2,
    paddingHorizontal: inset,
  },
  even: { flex: 1 },
  title: { flexShrink: 1, lineHeight: u(20) },
  // Wide enough for two figures, so that the next tab stays where it is.
  count: { minWidth: u(isTablet ? 28 : 26) },
  none: { visibility: 'hidden' } as object,
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    height: u(4),
    borderTopLeftRadius: u(4),
    borderTopRightRadius: u(4),
    backgroundColor: Colors.primaryBlue,
  },
  inset: { left: inset, right: inset },
  column: { gap: u(4), padding: u(16) },
  inColumn: {
    minHeight: touch(64),
    flexDirection: 'row',
    alignItems: 'center',
    gap: u(16),
    paddingHorizontal: u(16),
    borderRadius: u(8),
  },
  tinted: { backgroundColor: Colors.blueTint },
})
