import { Bike } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors, u } from '../../common/theme'
import { Button, Column, CustomToast, gutter, Icon, MyAppText, Popup, PopupHeading, useString } from '../../ui'
import type { ImportOutcome } from './requestImport'
import { useImport } from './useImport'

/** Fetches every new order from a delivery platform, says what came of it, and closes. */
export function FoodPandaLoading() {
  const string = useString()
  const { platform, ask, closeAfter, closeSyncPopups, createManuallyHandler } = useImport()
  const { name, color } = platform
  const [outcome, setOutcome] = useState<ImportOutcome | null>(null)
  const fetchOrders = useEffectEvent(() =>
    ask()
      .then(setOutcome)
      .then(() => closeAfter(3000)),
  )
  useEffect(() => void fetchOrders(), [])

  const toast = outcome && (
    <CustomToast
      visible
      setVisible={() => setOutcome(null)}
      duration={10_000}
      title={outcome.isAccepted ? outcome.message : string('noNewOrder', { name })}
      icon={outcome.isAccepted ? 'done' : 'alert'}
      style={[styles.toast, outcome.isAccepted && styles.accepted]}
    />
  )
  return (
    <Popup onClose={closeSyncPopups} top={toast}>
      <Column gap={12} style={styles.body}>
        <View role="progressbar" aria-label={name} style={styles.spinner}>
          <View style={[styles.ring, { borderTopColor: color }]} />
          <Icon name={Bike} size={u(52)} color={color} />
        </View>
        <PopupHeading>{string('createNewOrder')}</PopupHeading>
        <MyAppText center size={16} tone="quiet">
          {string('foodPandaLoading', { name })}
        </MyAppText>
        <MyAppText center size={16} weight="medium" tone="ink" style={styles.wayOut}>
          {string('tooMuchTime')}
        </MyAppText>
        <Button kind="outline" title={string('createManually')} onPress={createManuallyHandler} style={styles.button} />
      </Column>
    </Popup>
  )
}

/** Turned by the browser itself, however busy the app is. */
const turning: object = {
  animationKeyframes: [{ from: { transform: 'rotate(0deg)' }, to: { transform: 'rotate(360deg)' } }],
  animationDuration: '1500ms',
  animationTimingFunction: 'linear',
  animationIterationCount: 'infinite',
}

const styles = StyleSheet.create({
  body: { minHeight: u(455), alignItems: 'center', justifyContent: 'center', padding: gutter },
  spinner: { width: u(120), height: u(120), alignItems: 'center', justifyContent: 'center', marginBottom: u(12) },
  ring: { position: 'absolute', inset: 0, borderWidth: u(6), borderRadius: 999, borderColor: Colors.line, ...turning },
  wayOut: { marginTop: u(12) },
  button: { minWidth: u(222) },
  toast: { position: 'fixed', top: '10%' } as object,
  accepted: { backgroundColor: Colors.greenInk },
})
