/*
 * Shows the embedded page as one of the contents of the home screen and keeps it mounted while
 * another content is shown. The store decides whether it is visible and whether the network is
 * there; the hosted page supplies the frame and the other covers.
 */
import { StyleSheet, View } from 'react-native'
import { AppConstants } from '../common/appConstants'
import { Styles } from '../common/theme'
import { useBackPress } from '../platform/backPress'
import { showSection, useAppSelector, type Screens } from '../store'
import { selectHomeContent } from '../store/selectors/home'
import { createEmbeddedHost } from './embeddedHost'
import { PageView } from './PageView'
import { useHostedPage } from './useHostedPage'

/** The back office inside the home screen. Hidden, it goes on running: it rings for orders and ends every log-out. */
export function WebViewScreen({ loggedInData, countryLng }: Screens['WebViewScreen']) {
  const { page, covers } = useHostedPage(createEmbeddedHost, {
    loggedInData,
    countryLng,
    // Both tokens must be there; a session with only one of them doesn't count as usable.
    isUsable: (session) => Boolean(session.loggedInToken && session.loggedInRealmToken),
  })
  // Visibility also switches the back handler, so a hidden page doesn't take the press from the
  // screen in front.
  const isShown = useAppSelector((state) => selectHomeContent(state) === 'page')
  const isOnline = useAppSelector(({ user }) => user.netStatus)
  useBackPress(() => {
    // With no page left to go back to, the press leads to the dashboard. It counts as handled
    // either way.
    if (!page.frame.goBack()) showSection(page.store.dispatch, AppConstants.DASHBOARD)
    return true
  }, isShown)

  return (
    <View style={isShown ? Styles.containerWhiteBg : styles.hidden}>
      <PageView
        frame={page.frame}
        covers={{ ...covers, hasLoadError: covers.hasLoadError || !isOnline }}
        reloadWebView={page.frame.reload}
      />
    </View>
  )
}

const styles = StyleSheet.create({ hidden: { display: 'none' } })
