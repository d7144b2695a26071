/*
 * Draws a campaign's advertisement and, as a popup of its own, the thanks for the interest. The
 * advertisement's button closes it, posts the interest where the campaign asks for that, and lets
 * the outcome set the banner and open the thanks. The two popups meet only through flags in the
 * store, so the second can open after the first has gone.
 */
import { Image, StyleSheet, View } from 'react-native'
import { Colors, font, u } from '../../common/theme'
import { pictureAddress } from '../../platform/images'
import { ActionTypes, useAppDispatch, useAppSelector } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Button, Popup, Question, useString } from '../../ui'
import { campaignInterest } from './campaignInterest'
import { useVariant } from './useVariant'

/** A campaign's picture and its one button. Nobody waits for the server: the thanks come when it has answered. */
export function CampaignAdvertisementPopup() {
  const variant = useVariant()
  const dispatch = useAppDispatch()
  const campaign = useAppSelector(({ user }) => user.activeCampaign)
  const advertisement = campaign.secondScreenParameters
  const uri = pictureAddress(variant(advertisement, 'mainAdvertisementImage'))
  const close = () => dispatch(setPopupVisible('campaignVisible', false))

  // The store's dispatch isn't bound to this popup, so the steps after the await still work once
  // it is closed.
  const iAmInterestedHandler = async () => {
    close()
    // An absent flag counts as no: the button then does nothing but close.
    if (advertisement?.isFeedbackCallToActionTextActionable !== true) return
    const outcome = await campaignInterest(campaign)
    if (outcome === 'failed') return
    // 'noted' gives false and takes the banner away, 'refused' gives true and leaves it up. After
    // 'failed' the banner stays as it was.
    dispatch({ type: ActionTypes.SET_SHOW_CAMPAIGN_ADVERTISEMENT_BANNER, payload: outcome === 'refused' })
    if (outcome === 'noted') dispatch(setPopupVisible('campaignInterestSuccessVisible', true))
  }
  return (
    <Popup width={600} onClose={close}>
      <View style={styles.card}>
        <Image source={{ uri }} style={StyleSheet.absoluteFill} />
        <Button
          title={variant(advertisement, 'feedbackCallToActionText')}
          color={Colors.ink}
          onPress={() => void iAmInterestedHandler()}
          style={styles.button}
          textStyle={[font.bold, styles.title]}
        />
      </View>
    </Popup>
  )
}

export function CampaignInterestSuccessPopup() {
  const string = useString()
  const dispatch = useAppDispatch()
  const close = () => dispatch(setPopupVisible('campaignInterestSuccessVisible', false))
  // One translation holds both parts, divided by a line break and a space: "Thanks\n We will call"
  // gives "Thanks" and "We will call". Without exactly that divider the whole becomes the heading
  // and the text is undefined.
  const [heading, text] = string('interestNotedMsg').split('\n ')
  return (
    <Question
      band
      icon="done"
      tone="green"
      heading={heading}
      text={text}
      onClose={close}
      footer={<Button main grow title={string('okayGotIt')} onPress={close} />}
    />
  )
}

const yellow = Colors.CampaignIamInterestedBgColor

/**
 * The height follows the width, 580 for a card 600 wide, so the picture behind the button keeps
 * its proportions on narrow screens.
 */
const styles = StyleSheet.create({
  card: { aspectRatio: 600 / 580, alignItems: 'center', justifyContent: 'flex-end', padding: u(28) },
  button: { minWidth: u(238), borderColor: yellow, backgroundColor: yellow },
  title: { fontSize: u(20), lineHeight: u(24) },
})
