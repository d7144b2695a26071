/*
 * Explains the change of the tax rate in a popup: the old and the new rate as a picture, the
 * announcement in words, a link to the government's site and the address for support. It keeps no
 * state of its own. The banner opens it by the flag infoBannerViewDetailVisible, and closing
 * clears that flag.
 */
import { Landmark } from 'lucide-react'
import { Linking, StyleSheet, View } from 'react-native'
import { Config } from '../../common/config'
import { Colors, isTablet, Styles, u } from '../../common/theme'
import { reportFailure } from '../../platform/reportFailure'
import { useAppDispatch } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Button, Column, Disc, gutter, Icon, MyAppText, Popup, Row, useString } from '../../ui'

/** The change of the tax rate, where to read more of it, and whom to ask. */
export function InfoBannerDetailPopup() {
  const string = useString()
  const dispatch = useAppDispatch()
  // The rates are written out here, while the sentence under them comes from the translations, so
  // both must tell of the same change. The picture is hidden from screen readers, which get the
  // sentence instead. JSX drops the line breaks around the support address, so the spaces beside
  // it have to come from the strings.
  return (
    <Popup width={690} onClose={() => dispatch(setPopupVisible('infoBannerViewDetailVisible', false))}>
      <Column gap={8} style={styles.panel}>
        <Column gap={16} style={[Styles.card, styles.picture]}>
          <Disc icon={Landmark} />
          <Row gap={20} aria-hidden>
            <MyAppText size={48} weight="medium" tone="quiet">
              6%
            </MyAppText>
            <Icon name="forward" size={u(40)} color={Colors.darkGray} />
            <MyAppText size={64} weight="bold" tone="ink">
              8%
            </MyAppText>
          </Row>
          <MyAppText center size={18} weight="medium" tone="ink">
            {string('serviceTaxInfoMsg')}
          </MyAppText>
        </Column>
        <View style={styles.line}>
          <MyAppText center size={16}>
            {string('getMoreInfoFromGovtSite')}
          </MyAppText>
          <Button
            kind="link"
            role="link"
            title={string('govtSite')}
            onPress={openSite}
            textStyle={styles.link}
            style={styles.tight}
          />
        </View>
        <MyAppText center size={16}>
          {string('corvanaSupportInfoOne')}
          <MyAppText size={16} weight="bold">
            {string('supportEmailId')}
          </MyAppText>
          {string('corvanaSupportInfoTwo')}
        </MyAppText>
      </Column>
    </Popup>
  )
}

/**
 * Needs nothing from the component and so stands outside it. openURL gives a promise that rejects
 * when the address can't be opened; the catch reports that instead of leaving it unhandled.
 */
function openSite(): void {
  Linking.openURL(Config.taxInfoSite).catch((error: unknown) => reportFailure('The tax site did not open', error))
}

/**
 * The sentence and its link may wrap, so the link moves to the next line on a narrow screen.
 * `tight` takes away the button's side padding, so that the link lines up with the words.
 */
const styles = StyleSheet.create({
  panel: { padding: gutter, paddingTop: u(62), paddingBottom: u(32), backgroundColor: Colors.infoBannerBgColor },
  picture: { alignItems: 'center', padding: u(isTablet ? 40 : 16) },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'center' },
  link: { textDecorationLine: 'underline' },
  tight: { paddingHorizontal: 0 },
})
