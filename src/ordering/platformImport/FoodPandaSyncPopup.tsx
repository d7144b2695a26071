import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors, u } from '../../common/theme'
import { useAppStore, useAppSelector } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Button, Column, Field, gutter, Icon, MyAppText, Popup, PopupHeading, Row, useString } from '../../ui'
import { PlatformBand } from './PlatformBand'
import { longestCode, prefixOf } from './platforms'
import { useImport } from './useImport'

/** Fetches one order from a delivery platform, as soon as enough of its id is typed. */
export function FoodPandaSyncPopup() {
  const string = useString()
  const store = useAppStore()
  const isOnline = useAppSelector(({ user }) => user.netStatus)
  const { platform, ask, closeAfter, closeSyncPopups, createManuallyHandler } = useImport()
  const [prefix] = useState(() => prefixOf(platform, store.getState().realmReducer.restaurantDetail))
  const [code, setCode] = useState('')
  const [outcome, setOutcome] = useState<'found' | 'notFound' | null>(null)
  const [waitingFor, setWaitingFor] = useState(0)

  const setInputHandler = async (text: string) => {
    const typed = text.slice(0, longestCode(prefix))
    if (typed === code) return
    setCode(typed)
    setOutcome(null)
    if (!platform.isWholeCode(typed)) return
    setWaitingFor((count) => count + 1)
    const { isAccepted } = await ask(`${prefix}-${typed}`)
    setWaitingFor((count) => count - 1)
    // The answer for a code that was only half typed may come after that for the whole one.
    setOutcome((before) => (isAccepted || before === 'found' ? 'found' : 'notFound'))
    if (isAccepted) closeAfter(2000)
  }
  const autoSyncHandler = () => store.dispatch(setPopupVisible('foodPandaLoading', true))

  return (
    <Popup onClose={closeSyncPopups}>
      <PlatformBand platform={platform} warning={!isOnline && string('noInternetFP')} />
      <Column gap={8} style={styles.body}>
        <PopupHeading>{string(platform.heading)}</PopupHeading>
        <MyAppText center size={16} tone="quiet">
          {string(platform.caption)}
        </MyAppText>
        <View style={styles.entry}>
          <Field
            autoFocus
            aria-label={string(platform.caption)}
            unit={`${prefix}-`}
            placeholder="X X X X"
            value={code}
            editable={isOnline}
            loading={waitingFor > 0}
            error={isOnline && outcome === 'notFound' ? string('orderIdNotFound') : null}
            onChangeText={(text) => void setInputHandler(text)}
            style={!isOnline && styles.off}
          />
          {!isOnline && (
            <MyAppText size={14} tone="red">
              {string('noNetwork')}
            </MyAppText>
          )}
          {outcome === 'found' && (
            <Row role="status" gap={4}>
              <Icon name="done" size={u(18)} color={Colors.greenInk} />
              <MyAppText size={14} tone="green">
                {string('fetchingOrders', { name: platform.name.toLowerCase() })}
              </MyAppText>
            </Row>
          )}
        </View>
        <Row gap={12}>
          <View style={styles.rule} />
          <MyAppText size={16} tone="quiet" style={styles.or}>
            {string('or')}
          </MyAppText>
          <View style={styles.rule} />
        </Row>
        <Row gap={12}>
          <Button grow kind="outline" title={string('createManually')} onPress={createManuallyHandler} />
          <Button grow title={string('autoSync')} disabled={!isOnline} onPress={autoSyncHandler} />
        </Row>
      </Column>
    </Popup>
  )
}

const styles = StyleSheet.create({
  body: { padding: gutter, paddingTop: u(32) },
  // With room for what is said about the code.
  entry: { width: u(390), maxWidth: '100%', minHeight: u(84), alignSelf: 'center' },
  off: { backgroundColor: Colors.mist },
  rule: { flex: 1, height: 1, backgroundColor: Colors.line },
  or: { textTransform: 'capitalize' },
})
