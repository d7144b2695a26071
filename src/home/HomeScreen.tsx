/*
 * Lays out the screen of a logged-in session: the side menu, the content beside it, and the host
 * of the popups. The session arrives as JSON text; it is parsed here for the services and the
 * database component, while the web view gets the text as it came. Which part of the content is
 * seen follows from one selector on the store.
 */
import { useMemo } from 'react'
import { StyleSheet, View } from 'react-native'
import { isTablet, Styles } from '../common/theme'
import { DashboardScreen } from '../dashboard/DashboardScreen'
import { useLeftCart } from '../ordering/creation/leftCart'
import { PopupHost } from '../shared/PopupHost'
import { StaffScreen } from '../shared/StaffScreen'
import { useAppSelector, type PropsOf, type StoredSession } from '../store'
import { selectHomeContent } from '../store/selectors/home'
import { ScreenBoundary } from '../ui/ScreenBoundary'
import { WebViewScreen } from '../webhost/WebViewScreen'
import { AIScreen } from './campaigns/AIScreen'
import { CampaignAdvertismentBanner } from './campaigns/CampaignAdvertismentBanner'
import { Database } from './Database'
import { InfoBanner } from './notices/InfoBanner'
import { popups } from './popups'
import { SectionBar } from './sideMenu/SectionBar'
import { SideMenu } from './sideMenu/SideMenu'
import { useHomeServices } from './useHomeServices'

/** The frame that staff work in. Everything in database mode runs while this screen is at the root. */
export function HomeScreen(props: PropsOf<'HomeScreen'>) {
  // JSON.parse builds a new object at each call. The memo keeps the same one while the text is the
  // same, so that effects and callbacks that depend on the session don't start again with each
  // render.
  const session: StoredSession = useMemo(() => JSON.parse(props.loggedInData), [props.loggedInData])
  useHomeServices(session, props.countryLng)
  useLeftCart()

  return (
    <StaffScreen>
      <Database session={session} />
      <View style={styles.row}>
        <SideMenu />
        <Content {...props} />
      </View>
      <PopupHost popups={popups} />
    </StaffScreen>
  )
}

/** The desk and the back office's page both go on working while the other is shown. */
function Content({ loggedInData, countryLng }: PropsOf<'HomeScreen'>) {
  // Another value than 'desk' hides the dashboard by style alone: it stays mounted and keeps its
  // state. The insights page is mounted anew at each visit, and so reports each opening.
  const shown = useAppSelector(selectHomeContent)
  return (
    <View style={styles.content}>
      <InfoBanner />
      {!isTablet && shown !== 'desk' && <SectionBar />}
      <View style={shown === 'desk' ? Styles.grow : styles.away}>
        <ScreenBoundary>
          <DashboardScreen banner={banner} />
        </ScreenBoundary>
      </View>
      {shown === 'insights' && <AIScreen />}
      <WebViewScreen loggedInData={loggedInData} countryLng={countryLng} />
    </View>
  )
}

/**
 * Made once, outside the component, so that DashboardScreen gets the same element at each render
 * and React can leave the banner alone when nothing in it has changed.
 */
const banner = <CampaignAdvertismentBanner />

const styles = StyleSheet.create({
  row: { flex: 1, flexDirection: 'row' },
  content: { flex: 1, minWidth: 0 },
  away: { display: 'none' },
})
