/*
 * Shows a bar while the store says offline and keeps it for three seconds after the network
 * returns.
 */
import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { u } from '../common/theme'
import { useAppSelector } from '../store'
import { MyAppText, useDelay, useString } from '../ui'

const backOnlineFor = 3000

/** Says that the device is offline and, for a moment, that it is back. */
export function OfflineOnlineBanner() {
  const string = useString()
  const isOnline = useAppSelector(({ user }) => user.netStatus)
  // Starts false, so an app that starts online shows no "back online".
  const [isShown, setIsShown] = useState(false)
  // Set while drawing, so React draws again at once; the test of `isShown` keeps that from
  // repeating.
  if (!isOnline && !isShown) setIsShown(true)
  // Going offline again within the three seconds passes null, which calls the hiding off.
  useDelay(isOnline && isShown ? backOnlineFor : null, () => setIsShown(false))

  if (!isShown) return null
  return (
    <View role="status" style={[styles.bar, isOnline ? styles.online : styles.offline]}>
      <MyAppText center size={16} weight="medium" tone="white">
        {string(isOnline ? 'backOnline' : 'currentlyOffline')}
      </MyAppText>
    </View>
  )
}

const styles = StyleSheet.create({
  bar: { height: u(44), justifyContent: 'center' },
  offline: { backgroundColor: '#F44141' },
  online: { backgroundColor: '#62C316' },
})
