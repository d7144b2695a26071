/*
 * Greets the staff and shows below that either a note about the QR code or a link to the day's
 * figures. Whether the first order has come decides the colour, the picture, the texts and which
 * of the two stands below. Pressing the link sets a local flag that puts the achievements panel in
 * place of the greeting, and that panel's back action clears it again.
 */
import { Trophy } from 'lucide-react'
import { useState } from 'react'
import { Image, StyleSheet, View } from 'react-native'
import { Colors, isTablet, Styles, u } from '../../common/theme'
import { MinuteClock, useTime } from '../../shared/MinuteClock'
import { useAppSelector, type RootState } from '../../store'
import { selectGlobalSettings } from '../../store/selectors/restaurant'
import { Column, Disc, Explanation, Icon, MyAppText, Touchable, useString } from '../../ui'
import { selectOrderLists } from '../selectors'
import { Achievements, useTodaysWork } from './Achievements'
import { Backdrop, panel } from './Backdrop'
import waiterAtRest from './pictures/waiterAtRest.svg'
import waiterReady from './pictures/waiterReady.svg'
import { greetingKey, isBeforeFirstOrder } from './todaysWork'

/** What the desk shows while it has nothing to list: a greeting before the first order, the day's work after it. */
export function Greetings() {
  const isDayStart = useAppSelector((state) => isBeforeFirstOrder(selectOrderLists(state)))
  const [showsAchievements, setAchievementsVisible] = useState(false)
  const showsReport = useAppSelector(selectShowsReport)
  // The clock goes round the greeting alone, where the time is read; the achievements do without
  // it.
  return (
    <Backdrop color={isDayStart ? Colors.amberTint : Colors.bgGreetingsColor}>
      {showsAchievements ? (
        <Achievements setAchievementsVisible={setAchievementsVisible} />
      ) : (
        <MinuteClock>
          <Welcome isDayStart={isDayStart} />
          {showsReport && (isDayStart ? <QrNote /> : <AchievementsLink onPress={() => setAchievementsVisible(true)} />)}
        </MinuteClock>
      )}
    </Backdrop>
  )
}

/**
 * Only an explicit 0 hides the report: missing settings give undefined, which is not 0, so it
 * shows.
 */
const selectShowsReport = (state: RootState) => selectGlobalSettings(state)?.offline_achievement_report_visible !== 0

function Welcome({ isDayStart }: { isDayStart: boolean }) {
  const string = useString()
  const userFirstName = useAppSelector(({ dashboard }) => dashboard.staffDetails?.user_name)
  // The hour is the device's local one, taken from useTime at each render. At 13 the key is
  // goodAfternoonMsg if the staff member has a name, and goodAfternoon if not.
  const greeting = greetingKey(new Date(useTime()).getHours(), Boolean(userFirstName))
  const text = string(isDayStart ? 'emptyScreenSubHeading' : 'newOrderAlertMsg')
  return (
    <Column gap={8} style={[panel, styles.welcome]}>
      <Image source={{ uri: isDayStart ? waiterReady : waiterAtRest }} style={styles.waiter} />
      <MyAppText role="heading" center size={isTablet ? 32 : 24} weight="bold" tone="ink">
        {string(isDayStart ? greeting : 'allOrdersCompleted', { userFirstName })}
      </MyAppText>
      {isTablet ? (
        <MyAppText center size={18} tone="quiet">
          {text}
        </MyAppText>
      ) : (
        <Explanation text={text} />
      )}
    </Column>
  )
}

function QrNote() {
  const string = useString()
  return (
    <View style={[panel, styles.note]}>
      <Disc icon="qr" size={56} />
      <MyAppText size={16} weight="medium" tone="ink" style={Styles.grow}>
        {string('qrAwareness')}
      </MyAppText>
    </View>
  )
}

function AchievementsLink({ onPress }: { onPress(): void }) {
  const string = useString()
  // The same hook feeds the achievements panel, so both tell the same figures. Replacing a plain
  // string changes the first space alone, and an empty text stays empty.
  const { completedOrders, earnedText } = useTodaysWork()
  // The currency stays on its amount's line.
  const earnedMoneyTillNow = earnedText.replace(' ', '\u00a0')
  return (
    <Touchable onPress={onPress} style={[panel, styles.note]}>
      <Disc icon={Trophy} tone="amber" size={56} />
      <MyAppText size={16} weight="medium" tone="ink" style={Styles.grow}>
        {string('achievementsMsg', { noOfOrders: completedOrders, earnedMoneyTillNow })}
      </MyAppText>
      <Icon name="right" size={u(24)} color={Colors.ink} />
    </Touchable>
  )
}

/**
 * note lays itself out as a row, since it is put on a View and on a Touchable alike.
 */
const styles = StyleSheet.create({
  welcome: { alignItems: 'center', paddingHorizontal: u(16), paddingVertical: u(isTablet ? 40 : 24) },
  waiter: { width: u(200), height: u(170), marginBottom: u(12) },
  note: { flexDirection: 'row', alignItems: 'center', gap: u(16), padding: u(16) },
})
