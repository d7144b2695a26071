/*
 * Draws the back-office page together with whatever lies over it, and keeps no state of its own.
 * The covers come in as props, and a press on retry goes out through `reloadWebView`, so each host
 * decides what a retry does. Inside the column the page comes first and the covers after it, so
 * that they lie on top.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native'
import { Colors, Shadows, u } from '../common/theme'
import type { PageFrame } from '../platform/pageFrame'
import { PageFrameView } from '../platform/WebFrame'
import { Column, MyAppText, useString } from '../ui'
import type { Covers } from './hostedPage'
import { NoInternetUI } from './NoInternetUI'
import { OfflineOnlineBanner } from './OfflineOnlineBanner'

interface PageViewProps {
  frame: PageFrame
  /**
   * `isLoggingOut` isn't read here: the stand-alone screen draws its own loader for it.
   */
  covers: Covers
  reloadWebView(): void
}

/** The page and what may lie over it, the same in both hosts. */
export function PageView({ frame, covers: { isBusy, isPrinting, hasLoadError }, reloadWebView }: PageViewProps) {
  const string = useString()
  return (
    <>
      <OfflineOnlineBanner />
      <Column grow>
        <PageFrameView frame={frame} title={string('backOffice')} />
        {(isBusy || isPrinting) && <Spinner text={isPrinting ? string('printing') : undefined} />}
        <NoInternetUI showNoInternetUI={hasLoadError} reloadWebView={reloadWebView} />
      </Column>
    </>
  )
}

/** Takes the touches meant for the page. Most waits are a blink, so it doesn't darken it. */
function Spinner({ text }: { text?: string }) {
  // Only printing has a text; any other wait shows the bare indicator.
  return (
    <View style={styles.layer}>
      <Column gap={12} style={styles.card}>
        <ActivityIndicator size="large" color={Colors.primaryBlue} />
        {text && (
          <MyAppText size={16} weight="medium">
            {text}
          </MyAppText>
        )}
      </Column>
    </View>
  )
}

/**
 * The absolute fill takes the layer out of the layout, so the page keeps its size while the
 * spinner comes and goes.
 */
const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  card: { padding: u(24), borderRadius: u(8), backgroundColor: Colors.white, boxShadow: Shadows.over },
})
