import { useState } from 'react'
import { createRoot } from 'react-dom/client'
import { Provider } from 'react-redux'
import { emptyPin, PinBoxes } from '../../src/access/PinBoxes'
import { TypedInput } from '../../src/platform/TypedInput'
import { configureStore } from '../../src/store'
import { Field, MoneyField, useCountField } from '../../src/ui'

/** Each kind of field that staff type into, filled as they find it. */
function Fields() {
  const [pin, setPin] = useState(emptyPin)
  const [search, setSearch] = useState('T5')
  const [cash, setCash] = useState('148.00')
  const [discount, setDiscount] = useState('10')
  return (
    <>
      <Count />
      <MoneyField label="Cash" value={cash} onChangeText={setCash} />
      <Field number label="Discount" value={discount} onChangeText={setDiscount} />
      <Field label="Search" value={search} onChangeText={setSearch} />
      <PinBoxes pin={pin} onChange={setPin} />
    </>
  )
}

function Count() {
  const [count, setCount] = useState(12)
  const { field } = useCountField({ count, onCount: setCount })
  return <TypedInput {...field} aria-label="Guests" />
}

const root = document.createElement('div')
document.body.replaceChildren(root)
createRoot(root).render(
  <Provider store={configureStore()}>
    <Fields />
  </Provider>,
)
