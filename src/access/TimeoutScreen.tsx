import { useEffect, useState } from 'react'
import { Image, StyleSheet } from 'react-native'
import { Colors, Styles, u } from '../common/theme'
import { useBackPress } from '../platform/backPress'
import { useKeyPress } from '../platform/keyPress'
import type { ScreenProps } from '../platform/navigation'
import { useWhileShown } from '../platform/shownScreen'
import { every } from '../platform/timers'
import { ActionTypes, closeScreen, useAppDispatch, useAppSelector } from '../store'
import { selectGlobalSettings } from '../store/selectors/restaurant'
import { Column, gutter, MyAppText, Touchable, useString } from '../ui'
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
      <Column gap={12} style={[Styles.card, styles.card]}>
        <Image source={{ uri: coffeeGoesCold }} style={styles.picture} />
        <MyAppText role="heading" center size={28} weight="bold" tone="ink">
          {string('stillThere')}
        </MyAppText>
        <MyAppText center size={20} tone="quiet">
          {string('screenWillLock')}
          <MyAppText money size={20} weight="bold" tone="ink">
            {countDownText(Math.max(0, left))}
          </MyAppText>
        </MyAppText>
      </Column>
    </Touchable>
  )
}

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: gutter, backgroundColor: Colors.mist },
  card: { width: u(540), maxWidth: '100%', padding: gutter, paddingBottom: u(32) },
  picture: { aspectRatio: 490 / 280 },
})
