import { useState } from 'react'
import { ScrollView, StyleSheet } from 'react-native'
import { Colors, Styles, touch, u } from '../../common/theme'
import { useMoney } from '../../shared/useMoney'
import { useAppDispatch, useAppSelector } from '../../store'
import { addOpenItem } from '../../store/commands'
import { selectCountry } from '../../store/selectors/restaurant'
import { Column, Field, MoneyField, MyAppText, Row, useString, WarningBox } from '../../ui'
import { Foot, FootButton, TotalRow } from '../Foot'
import { CounterChooser } from './CounterChooser'
import { formFor, maskQuantity, saleOf, type OpenItemChoice } from './openItemForm'

interface OpenItemProps {
  choice: OpenItemChoice
  /** With null when the dish is in the cart. */
  onChange(choice: OpenItemChoice | null): void
}

/** Sells a dish that is on no menu: its name, price and quantity, and the counters that cook it. */
export function OpenItem({ choice, onChange }: OpenItemProps) {
  const { openItemName: name, selectedOpenItem: item } = choice
  const string = useString()
  const money = useMoney()
  const dispatch = useAppDispatch()
  const country = useAppSelector(selectCountry)
  const kitchenCounters = useAppSelector(({ realmReducer }) => realmReducer.kitchenCounterList)
  const [form, setForm] = useState(() => formFor(choice, kitchenCounters, country))
  const { price, quantity, problem, total } = saleOf(form, item, country)
  const isPriceFixed = item !== null && item.open_price !== 1

  const checkAndSetOpenItemQuantity = (typed: string) => setForm({ ...form, quantity: maskQuantity(typed, country) })
  const add = () => {
    const kitchenCounterIds = form.counters.map(({ kitchen_counter_id }) => kitchen_counter_id!)
    addOpenItem(dispatch, { item: item ?? name, price, quantity, kitchenCounterIds })
    onChange(null)
  }
  return (
    <Column grow>
      <ScrollView contentContainerStyle={styles.form}>
        <Field
          label={string('newOpenItemName')}
          placeholder={string('enterHere')}
          value={name}
          editable={!item}
          onChangeText={(typed) => onChange({ openItemName: typed, selectedOpenItem: null })}
          style={[styles.field, item && styles.locked]}
        />
        <Row gap={12} style={[Styles.card, styles.times]}>
          <Column grow>
            <MoneyField
              {...numberField}
              label={string('price')}
              placeholder={string('enterPrice')}
              value={form.price}
              editable={!isPriceFixed}
              onChangeText={(typed) => setForm({ ...form, price: typed })}
              style={[styles.field, isPriceFixed && styles.locked]}
            />
          </Column>
          <MyAppText size={24} weight="bold" style={styles.by}>
            X
          </MyAppText>
          <Column grow>
            <Field
              {...numberField}
              autoFocus={isPriceFixed}
              label={string('qty')}
              placeholder={string('enterQuantity')}
              value={form.quantity}
              onChangeText={checkAndSetOpenItemQuantity}
              style={styles.field}
            />
          </Column>
        </Row>
        <WarningBox error={problem} hide={!problem} />
        <CounterChooser
          counters={kitchenCounters}
          openItemKitchenCounters={form.counters}
          setOpenItemKitchenCounters={(counters) => setForm({ ...form, counters })}
        />
      </ScrollView>
      <TotalRow title={`${string('totalAmount')}:`} amount={money(total)} />
      <Foot>
        <FootButton title={`${string('addItem')} | ${money(total)}`} disabled={!total || !name.trim()} onPress={add} />
      </Foot>
    </Column>
  )
}

/** These fields are too narrow for the button that empties a field. */
const numberField = { number: true, inputMode: 'decimal', hideWarning: true, control: <></> } as const

const styles = StyleSheet.create({
  form: { gap: u(16), padding: u(16) },
  field: { height: touch(56) },
  locked: { backgroundColor: Colors.mist },
  times: { alignItems: 'flex-end', padding: u(12) },
  by: { lineHeight: touch(56) },
})
