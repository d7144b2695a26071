/*
 * Shows the day's completed orders, earnings and share of guests' own orders as three tiles, with
 * a further line for what those orders brought extra. One hook reads orders and bills from the
 * store, has todaysWork reckon the figures and adds the earnings as formatted text. The same panel
 * serves two hosts: inside the greeting a flag shows and hides it, and as a screen of its own it
 * closes that screen.
 */
import { Trophy } from 'lucide-react'
import { useMemo } from 'react'
import { StyleSheet, View } from 'react-native'
import { roundUptoN } from '../../common/money'
import { Colors, isTablet, u } from '../../common/theme'
import { useBackPress } from '../../platform/backPress'
import { useMoney } from '../../shared/useMoney'
import { closeScreen, useAppSelector, type PropsOf } from '../../store'
import { Column, Disc, Figure, Grid, MyAppText, Row, ToolButton, useString } from '../../ui'
import { Backdrop, panel } from './Backdrop'
import { todaysWork } from './todaysWork'

/** Today's orders and earnings, and what the codes on the tables have brought. */
export function Achievements({ setAchievementsVisible }: { setAchievementsVisible(isVisible: false): void }) {
  const string = useString()
  const { completedOrders, qrOrders, earnedText, extraFromQr } = useTodaysWork()
  // The check avoids dividing by zero before the first completed order; 2 guest orders out of 4
  // give 50%.
  const adoption = completedOrders ? roundUptoN((qrOrders / completedOrders) * 100) : 0
  // Serves the button and the back press alike; true follows React Native's convention for a back
  // press that has been dealt with.
  const back = () => {
    setAchievementsVisible(false)
    return true
  }
  useBackPress(back)
  return (
    <Column gap={12} style={[panel, styles.card]}>
      <Column gap={12} style={styles.head}>
        <Disc icon={Trophy} tone="amber" />
        <MyAppText role="heading" center size={isTablet ? 32 : 24} weight="bold" tone="ink">
          {string('yourAchievemnts')}
        </MyAppText>
        <ToolButton icon="back" label={string('back')} onPress={back} style={styles.back} />
      </Column>
      <Grid columns={isTablet ? 3 : 1} gap={12}>
        <AchievementsRowCell look="orders" value={completedOrders} heading={string('orderCompleted')} />
        <AchievementsRowCell look="revenue" value={earnedText || 0} heading={string('revenueEarned')} />
        <AchievementsRowCell look="adoption" value={`${adoption}%`} heading={string('qrAdoption')} />
      </Grid>
      {qrOrders > 0 && (
        <AchievementsInfoCell
          heading={string('extraRevenueEarnedHeading')}
          subHeading={string('extraRevenueEarnedSubHeading')}
          value={extraFromQr}
        />
      )}
    </Column>
  )
}

/**
 * The panel only ever passes false, so the screen can ignore the argument and close itself.
 */
export function AchievementsScreen({ componentId }: PropsOf<'Achievements'>) {
  return (
    <Backdrop color={Colors.bgGreetingsColor}>
      <Achievements setAchievementsVisible={() => closeScreen(componentId)} />
    </Backdrop>
  )
}

/** The figures of the day so far; where nothing was earned there is no amount to tell. */
export function useTodaysWork() {
  const money = useMoney()
  const orders = useAppSelector(({ realmReducer }) => realmReducer.orderList)
  const bills = useAppSelector(({ realmReducer }) => realmReducer.orderBillingList)
  // Reckoned again when one of the two lists is replaced, not on each render of a caller.
  const work = useMemo(() => todaysWork(orders, bills), [orders, bills])
  return { ...work, earnedText: work.earned ? money(work.earned) : '' }
}

/**
 * CellProps takes its look names from these keys, so a new kind of tile needs its colours here
 * first.
 */
const looks = {
  orders: { fill: Colors.orderCompleteBgColor, ink: Colors.orderCompleteTextColor },
  revenue: { fill: Colors.revenueEarnedBgColor, ink: Colors.revenueEarnedTextColor },
  adoption: { fill: Colors.starReviwBgColor, ink: Colors.starReviewTextColor },
}

interface CellProps {
  look: keyof typeof looks
  value: string | number
  heading: string
}

function AchievementsRowCell({ look, value, heading }: CellProps) {
  const { fill, ink } = looks[look]
  return (
    <View style={[styles.tile, { backgroundColor: fill }]}>
      <Figure size={24} align="center" style={{ color: ink }}>
        {String(value)}
      </Figure>
      <MyAppText center size={16}>
        {heading}
      </MyAppText>
    </View>
  )
}

/**
 * Hands the bare number to MyAppText with its money flag, whereas the revenue tile is given text
 * that useMoney has already formatted.
 */
function AchievementsInfoCell({ heading, subHeading, value }: { heading: string; subHeading: string; value: number }) {
  return (
    <Row gap={12} style={styles.extra}>
      <Column grow gap={4}>
        <MyAppText size={20} weight="medium" tone="ink">
          {heading}
        </MyAppText>
        <MyAppText size={14} tone="quiet">
          {subHeading}
        </MyAppText>
      </Column>
      <MyAppText money size={20} weight="bold" tone="ink">
        {value}
      </MyAppText>
    </Row>
  )
}

/**
 * back is taken out of the flow, so the trophy and the heading stay centred across the full width.
 */
const styles = StyleSheet.create({
  card: { padding: u(isTablet ? 32 : 16) },
  head: { alignItems: 'center', paddingBottom: u(12) },
  back: { position: 'absolute', top: 0, left: 0, borderRadius: 999, backgroundColor: Colors.mist },
  tile: { minHeight: u(isTablet ? 170 : 80), justifyContent: 'center', padding: u(8), borderRadius: u(8) },
  extra: { padding: u(16), borderWidth: 1, borderRadius: u(8), borderColor: Colors.line },
})
