/*
 * Shows the progress of the first sync and, until that has begun, a hint with two ways out:
 * logging the device out or restarting the app to try again.
 */
import { StyleSheet, View } from 'react-native'
import { h, m } from '../common/theme'
import { logOutDevice } from '../database'
import { restartApp } from '../platform/window'
import { useAppSelector } from '../store'
import { CustomButton, MyAppText, useString } from '../ui'
import { SyncProgress } from './SyncProgress'

/** A new device waits here for the restaurant's data, and can turn back when there is no way to it. */
export function FirstDownload() {
  const string = useString()
  // Any progress above 0 hides the hint and both buttons, so a download that is under way can't be
  // broken off with them. Back at 0, they return.
  const hasBegun = useAppSelector(({ dashboard }) => dashboard.syncProgress > 0)
  return (
    <SyncProgress>
      {!hasBegun && (
        <>
          <MyAppText style={styles.hint}>{string('fetchingNeedsNetwork')}</MyAppText>
          <View style={styles.buttons}>
            <CustomButton title={string('logout')} type="grey" width={160} onPress={logOutDevice} />
            <CustomButton title={string('retry')} width={160} onPress={restartApp} />
          </View>
        </>
      )}
    </SyncProgress>
  )
}

const styles = StyleSheet.create({
  hint: { maxWidth: h(500), fontSize: m(15), textAlign: 'center' },
  buttons: { flexDirection: 'row', gap: h(16) },
})
