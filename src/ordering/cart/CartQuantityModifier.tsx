import { useEffect, useEffectEvent, useState } from 'react'
import { StyleSheet } from 'react-native'
import { measureOf } from '../../billing/measures'
import { Colors, font, Styles, u } from '../../common/theme'
import { mostCounted, mostMeasured } from '../../common/typedCount'
import type { CartItem } from '../../database/schema'
import { keyboard } from '../../platform/keyboard'
import { TypedInput } from '../../platform/TypedInput'
import { useAppDispatch } from '../../store'
import { decrementLine, incrementLine, setLineQuantity } from '../../store/commands'
import { MyAppText, Stepper, Touchable, useCountField, useIsWide, useString } from '../../ui'
import { useOrderTaking, useTaking } from '../creation/useOrderTaking'
import { unweighed } from './cartContents'

interface CartQuantityModifierProps {
  selectedCartItem: CartItem
  isWeighedNext: boolean
}

/** Minus, the quantity and plus. The quantity becomes a field only when tapped: one in each line would be slow. */
export function CartQuantityModifier({ selectedCartItem: line, isWeighedNext }: CartQuantityModifierProps) {
  const dispatch = useAppDispatch()
  const askedAgain = useTaking((state) => state.askedAgain)
  const [openedAt, setOpenedAt] = useState<number | null>(null)
  // Until a weight is asked for again: its digits would go here.
  const isTyping = openedAt === askedAgain
  const step = (by: number) => (by > 0 ? incrementLine : decrementLine)(dispatch, { line })
  return (
    <Stepper small inList label={line.item_name ?? undefined} value={line.quantity ?? 0} onStep={step}>
      {isTyping || isWeighedNext ? (
        <QuantityField
          key={askedAgain}
          line={line}
          handlePreviousValue={() => setOpenedAt(null)}
          opensItself={isWeighedNext}
        />
      ) : (
        <Touchable onPress={() => setOpenedAt(askedAgain)} style={styles.count}>
          <MyAppText money center size={18} weight="bold" tone="ink">
            {line.quantity}
          </MyAppText>
        </Touchable>
      )}
    </Stepper>
  )
}

interface QuantityFieldProps {
  line: CartItem
  handlePreviousValue(): void
  opensItself: boolean
}

/**
 * Every digit that is typed goes into the cart at once; a field left empty changes nothing. What turns out to be no
 * count, such as a barcode, gives the line back the quantity that it had.
 */
function QuantityField({ line, handlePreviousValue, opensItself }: QuantityFieldProps) {
  const string = useString()
  const dispatch = useAppDispatch()
  const taking = useOrderTaking()
  const isBesideMenu = useIsWide()
  const [isTouched, setTouched] = useState(false)
  // Staff may be about to tap the next dish: a keyboard that comes up on the screen would take that for a digit.
  const isQuiet = opensItself && isBesideMenu && !isTouched
  const handleQuantityChange = (quantity: number, isTyped: boolean) => {
    taking.typeWeight(isTyped && quantity !== unweighed ? line.cart_item_id : null)
    if (quantity) setLineQuantity(dispatch, { line, quantity })
  }
  const isWeighed = () => taking.state.typed === line.cart_item_id
  // A phone's cart closes over its field, which then loses no focus.
  const leave = useEffectEvent(() => {
    if (isWeighed()) taking.endWeighing([line])
  })
  useEffect(() => () => leave(), [])
  const { field, isWrong } = useCountField({
    count: line.quantity ?? 0,
    onCount: handleQuantityChange,
    most: measureOf(line) ? mostMeasured : mostCounted,
    givesBack: true,
  })
  return (
    <TypedInput
      {...field}
      // On a phone several weights may be missing: the next one doesn't take the keys from a count that staff have tapped.
      autoFocus={isBesideMenu || !opensItself || !keyboard.hasField()}
      aria-label={string('qty')}
      onBlur={() => {
        handlePreviousValue()
        // Beside the menu staff see the weight that they pass over.
        if (isWeighed() || isBesideMenu) taking.endWeighing([line])
      }}
      inputMode={isQuiet ? 'none' : field.inputMode}
      onTouchStart={() => setTouched(true)}
      style={[font.bold, styles.field, isWrong && Styles.wrong]}
    />
  )
}

const styles = StyleSheet.create({
  count: { justifyContent: 'center' },
  field: { width: '100%', height: '100%', fontSize: Math.max(16, u(18)), textAlign: 'center', color: Colors.ink },
})
