import { useState, type ReactNode } from 'react'
import { Image, StyleSheet, View } from 'react-native'
import { Colors, h, m, v } from '../common/theme'
import { device } from '../platform/device'
import { useWhileShown } from '../platform/shownScreen'
import { every } from '../platform/timers'
import { useAppSelector } from '../store'
import { MyAppText, useString } from '../ui'
import menuArrives from './pictures/menuArrives.svg'
import tableIsLaid from './pictures/tableIsLaid.svg'

const messages = ['SettingUpMenu', 'cleaningTables', 'openingStore', 'checkingCashierReceipt'] as const

/** How far the restaurant's data has come down to this device; `children` stand below. */
export function SyncProgress({ children }: { children?: ReactNode }) {
  const isSynced = useAppSelector(({ realmReducer }) => realmReducer.synced)
  return (
    <View style={styles.page}>
      <View style={styles.card}>
        <Image source={{ uri: isSynced ? tableIsLaid : menuArrives }} style={styles.picture} />
        <SyncProgressBar />
        <SyncProgressMessage />
      </View>
      {children}
    </View>
  )
}

function SyncProgressBar() {
  const progress = useAppSelector(({ dashboard, realmReducer }) => (realmReducer.synced ? 1 : dashboard.syncProgress))
  const percent = Math.round(progress * 100)
  return (
    <View role="progressbar" aria-valuenow={percent} style={styles.track}>
      <View style={[styles.fill, { width: `${percent}%` }]} />
    </View>
  )
}

function SyncProgressMessage() {
  const string = useString()
  const [step, setStep] = useState(0)
  useWhileShown(() => every(1000, () => setStep((current) => (current + 1) % messages.length)))
  return <MyAppText style={styles.message}>{string(messages[step])}</MyAppText>
}

const styles = StyleSheet.create({
  page: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: v(16),
    padding: h(16),
    backgroundColor: Colors.headerFooterBg,
  },
  card: {
    maxWidth: '100%',
    height: v(540),
    alignItems: 'center',
    justifyContent: 'space-evenly',
    paddingHorizontal: h(32),
    borderRadius: m(16),
    backgroundColor: Colors.white,
  },
  picture: { height: device.platform === 'ios' ? v(400) : h(350), maxWidth: '100%', aspectRatio: 490 / 350 },
  track: {
    width: h(500),
    maxWidth: '100%',
    height: v(20),
    overflow: 'hidden',
    borderRadius: m(12),
    backgroundColor: Colors.progressUnfilledColor,
  },
  fill: { height: '100%', borderRadius: m(12), backgroundColor: Colors.greenColor },
  message: { fontSize: m(20) },
})
