/*
 * Shows the page for the coming insights and lets the restaurant say that it wants them. The
 * button posts the interest and then has the campaign list fetched again. The thanks come when
 * that list holds the campaign as Interested, not with the reply to the post, so the list in the
 * store decides what is seen.
 */
import { ChartNoAxesCombined, Sparkles } from 'lucide-react'
import { useEffect, useState } from 'react'
import { ScrollView, StyleSheet } from 'react-native'
import { JITSU_EVENTS, jitsuEvent } from '../../analytics'
import { AppConstants } from '../../common/appConstants'
import { campaignAt, CampaignStatus } from '../../common/campaign'
import { Colors, Styles, touch, u } from '../../common/theme'
import { useSyncProfile } from '../../database'
import { useBackPress } from '../../platform/backPress'
import { showSection, useActions, useAppSelector, useAppStore } from '../../store'
import { Button, Column, gutter, Icon, MyAppText, Row, useString } from '../../ui'
import { campaignInterest } from './campaignInterest'

/** Announces the insights that are to come, and asks whether the restaurant wants them. */
export function AIScreen() {
  const string = useString()
  const store = useAppStore()
  const { user_id } = useSyncProfile()
  // The restaurant's id is read from the store when the effect runs, not selected. A new
  // restaurant record therefore doesn't send the event a second time, whereas another user_id
  // does.
  useEffect(() => {
    const restaurant_id = store.getState().realmReducer.restaurantDetail?.id
    jitsuEvent(JITSU_EVENTS.AI_TAB_OPENED, { restaurant_id, user_id })
  }, [store, user_id])
  useBackPress(() => {
    showSection(store.dispatch, AppConstants.DASHBOARD)
    return true
  })

  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.around}>
      <Column style={[Styles.card, styles.card]}>
        <Row style={styles.picture}>
          <Icon name={ChartNoAxesCombined} size={u(96)} color={Colors.white} />
          <Icon name={Sparkles} size={u(40)} color={Colors.CampaignIamInterestedBgColor} style={styles.sparkles} />
        </Row>
        <Column gap={12} style={styles.words}>
          <MyAppText role="heading" center size={24} weight="bold" tone="ink">
            {string('aiPoweredInsightsComingSoon')}
          </MyAppText>
          <MyAppText center size={16} tone="quiet">
            {string('getReadyForGrowth')}
          </MyAppText>
          <Interest />
        </Column>
      </Column>
    </ScrollView>
  )
}

/**
 * Shows either the button or the thanks, by the status of the campaign at the position
 * kAITabCampaign. An absent campaign counts as not yet interested, so the button stands then too.
 */
function Interest() {
  const string = useString()
  const { setRefetchActiveCampaignList } = useActions()
  const listed = useAppSelector(({ user }) => campaignAt(AppConstants.kAITabCampaign, user.activeCampaignsList))
  // Keeps the last campaign that was found, so that a list without it doesn't turn the thanks back
  // into a button.
  const [campaign, hold] = useState(listed)
  // Setting state during render makes React render again at once with the newer campaign. The
  // comparison ends this: in the next pass both are the same object.
  if (listed && listed !== campaign) hold(listed)
  const [isAsking, setAsking] = useState(false)

  const ask = async () => {
    setAsking(true)
    // A refusal refetches as well, because the server did answer. No try is needed around the
    // call: campaignInterest turns a failed request into 'failed', so the button stops being busy
    // in that case too.
    if ((await campaignInterest(campaign)) !== 'failed') setRefetchActiveCampaignList()
    setAsking(false)
  }
  if (campaign?.status !== CampaignStatus.Interested) {
    return <Button title={string('iAmInterested')} busy={isAsking} onPress={() => void ask()} style={styles.answer} />
  }
  return (
    <Row role="status" gap={8} style={styles.answer}>
      <Icon name="done" size={u(24)} color={Colors.greenInk} />
      <MyAppText size={18} weight="medium" tone="green">
        {string('gladYou')}
      </MyAppText>
    </Row>
  )
}

/**
 * The button and the thanks share the style `answer`, and with it the least height and the margin,
 * so the card keeps its shape when one takes the other's place.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.blueTint },
  around: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: gutter },
  card: { width: u(508), maxWidth: '100%', overflow: 'hidden' },
  picture: { height: u(184), justifyContent: 'center', backgroundColor: Colors.primaryBlue },
  sparkles: { marginBottom: u(72), marginRight: -u(24) },
  words: { padding: gutter },
  answer: { minHeight: touch(48), justifyContent: 'center', marginTop: u(8) },
})
