/*
 * Lets staff fetch the restaurant's settings again, shows how long ago that last succeeded, and
 * confirms each success with a banner that fades in and goes by itself. The time comes from the
 * store, while the banner hangs on a count kept by the component.
 */
import { useEffect, useState } from 'react'
import { Animated, StyleSheet } from 'react-native'
import { nowInIso } from '../common/clock'
import { Colors, isTablet, u } from '../common/theme'
import { getDuration } from '../common/time'
import { useMinute } from '../shared/MinuteClock'
import { refreshRestaurantDetails } from '../shared/refreshRestaurantDetails'
import { useActions, useAppSelector, useAppStore } from '../store'
import { Button, Column, Icon, MyAppText, Row, useDelay, useString } from '../ui'

const bannerStays = 5000
const bannerFadesIn = 3000

export function SyncSettings() {
  const string = useString()
  const store = useAppStore()
  const actions = useActions()
  const lastSync = useAppSelector(({ user }) => user.lastSync)
  const language = useAppSelector(({ user }) => user.language)
  // A count and not a flag, because it is the banner's key: a second success mounts a new banner,
  // whose fade and 5 s begin again.
  const [successes, setSuccesses] = useState(0)
  useMinute() // the time since then grows

  const sync = async () => {
    // After a failure the old time stays and no banner appears.
    if (!(await refreshRestaurantDetails(store))) return
    actions.lastSync(nowInIso())
    setSuccesses((count) => count + 1)
  }

  return (
    <Column gap={32}>
      <MyAppText size={18}>{string('syncSettingHeading')}</MyAppText>
      <Column gap={12}>
        <Button main icon="refresh" title={string('sync')} onPress={sync} style={isTablet && styles.button} />
        <Row gap={8}>
          <Icon name="done" size={u(20)} color={Colors.darkGray} />
          <MyAppText size={16} tone="quiet">
            {getDuration(lastSync, language)}
          </MyAppText>
        </Row>
      </Column>
      {successes > 0 && <SuccessBanner key={successes} />}
    </Column>
  )
}

function SuccessBanner() {
  const string = useString()
  // Made once by the initializer, so that later draws go on with the same animated value.
  const [opacity] = useState(() => new Animated.Value(0))
  const [isOver, setOver] = useState(false)
  // The easing is steep at first: after 300 ms, a tenth of the time, the opacity is 1 - 0.9 ** 8,
  // about 0.57, and after 750 ms about 0.9.
  useEffect(() => {
    // Most of the fade comes first, so that it can be read at once.
    const easing = (share: number) => 1 - (1 - share) ** 8
    Animated.timing(opacity, { toValue: 1, duration: bannerFadesIn, easing, useNativeDriver: false }).start()
  }, [opacity])
  // Counted from mounting, so the banner stands at full opacity for about 2 s after its fade of 3
  // s.
  useDelay(bannerStays, () => setOver(true))

  // It draws nothing from then on but stays mounted until the next success changes its key.
  if (isOver) return null
  return (
    <Animated.View role="status" style={[styles.banner, { opacity }]}>
      <Icon name="done" size={u(24)} color={Colors.greenInk} />
      <MyAppText size={16} weight="medium" tone="green">
        {string('updateSuccess')}
      </MyAppText>
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  button: { alignSelf: 'flex-start', minWidth: u(240) },
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: u(12),
    padding: u(16),
    borderWidth: 1,
    borderRadius: u(4),
    borderColor: Colors.successGreenBorderColor,
    backgroundColor: Colors.greenTint,
  },
})
