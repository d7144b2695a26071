/*
 * Draws two sections, one for an amount or a percentage and one for its reason, for discounts and
 * top-ups alike. It holds no state: both sections read the caller's form, and an accepted tap or a
 * keystroke hands setForm a whole new form built by the helpers in form.ts. The kind picks the
 * sign, the placeholder and the reasons, while the form's tab decides between money and percent.
 */
import { StyleSheet, View } from 'react-native'
import { font, isTablet, touch, u } from '../../common/theme'
import type { TextKey } from '../../i18n'
import { showToast } from '../../platform/toast'
import { useMoney } from '../../shared/useMoney'
import { useAppSelector } from '../../store'
import { selectCountry, selectCurrency } from '../../store/selectors/restaurant'
import { Choice, Field, Grid, MoneyField, MyAppText, Section, useString } from '../../ui'
import type { FormProps } from './DiscountTabs'
import { chooseValue, giveReason, quickValues, reasonOf, typeValue, type Bounds } from './form'

interface CashDiscountProps extends FormProps, Pick<Bounds, 'dish'> {
  kind: keyof typeof kinds
  heading: TextKey
}

/**
 * The sign is only for show: a top-up and a discount both hold a positive value in the form, and
 * canApply wants more than 0.
 */
const kinds = {
  discount: {
    sign: '-',
    placeholder: 'enterDiscountValues',
    reasons: ['celebrations', 'discountToStaff', 'loyalCustomer', 'issueWithFoodService'],
  },
  topup: {
    sign: '+',
    placeholder: 'enterTopupValues',
    reasons: ['extraServices', 'additionalOrders', 'bookingFees', 'preOrdered'],
  },
} as const

/** An amount or a percentage, tapped or typed, and the reason for it. */
export function CashDiscount(props: CashDiscountProps) {
  return (
    <>
      <Value {...props} />
      <Reason {...props} />
    </>
  )
}

/**
 * Tapping and typing both end in typeValue, so they stay in step: for the country ID a tapped
 * 15000 fills the field with "15.000", and typing "15.000" lights that same button.
 */
function Value({ form, setForm, kind, heading, dish }: CashDiscountProps) {
  const string = useString()
  const money = useMoney()
  const country = useAppSelector(selectCountry)
  const symbol = useAppSelector(selectCurrency)
  const { sign, placeholder } = kinds[kind]
  const isPercentage = form.tab === 'percentage'
  const Input = isPercentage ? Field : MoneyField

  // A quick value that comes back with an error is only announced, and the form stays as it was. A
  // typed one goes into the form together with its error, so that staff can correct it in the
  // field.
  const choose = (value: number) => {
    const chosen = chooseValue(form, value, { country, dish })
    if (chosen.error) showToast(chosen.error)
    else setForm(chosen)
  }
  return (
    <Section title={string(heading)}>
      <Grid columns={3}>
        {quickValues(form.tab, country).map((value) => (
          <Choice key={value} chosen={value === form.value} onPress={() => choose(value)} style={styles.quick}>
            <MyAppText center size={isTablet ? 18 : 14} weight="bold" tone={value === form.value ? 'blue' : 'ink'}>
              {isPercentage ? `${value}%` : sign + money(value)}
            </MyAppText>
          </Choice>
        ))}
      </Grid>
      <View style={styles.typed}>
        <Input
          number
          unit={isPercentage ? '%' : sign + symbol}
          placeholder={string(placeholder)}
          inputMode="decimal"
          value={form.typed}
          error={form.error}
          onChangeText={(typed) => setForm(typeValue(form, typed, { country, dish }))}
          style={styles.field}
          inputStyle={form.typed !== '' && font.bold}
        />
      </View>
    </Section>
  )
}

function Reason({ form, setForm, kind }: CashDiscountProps) {
  const string = useString()
  // Reasons are stored and compared as translated text, not as keys: one saved in another language
  // matches no button and shows up in the free field instead.
  const reasons = kinds[kind].reasons.map((key) => string(key))
  // Empty when the reason was given on another tab, so no button is lit and the free field is
  // blank, though the form still holds the text.
  const reason = reasonOf(form)
  return (
    <Section title={string('selectReason')}>
      <Grid columns={isTablet ? 3 : 2}>
        {reasons.map((text) => (
          <Choice
            key={text}
            title={text}
            chosen={text === reason}
            onPress={() => setForm(giveReason(form, text, false))}
          />
        ))}
        <View style={styles.otherReason}>
          <Field
            hideWarning
            placeholder={string('enterOtherReasons')}
            value={form.reason.isTyped || !reasons.includes(reason) ? reason : ''}
            onChangeText={(text) => setForm(giveReason(form, text, true))}
            style={styles.field}
          />
        </View>
      </Grid>
    </Section>
  )
}

const styles = StyleSheet.create({
  quick: { justifyContent: 'center', paddingHorizontal: u(4) },
  // What is wrong stands in the section's margin, so the reasons stay where they are.
  typed: { minHeight: touch(56) + u(22), marginBottom: -u(16) },
  field: { height: touch(56) },
  otherReason: { gridColumn: 'span 2' } as object,
})
