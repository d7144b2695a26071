import { useState } from 'react'
import { StyleSheet, TextInput } from 'react-native'
import { Colors, font, u } from '../../common/theme'
import type { CartItem } from '../../database/schema'
import { useAppDispatch } from '../../store'
import { decrementLine, incrementLine, setLineQuantity } from '../../store/commands'
import { Stepper, useString } from '../../ui'

/** Minus, a field and plus for a line's quantity. Every digit that is typed goes into the cart at once. */
export function CartQuantityModifier({ selectedCartItem: line }: { selectedCartItem: CartItem }) {
  const string = useString()
  const dispatch = useAppDispatch()
  // What was typed stands for as long as the line is the one that it was typed over.
  const [typed, setTyped] = useState<{ text: string; over: CartItem } | null>(null)

  const handleQuantityChange = (entered: string) => {
    const text = entered.replace(/\D/g, '').replace(/^0+/, '')
    setTyped({ text, over: line })
    if (text) setLineQuantity(dispatch, { line, quantity: Number(text) })
  }
  const step = (by: number) => (by > 0 ? incrementLine : decrementLine)(dispatch, { line })
  return (
    <Stepper small inList label={line.item_name ?? undefined} value={line.quantity ?? 0} onStep={step}>
      <TextInput
        selectTextOnFocus
        aria-label={string('qty')}
        inputMode="numeric"
        value={typed?.over === line ? typed.text : String(line.quantity)}
        onChangeText={handleQuantityChange}
        onBlur={() => setTyped(null)}
        style={[font.bold, styles.field]}
      />
    </Stepper>
  )
}

const styles = StyleSheet.create({
  field: { width: '100%', height: '100%', fontSize: Math.max(16, u(18)), textAlign: 'center', color: Colors.ink },
})
