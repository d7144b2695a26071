/*
 * Runs the page as a whole screen, with the update notice and the log-out loader beside it. As no
 * home screen surrounds it, it watches the network itself and puts the result in the store, where
 * the bridge looks before it starts a request.
 */
import { useEffect } from 'react'
import { View } from 'react-native'
import { AppUpdate } from '../access/AppUpdate'
import { Colors, Styles } from '../common/theme'
import { useBackPress } from '../platform/backPress'
import { watchNetwork } from '../platform/network'
import { useActions, type PropsOf } from '../store'
import { Loader } from '../ui'
import { PageView } from './PageView'
import { useHostedPage } from './useHostedPage'
import { createStandAloneHost } from './webMode/standAloneHost'

/** The first screen of a restaurant that works in web mode: the back office is all that staff see. */
export function WebViewScreenOnline(props: PropsOf<'WebViewScreenOnline'>) {
  // It starts out busy, and the load events of the frame take the spinner away.
  const { page, covers } = useHostedPage(
    () => createStandAloneHost(props.componentId),
    { ...props, isUsable: (session) => session.loggedInToken !== undefined },
    { isBusy: true },
  )
  const { checkInternet } = useActions()
  // The effect returns what `watchNetwork` returns, so the watch ends with the screen. A
  // connection without reachable internet doesn't count as online.
  useEffect(() => watchNetwork((net) => checkInternet(net.isConnected && net.isInternetReachable)), [checkInternet])
  useBackPress(page.frame.goBack)

  // The error cover goes first, so that staff see the page load again; another failure brings it
  // back.
  const reloadWebView = () => {
    page.show({ hasLoadError: false })
    page.frame.reload()
  }
  return (
    <View testID="webViewContainer" style={Styles.containerWhiteBg}>
      <PageView frame={page.frame} covers={covers} reloadWebView={reloadWebView} />
      <AppUpdate />
      <Loader showLoader={covers.isLoggingOut} bgColor={Colors.white} />
    </View>
  )
}
