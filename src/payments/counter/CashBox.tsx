/*
 * Offers a field for the cash received, filled in with the sum due, and a row of suggested
 * amounts. Typing and the suggestions both feed the one text in `useAmountField`, from which the
 * amount is read back. The done button and the keyboard's submit key share a handler, which passes
 * a usable amount to `offerCash`; nothing is recorded here.
 */
import { StyleSheet, View } from 'react-native'
import { Colors, isTablet, Styles, touch, u } from '../../common/theme'
import { string } from '../../i18n'
import { useBackPress } from '../../platform/backPress'
import { showToast } from '../../platform/toast'
import { useMoney } from '../../shared/useMoney'
import { useAppSelector, useAppStore } from '../../store'
import { selectCountry } from '../../store/selectors/restaurant'
import { Button, Column, Grid, Icon, MoneyField, MyAppText, Row } from '../../ui'
import { Sign } from '../methods/PaymentModeRow'
import { getCashPresetSuggestions } from '../methods/quickAmounts'
import { selectSettlement } from '../settlement'
import { offerCash } from './cashChecks'
import { useAmountField } from './useAmountField'

/** Takes the amount of cash that a guest hands over. */
export function CashBox() {
  const store = useAppStore()
  const money = useMoney()
  const country = useAppSelector(selectCountry)
  const { kind, due } = useAppSelector(selectSettlement)
  // Until something is typed the text follows the due, so pressing done straight away offers the
  // exact sum. A field that staff have emptied stays empty and does not fall back to the due.
  const { text, isTyped, amount, problem, onChangeText, setAmount } = useAmountField(due)
  // Suggestions are made only for a single order; merged bills and a guest's share get none.
  const quickAmounts = kind === 'order' ? getCashPresetSuggestions(due, country) : []
  const isReady = due > 0 && amount > 0
  useBackPress(() => true, isTyped)
  // A text that is no amount counts as 0, which would leave the button disabled. It is kept
  // pressable, though dimmed, so that the press can say what is wrong. `isReady` is tested here
  // too because the submit key does not pass through the button.
  const doneHandler = () => {
    if (problem) showToast(problem)
    else if (isReady) offerCash(store, amount)
  }

  return (
    <Row gap={gap} style={styles.box}>
      {isTablet && <CashSign />}
      <Column gap={gap} style={styles.controls}>
        <Row gap={gap}>
          <View style={styles.field}>
            <MoneyField
              amount
              hideWarning
              aria-label={string('cash')}
              value={text}
              onChangeText={onChangeText}
              onSubmitEditing={doneHandler}
              {...(!isTablet && { lead: <CashSign /> })}
              style={styles.high}
              inputStyle={isTablet ? styles.large : text.length > 8 && styles.small}
            />
          </View>
          <Button
            main
            title={string('done')}
            disabled={!isReady && !problem}
            dimmed={Boolean(problem)}
            onPress={doneHandler}
            style={styles.done}
          />
        </Row>
        {quickAmounts.length > 0 && (
          <Grid columns={isTablet ? 3 : Math.max(quickAmounts.length, 2)} gap={gap}>
            {quickAmounts.map((quick) => (
              <Button
                key={quick}
                main
                kind="outline"
                title={money(quick)}
                onPress={() => setAmount(quick)}
                style={[styles.quick, quick === amount && Styles.chosen]}
              />
            ))}
          </Grid>
        )}
      </Column>
    </Row>
  )
}

/**
 * Stands in a column of its own on a tablet; on a phone it is small enough to lead the money
 * field.
 */
function CashSign() {
  const color = Colors.greenInk
  return (
    <Column gap={isTablet ? 8 : 0} style={styles.sign}>
      {isTablet ? <Sign icon="cash" color={color} size={56} /> : <Icon name="cash" color={color} size={u(24)} />}
      <MyAppText size={isTablet ? 20 : 12} weight={isTablet ? 'bold' : 'medium'} tone="ink">
        {string('cash')}
      </MyAppText>
    </Column>
  )
}

/**
 * The flex bases below build on this gap. On a tablet the sign takes one share of the free width,
 * and the controls take three on top of two gaps. Within the controls the field gets two shares
 * and one gap, and the button one share, so their edges match four equal columns.
 */
const gap = isTablet ? 12 : 8
/**
 * Shared by the field and the done button, which keeps the two level.
 */
const height = touch(isTablet ? 64 : 56)

const styles = StyleSheet.create({
  box: {
    minHeight: isTablet ? u(165) : undefined,
    paddingHorizontal: u(16),
    paddingVertical: u(12),
    borderBottomWidth: 1,
    borderBottomColor: Colors.line,
    backgroundColor: Colors.white,
  },
  sign: { alignItems: 'center', ...(isTablet ? { flex: 1 } : { paddingLeft: u(10) }) },
  // Three of the four columns that the tiles below stand in, with the gaps between them.
  controls: { flexGrow: 3, flexShrink: 1, flexBasis: 2 * u(gap), minWidth: 0 },
  field: { flexGrow: 2, flexBasis: u(gap), minWidth: 0 },
  high: { height },
  large: { fontSize: u(32) },
  small: { paddingHorizontal: 0, fontSize: u(18) },
  done: { flex: 1, minHeight: height, paddingHorizontal: 0 },
  quick: { paddingHorizontal: 0 },
})
