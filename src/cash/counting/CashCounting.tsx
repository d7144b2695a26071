/*
 * Lists the country's notes and coins with a stepper and a typed field for each, and writes every
 * change to the store. The list itself holds no counts; a row selects its own from the store and
 * puts it back through setCount, so typing and stepping meet in one place. The list keeps the text
 * fields by row number, which lets it move the cursor on when a count is submitted.
 */
import { memo, useEffect, useRef, type Ref } from 'react'
import { StyleSheet, View, type TextInput } from 'react-native'
import { strToIdNumber } from '../../common/money'
import { Colors, font, isTablet, Styles, touch, u } from '../../common/theme'
import { keyboard } from '../../platform/keyboard'
import { after } from '../../platform/timers'
import { TypedInput } from '../../platform/TypedInput'
import { useAppSelector, useAppStore } from '../../store'
import { selectCountry, selectCurrency } from '../../store/selectors/restaurant'
import { Column, gutter, MyAppText, Row, Section, Stepper, useCountField, useString } from '../../ui'
import { selectCoinsAndNotes, selectCount, setCount } from './denominations'

const focusDelay = 200

/** A row for each note and coin of the restaurant's country. The counts are in the store, where they outlast a lock. */
export const CashCounting = memo(function CashCounting() {
  const string = useString()
  const country = useAppSelector(selectCountry)
  const currency = useAppSelector(selectCurrency)
  // Taken from the country's fixed list, not from the counted one, so a row keeps its place and
  // its field when a count returns to 0.
  const rows = useAppSelector(selectCoinsAndNotes)
  const fields = useRef<(TextInput | null)[]>([])
  // Submitting the last row asks for one past the end: with 10 rows, row 9 calls goTo(10), which
  // closes the keyboard.
  const goTo = (row: number) => (row < rows.length ? fields.current[row]?.focus() : keyboard.dismiss())

  useEffect(() => {
    keyboard.dismiss()
    // A phone's keyboard would cover half of the rows and the sum.
    if (!isTablet) return
    // What after returns is handed to React as the cleanup that runs when the list goes.
    return after(focusDelay, () => {
      // Whoever has chosen a row meanwhile must not find their count among the smallest coins.
      if (!fields.current.some((field) => field?.isFocused())) fields.current[0]?.focus()
    })
  }, [])

  return (
    <View>
      <Section title={string('selectFloatMoneyAmt')} />
      <Column gap={6} style={styles.rows}>
        <Row>
          <MyAppText money size={14} weight="bold" tone="ink" style={styles.worth}>
            {currency}
          </MyAppText>
          <MyAppText center size={14} weight="bold" tone="ink" style={Styles.grow}>
            {string('action')}
          </MyAppText>
        </Row>
        {rows.map(({ value }, row) => (
          <DenominationRow
            key={value}
            ref={(field) => void (fields.current[row] = field)}
            value={value}
            label={strToIdNumber(value, country)}
            onSubmitEditing={() => goTo(row + 1)}
          />
        ))}
      </Column>
    </View>
  )
})

/**
 * The parent supplies ref and onSubmitEditing, since a row doesn't know its place in the list.
 */
interface DenominationRowProps {
  value: string
  label: string
  onSubmitEditing(): void
  ref: Ref<TextInput>
}

function DenominationRow({ value, label, onSubmitEditing, ref }: DenominationRowProps) {
  const store = useAppStore()
  const count = useAppSelector((state) => selectCount(state, value))
  const { field, isWrong } = useCountField({ count, onCount: (counted) => setCount(store, value, counted) })
  // Reads the count at the press rather than from the render, so two quick steps up from 3 give 5
  // and not 4.
  const step = (by: number) => setCount(store, value, selectCount(store.getState(), value) + by)
  return (
    <Row>
      <MyAppText money size={20} weight="medium" tone="ink" style={styles.worth}>
        {label}
      </MyAppText>
      <Stepper inList label={label} value={count} onStep={step} style={styles.stepper}>
        <TypedInput
          {...field}
          ref={ref}
          aria-label={label}
          onSubmitEditing={onSubmitEditing}
          blurOnSubmit={false}
          enterKeyHint="next"
          placeholder="0"
          placeholderTextColor={Colors.hint}
          style={[styles.count, count ? font.bold : font.regular, isWrong && Styles.wrong]}
        />
      </Stepper>
    </Row>
  )
}

const styles = StyleSheet.create({
  rows: { paddingHorizontal: gutter, paddingVertical: u(6) },
  worth: { width: u(104), paddingRight: u(16) },
  stepper: { flex: 1, height: touch(46) },
  count: {
    width: '100%',
    height: '100%',
    fontSize: u(20),
    textAlign: 'center',
    color: Colors.ink,
    outlineColor: Colors.primaryBlue,
  },
})
