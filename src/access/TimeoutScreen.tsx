import { useEffect, useState } from 'react'
import { Image, StyleSheet, View } from 'react-native'
import { Colors, font, h, m, v } from '../common/theme'
import { useBackPress } from '../platform/backPress'
import { useKeyPress } from '../platform/keyPress'
import type { ScreenProps } from '../platform/navigation'
import { useWhileShown } from '../platform/shownScreen'
import { every } from '../platform/timers'
import { ActionTypes, closeScreen, useAppDispatch, useAppSelector } from '../store'
import { selectGlobalSettings } from '../store/selectors/restaurant'
import { MyAppText, Touchable, useString } from '../ui'
import { lockDevice } from './lockDevice'
import { countDownText, secondsToLock } from './lockTimes'
import coffeeGoesCold from './pictures/coffeeGoesCold.svg'

/** Asks whether anybody is still there, and locks the device when nobody answers in time. */
export function TimeoutScreen({ componentId }: ScreenProps) {
  const string = useString()
  const dispatch = useAppDispatch()
  const timeout = useAppSelector((state) => selectGlobalSettings(state)?.lock_screen_timeout)
  const [left, setLeft] = useState(() => secondsToLock(timeout))
  const isOver = left <= 0

  useWhileShown(() => {
    // While the device sleeps the ticks stop, and the time goes on.
    const end = Date.now() + left * 1000
    return every(1000, () => setLeft((seconds) => Math.min(seconds - 1, Math.round((end - Date.now()) / 1000))))
  })
  useEffect(() => {
    if (isOver) lockDevice(dispatch)
  }, [isOver, dispatch])

  const goBack = () => {
    if (isOver) return
    dispatch({ type: ActionTypes.SET_HIDDEN, payload: false })
    closeScreen(componentId)
  }
  useKeyPress(goBack)
  useBackPress(() => {
    goBack()
    return true
  })

  return (
    <Touchable unseen onPress={goBack} style={styles.page}>
      <View style={styles.card}>
        <Image source={{ uri: coffeeGoesCold }} style={styles.picture} />
        <MyAppText role="heading" style={[styles.title, font.bold]}>{string('stillThere')}</MyAppText>
        <MyAppText style={styles.text}>
          {string('screenWillLock')}
          <MyAppText money weight="bold" style={styles.text}>{countDownText(Math.max(0, left))}</MyAppText>
        </MyAppText>
      </View>
    </Touchable>
  )
}

const styles = StyleSheet.create({
  page: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: h(16),
    backgroundColor: Colors.headerFooterBg,
  },
  card: {
    width: h(560),
    maxWidth: '100%',
    alignItems: 'center',
    padding: h(32),
    borderRadius: m(16),
    backgroundColor: Colors.white,
    boxShadow: `0 8px 32px ${Colors.shadowColor}1a`,
  },
  picture: { width: h(490), maxWidth: '100%', aspectRatio: 490 / 280 },
  title: { marginTop: v(24), fontSize: m(28), textAlign: 'center', color: Colors.black },
  text: { marginTop: v(12), fontSize: m(20), textAlign: 'center' },
})
