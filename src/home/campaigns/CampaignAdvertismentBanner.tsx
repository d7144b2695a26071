/*
 * Draws the active campaign's band while the store says that it is due. The campaign itself brings
 * the colour, the texts and the switches for its two buttons. One button opens the advertisement
 * through a popup flag; the cross notes the closing in storage, clears the store's flag and drops
 * the campaign held here. The note in storage counts when campaigns are fetched again.
 */
import { Image, StyleSheet } from 'react-native'
import { Colors, isTablet, u } from '../../common/theme'
import { pictureAddress } from '../../platform/images'
import { reportFailure } from '../../platform/reportFailure'
import { ActionTypes, useAppDispatch, useAppSelector } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Button, Column, Row, TextParser, ToolButton, useString } from '../../ui'
import { useStill } from '../notices/useStill'
import { noteBannerClosed } from './bannerRule'
import { useVariant } from './useVariant'

/** A campaign's band over the order desk. */
export function CampaignAdvertismentBanner() {
  const string = useString()
  const variant = useVariant()
  const dispatch = useAppDispatch()
  // Null stands for "not due", so one value tells both whether to show a band and whose. While
  // none is due, a change of the active campaign causes no render here.
  const due = useAppSelector(({ user }) => (user.isShowCampaignAdvertisementBanner ? user.activeCampaign : null))
  const [campaign, setCampaign] = useStill(
    due,
    useAppSelector(({ popup }) => popup.campaignInterestSuccessVisible),
  )
  const band = campaign?.firstScreenParameters
  // This return has to stay below the hooks, which React needs in the same order at each render.
  if (!band) return null

  // The note isn't waited for, so the band goes at once even if storage is slow. If writing the
  // day fails, that is reported, and a later fetch may bring the band back.
  const crossBtnHandler = () => {
    noteBannerClosed().catch((error: unknown) => reportFailure("The campaign's closing could not be noted", error))
    dispatch({ type: ActionTypes.SET_SHOW_CAMPAIGN_ADVERTISEMENT_BANNER, payload: false })
    // The campaign held by useStill is a value of its own beside the store's, so it is cleared as
    // well.
    setCampaign(null)
  }
  return (
    <Row gap={isTablet ? 16 : 4} style={[styles.band, { backgroundColor: band.bandBackgroundColor }]}>
      {Boolean(band.leftLogo) && (
        <Image source={{ uri: pictureAddress(variant(band, 'leftLogo')) }} resizeMode="contain" style={styles.logo} />
      )}
      <Column grow style={styles.words}>
        <TextParser text={variant(band, 'heading')} textStyles={styles.heading} />
        <TextParser text={variant(band, 'subHeading')} textStyles={styles.subHeading} />
      </Column>
      {band.advButtonVisibility && (
        <Button
          kind="outline"
          title={variant(band, 'advButtonText')}
          onPress={() => dispatch(setPopupVisible('campaignVisible', true))}
          style={styles.button}
        />
      )}
      {band.crossButtonVisibility && (
        <ToolButton icon="close" label={string('close')} color={Colors.ink} onPress={crossBtnHandler} />
      )}
    </Row>
  )
}

/**
 * On tablets the button has a least width, on phones a greatest one, which leaves the rest of a
 * narrow band to the words.
 */
const styles = StyleSheet.create({
  band: { minHeight: u(68), paddingLeft: u(isTablet ? 16 : 12), paddingRight: u(isTablet ? 16 : 4) },
  logo: { width: u(isTablet ? 90 : 36), height: u(68) },
  words: { paddingVertical: u(4) },
  heading: { fontSize: u(isTablet ? 24 : 15), color: Colors.ink },
  subHeading: { fontSize: u(isTablet ? 15 : 12), color: Colors.ink },
  button: isTablet ? { minWidth: u(151) } : { maxWidth: u(128), paddingHorizontal: u(8) },
})
