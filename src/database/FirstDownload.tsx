/*
 * Shows how far the first sync has come, from the store's progress, and offers logging out or a
 * restart for as long as that is exactly zero.
 */
import { StyleSheet, View } from 'react-native'
import { Colors, h, m, v } from '../common/theme'
import { restartApp } from '../platform/window'
import { useAppSelector } from '../store'
import { CustomButton, MyAppText, useString } from '../ui'
import { removeAsyncAndRestart } from './recovery'
import { realmLogout } from './syncUser'

/** A new device waits here for the restaurant's data, and can turn back when there is no way to it. */
export function FirstDownload() {
  const string = useString()
  const progress = useAppSelector(({ dashboard }) => dashboard.syncProgress)
  // Progress is a fraction: 0.456 is drawn as 46%. The hint and buttons below test the unrounded
  // value, so at 0.004 the bar reads 0% but they are already gone.
  const percent = Math.round(progress * 100)
  return (
    <View style={styles.page}>
      <MyAppText style={styles.title}>{string('fetchingRestaurant')}</MyAppText>
      <View role="progressbar" aria-valuenow={percent} style={styles.track}>
        <View style={[styles.fill, { width: `${percent}%` }]} />
      </View>
      {progress === 0 && (
        <>
          <MyAppText style={styles.hint}>{string('fetchingNeedsNetwork')}</MyAppText>
          <View style={styles.buttons}>
            <CustomButton title={string('logout')} type="grey" width={160} onPress={logOut} />
            <CustomButton title={string('retry')} width={160} onPress={restartApp} />
          </View>
        </>
      )}
    </View>
  )
}

/**
 * The order matters: the restart comes last, after the logout has finished, and isn't reached if
 * the logout fails.
 */
async function logOut(): Promise<void> {
  await realmLogout()
  await removeAsyncAndRestart()
}

/**
 * The track clips its fill, so the rounded ends hold even when the fill is only a few percent
 * wide.
 */
const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: v(24), padding: h(24), backgroundColor: Colors.white },
  title: { fontSize: m(20) },
  track: {
    width: h(500), maxWidth: '100%', height: v(20), overflow: 'hidden', borderRadius: m(12),
    backgroundColor: Colors.progressUnfilledColor,
  },
  fill: { height: '100%', borderRadius: m(12), backgroundColor: Colors.greenColor },
  hint: { maxWidth: h(500), fontSize: m(15), textAlign: 'center' },
  buttons: { flexDirection: 'row', gap: h(16) },
})
