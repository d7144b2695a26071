import { useState } from 'react'
import { StyleSheet, TextInput } from 'react-native'
import { Colors, font, u } from '../../common/theme'
import type { CartItem } from '../../database/schema'
import { useAppDispatch } from '../../store'
import { decrementLine, incrementLine, setLineQuantity } from '../../store/commands'
import { MyAppText, Stepper, Touchable, useString } from '../../ui'

/** Minus, the quantity and plus. The quantity becomes a field only when tapped: one in each line would be slow. */
export function CartQuantityModifier({ selectedCartItem: line }: { selectedCartItem: CartItem }) {
  const dispatch = useAppDispatch()
  const [isTyping, setTyping] = useState(false)
  const step = (by: number) => (by > 0 ? incrementLine : decrementLine)(dispatch, { line })
  return (
    <Stepper small inList label={line.item_name ?? undefined} value={line.quantity ?? 0} onStep={step}>
      {isTyping ? (
        <QuantityField line={line} handlePreviousValue={() => setTyping(false)} />
      ) : (
        <Touchable onPress={() => setTyping(true)} style={styles.count}>
          <MyAppText money center size={18} weight="bold" tone="ink">
            {line.quantity}
          </MyAppText>
        </Touchable>
      )}
    </Stepper>
  )
}

/** Every digit that is typed goes into the cart at once; a field left empty changes nothing. */
function QuantityField({ line, handlePreviousValue }: { line: CartItem; handlePreviousValue(): void }) {
  const string = useString()
  const dispatch = useAppDispatch()
  // What was typed stands for as long as the line is the one that it was typed over.
  const [typed, setTyped] = useState<{ text: string; over: CartItem } | null>(null)
  const handleQuantityChange = (entered: string) => {
    const text = entered.replace(/\D/g, '').replace(/^0+/, '')
    setTyped({ text, over: line })
    if (text) setLineQuantity(dispatch, { line, quantity: Number(text) })
  }
  return (
    <TextInput
      autoFocus
      selectTextOnFocus
      aria-label={string('qty')}
      inputMode="numeric"
      value={typed?.over === line ? typed.text : String(line.quantity)}
      onChangeText={handleQuantityChange}
      onBlur={handlePreviousValue}
      style={[font.bold, styles.field]}
    />
  )
}

const styles = StyleSheet.create({
  count: { justifyContent: 'center' },
  field: { width: '100%', height: '100%', fontSize: Math.max(16, u(18)), textAlign: 'center', color: Colors.ink },
})
