/*
 * Shows the tax announcement above the content when country, settings, the store's flag and the
 * day noted in storage all allow it. Closing notes today in storage, which holds for later starts
 * on that day, and then clears the store's flag and the value held here, which takes the band away
 * now. The details open in a popup of their own through a flag in the store.
 */
import { Landmark } from 'lucide-react'
import { useEffect, useState } from 'react'
import { StyleSheet } from 'react-native'
import { log } from '../../common/log'
import { Colors, isTablet, Styles, u } from '../../common/theme'
import { reportFailure } from '../../platform/reportFailure'
import { storage } from '../../platform/storage'
import { selectActiveIndex } from '../../shared/sideMenuEntries'
import { ActionTypes, useAppDispatch, useAppSelector, type RootState } from '../../store'
import { setPopupVisible, type PopupFlag } from '../../store/popup'
import { selectCountry, selectGlobalSettings } from '../../store/selectors/restaurant'
import { Button, Icon, MyAppText, Row, ToolButton, useString } from '../../ui'
import { todayText } from './dayText'
import { useStill } from './useStill'

/** Tells of Malaysia's new tax rate, until it is closed for the day. Behind a popup it keeps its place. */
export function InfoBanner() {
  const string = useString()
  const dispatch = useAppDispatch()
  const isNotClosedToday = useDayCheck()
  // The selector gives a yes or no, so moving between two sections that both show the band causes
  // no render by itself.
  const isInItsSection = useAppSelector((state) => sections.includes(selectActiveIndex(state)))
  const [isDue, setDue] = useStill(useAppSelector(isAnnounced) && isNotClosedToday, !isInItsSection)
  // With no banner due the popups aren't looked at. A covered band is made invisible, not removed,
  // so the content below doesn't jump when a popup opens or closes.
  const isCovered = useAppSelector(({ popup }) => isDue && popupsOverIt.some((flag) => popup[flag]))
  if (!isDue || !isInItsSection) return null

  const close = async () => {
    // The day is written first. If that fails, the lines below don't run: the band stays, and the
    // button's handler reports the failure.
    await storage.set('lastShownDate', todayText())
    dispatch({ type: ActionTypes.SET_SHOW_INFO_BANNER, payload: false })
    setDue(false)
  }
  return (
    <Row gap={isTablet ? 16 : 0} style={[styles.banner, isCovered && styles.unseen]}>
      {isTablet && <Icon name={Landmark} size={u(36)} color={Colors.white} />}
      <MyAppText size={isTablet ? 16 : 12} weight="bold" tone="white" style={Styles.grow}>
        {string('serviceTaxInfoMsg')}
      </MyAppText>
      <Button
        kind="link"
        title={string('viewDetails')}
        color={Colors.white}
        textStyle={styles.link}
        onPress={() => dispatch(setPopupVisible('infoBannerViewDetailVisible', true))}
      />
      <ToolButton
        icon="close"
        label={string('close')}
        color={Colors.white}
        onPress={() => close().catch((error: unknown) => reportFailure('The tax banner could not be closed', error))}
      />
    </Row>
  )
}

/** The order desk and the tables. */
const sections = [0, 3]

/**
 * Missing settings count as switched off; Boolean also turns the setting's raw value into the yes
 * or no that is returned.
 */
function isAnnounced(state: RootState): boolean {
  const isSwitchedOn = Boolean(selectGlobalSettings(state)?.show_info_banner)
  return selectCountry(state) === 'MY' && isSwitchedOn && state.user.showInfoBanner
}

/** Asked once: a banner that was closed comes back with the first start on another day. */
function useDayCheck(): boolean {
  // Starts as false, so that a band closed earlier today doesn't flash up before storage has
  // answered.
  const [isNotClosedToday, setNotClosedToday] = useState(false)
  useEffect(() => {
    // If storage can't be read, the answer stays false: the failure is logged and the band isn't
    // shown in this run.
    checkInfoBannerShownToday().then(setNotClosedToday, (error: unknown) => log('Error checking banner status:', error))
  }, [])
  return isNotClosedToday
}

/**
 * With "Fri Mar 01 2024" stored, the answer is false on that day and true on "Sat Mar 02 2024".
 * Where nothing was stored, it is true as well.
 */
const checkInfoBannerShownToday = async () => (await storage.get('lastShownDate')) !== todayText()

// oxfmt-ignore
const popupsOverIt: readonly PopupFlag[] = [
  'infoBannerViewDetailVisible', 'campaignVisible', 'campaignInterestSuccessVisible', 'authenticationVisible',
  'selectOrderTypeVisible', 'tableSelectionModalVisible', 'editPaxVisible', 'dynamicQRVisible',
  'voidItemVisible', 'unvoidItemVisible', 'refundVisible',
  'emailPopupVisible', 'billCounterAlertVisible', 'paymentStatusDetailPopupVisible',
  'cashDrawerVisible', 'cashInVisible', 'cashOutVisible', 'drawerKickVisible',
  'openCashierVisible', 'openCashierMainVisible', 'closeCashierVisible', 'closeCashierMainVisible',
  'closeCashierManagerVisible', 'closeCashierTallyVisible', 'closeCashierPrintVisible',
  'orderPrintingStatusVisible', 'printersConnectedVisible', 'delayPrintEventListVisible',
  'printStatusListVisible',
]

/**
 * React Native's style types don't know `visibility`, hence the cast. Unlike `display: 'none'`, it
 * hides the band and keeps its space.
 */
const styles = StyleSheet.create({
  banner: { minHeight: u(72), paddingLeft: u(isTablet ? 24 : 12), paddingRight: u(4), backgroundColor: '#F44141' },
  unseen: { visibility: 'hidden' } as object,
  link: { fontSize: u(isTablet ? 16 : 14), textDecorationLine: 'underline' },
})
