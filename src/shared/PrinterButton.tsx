import { PrinterCheck, PrinterX } from 'lucide-react'
import { createRef, useContext, useEffect, useEffectEvent, useState } from 'react'
import { Animated, Easing, View } from 'react-native'
import { Colors } from '../common/theme'
import { ShownScreen } from '../platform/shownScreen'
import { useAppDispatch, useAppSelector } from '../store'
import {
  selectHasPrinterButton,
  selectPrinterBadge,
  selectPrinterButtonAction,
  selectPrinterProblemCount,
  selectPrinterShakes,
  selectShakeDelay,
  selectShakeDuration,
} from '../store/selectors/printers'
import { ToolButton, useString } from '../ui'

/** Where the button stands, for the summary that drops down from it. */
export const printerButtonPlace = createRef<View>()

/** Tells how the printers are, and leads to the popups about them. Nothing where the restaurant watches none. */
export function PrinterButton() {
  const dispatch = useAppDispatch()
  const isShown = useAppSelector(selectHasPrinterButton)
  const type = useAppSelector(selectPrinterButtonAction)
  const translateX = useShake()
  if (!isShown) return null
  return (
    <View ref={printerButtonPlace}>
      <Animated.View style={{ transform: [{ translateX }] }}>
        <PrinterSign onPress={() => dispatch({ type, payload: true })} />
      </Animated.View>
    </View>
  )
}

export function PrinterSign({ onPress }: { onPress?(): void }) {
  const string = useString()
  const isFine = useAppSelector((state) => selectPrinterProblemCount(state) === 0)
  return (
    <ToolButton
      icon={isFine ? PrinterCheck : PrinterX}
      color={isFine ? Colors.greenInk : Colors.redInk}
      count={useAppSelector(selectPrinterBadge)}
      label={string('checkPrinterStatus')}
      onPress={onPress}
    />
  )
}

/** One shake: where to, in how many milliseconds. */
const swings = [
  [2, 50],
  [-2, 100],
  [0, 50],
]
const oneShake = 200

function useShake(): Animated.Value {
  const [offset] = useState(() => new Animated.Value(0))
  const shakes = useAppSelector(selectPrinterShakes)
  const SHAKE_DELAY = useAppSelector(selectShakeDelay)
  const SHAKE_DUR = useAppSelector(selectShakeDuration)
  const isShown = useContext(ShownScreen)

  // Under another screen a round is left out, but the timer runs on: staff come and go more often than it fires.
  const shake = useEffectEvent(() => {
    const swing = ([toValue, duration]: number[]) =>
      Animated.timing(offset, { toValue, duration, easing: Easing.linear, useNativeDriver: false })
    const SHAKE_FREQ = Math.floor(SHAKE_DUR / oneShake)
    if (isShown) Animated.loop(Animated.sequence(swings.map(swing)), { iterations: SHAKE_FREQ }).start()
  })
  useEffect(() => {
    if (!shakes) return
    const timer = setInterval(() => shake(), SHAKE_DELAY + SHAKE_DUR)
    return () => {
      clearInterval(timer)
      offset.setValue(0)
    }
  }, [shakes, SHAKE_DELAY, SHAKE_DUR, offset])
  return offset
}
