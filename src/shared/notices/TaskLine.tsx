/*
 * Draws the alert line in one of two ways: by itself it names the first task of the first group
 * and how many more wait; beside a list it gives the total instead. The texts are worked out
 * first, then serve both the line and its spoken label. Without `onPress` it can't be tapped and
 * shows no arrow.
 */
import { StyleSheet, View } from 'react-native'
import { topLine } from '../../common/screen'
import { Colors, isTablet, u } from '../../common/theme'
import { Icon, MyAppText, Touchable, useString } from '../../ui'
import type { TaskGroup } from './tasks'

interface TaskLineProps {
  groups: readonly TaskGroup[]
  count: number
  isOnline: boolean
  /** The list tells the rest. */
  isListed: boolean
  isUnfolded: boolean
  onPress?(): void
}

/** Tells the worst that waits for staff, and how much more there is. */
export function TaskLine({ groups, count, isOnline, isListed, isUnfolded, onPress }: TaskLineProps) {
  const string = useString()
  // Needs a group with a task in it, or this throws. `useTasks` drops empty groups, and `Notices`
  // draws the line only for a count above zero.
  const [{ icon, tasks }] = groups
  const title = isListed ? string('needsAttention', { count }) : tasks[0].title
  // A count of 3 names one task and leaves 2, which a phone shortens to `+2`. A count of 1 leaves
  // this empty, and nothing is drawn.
  const more = !isListed && count > 1 ? string('andMore', { count: count - 1 }) : ''
  // Part of the spoken label on a phone too, where only the icon is drawn.
  const offline = isOnline ? '' : string('noInternetBigBannerTitle')
  return (
    <View role="alert">
      <Touchable
        disabled={!onPress}
        aria-expanded={isUnfolded}
        aria-label={[title, more, offline].filter(Boolean).join(', ')}
        onPress={onPress}
        style={styles.line}
      >
        <View style={styles.sign}>
          <Icon name={isListed ? 'warning' : icon} size={20} color={Colors.white} />
        </View>
        <MyAppText weight="bold" numberOfLines={1} style={[styles.text, styles.title]}>
          {title}
        </MyAppText>
        {more && (
          <MyAppText numberOfLines={1} style={styles.text}>
            {isTablet ? more : `+${count - 1}`}
          </MyAppText>
        )}
        {onPress && <Icon name={isUnfolded ? 'up' : 'down'} size={20} color={Colors.white} />}
        {!isOnline && (
          <View style={styles.offline}>
            <Icon name="offline" size={18} color={Colors.white} />
            {isTablet && (
              <MyAppText weight="medium" style={[styles.text, styles.state]}>
                {offline}
              </MyAppText>
            )}
          </View>
        )}
      </Touchable>
    </View>
  )
}

/**
 * The negative margin of `sign` takes back the gap of 8, so the title begins right where its 72 or
 * 42 units end.
 */
const styles = StyleSheet.create({
  line: {
    height: topLine,
    minHeight: topLine,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingRight: 16,
    backgroundColor: Colors.redInk,
  },
  // Over the close button of a title bar, so that the words begin where its title does.
  sign: { width: u(isTablet ? 72 : 42), marginRight: -8, alignItems: 'center' },
  text: { flexShrink: 0, fontSize: isTablet ? 16 : 14, lineHeight: 20, color: Colors.white },
  state: { fontSize: 14 },
  title: { flexShrink: 1, flexGrow: isTablet ? 0 : 1 },
  offline: { flexDirection: 'row', alignItems: 'center', gap: 8, marginLeft: isTablet ? 'auto' : 4 },
})
