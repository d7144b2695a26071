/*
 * Lays a notice with a picture, two texts and a retry button over the whole of its parent. It
 * keeps no state: the caller shows and hides it, and a press on the button only calls
 * `reloadWebView`, so the notice stays until the caller clears the flag.
 */
import { StyleSheet } from 'react-native'
import { Colors, u } from '../common/theme'
import { Button, Column, Icon, MyAppText, useString } from '../ui'

interface NoInternetUIProps {
  showNoInternetUI: boolean
  reloadWebView(): void
}

/** Covers a page that can't be shown for want of a network. */
export function NoInternetUI({ showNoInternetUI, reloadWebView }: NoInternetUIProps) {
  const string = useString()
  // Comes after `useString`, because hooks have to run in the same order on every draw.
  if (!showNoInternetUI) return null
  return (
    <Column gap={8} style={styles.field}>
      <Icon name="offline" size={u(96)} color={Colors.hint} style={styles.picture} />
      <MyAppText role="heading" center size={20} weight="medium" tone="ink">
        {string('noInternetConnection')}
      </MyAppText>
      <MyAppText center size={16} tone="quiet">
        {string('noInternetConnectionSubText')}
      </MyAppText>
      <Button title={string('retry')} onPress={() => reloadWebView()} style={styles.retry} />
    </Column>
  )
}

const styles = StyleSheet.create({
  field: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    padding: u(16),
    backgroundColor: Colors.white,
  },
  picture: { marginBottom: u(16) },
  retry: { width: u(274), marginTop: u(24) },
})
