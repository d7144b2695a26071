import { useState, type ReactNode } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { AppConstants } from '../../common/appConstants'
import { Colors, isTablet, Styles } from '../../common/theme'
import { asTypedAmount } from '../../common/typedAmount'
import { string } from '../../i18n'
import { NoDraft } from '../../platform/Draft'
import { useAppSelector, type RootState } from '../../store'
import { selectCountry } from '../../store/selectors/restaurant'
import { Section, Switch } from '../../ui'
import { CashPopup, DateBand } from '../CashPopup'
import { CashCounting } from '../counting/CashCounting'
import { CountedSum } from '../counting/CountedSum'
import { clearCounts, selectCountedSum } from '../counting/denominations'
import { complaintAbout, entryOf, useEntryForm, type EntryForm } from '../form/entryForm'
import { AmountField, DoneButton, StaffField } from '../form/fields'
import { Reasons } from '../form/Reasons'
import { useHiding, useTill } from '../till'
import { exitAndReset, offerClosing, openCashier } from './steps'

const opening = {
  type: AppConstants.kOpenCashier,
  title: 'openCashier',
  counterLine: 'openingCashierForBillingCounter',
  reason: 'openingCashFloat',
  amountLabel: 'enterOpeningAmount',
  finish: openCashier,
} as const

const closing = {
  type: AppConstants.kCloseCashier,
  title: 'closeCashier',
  counterLine: 'closingCashierForBillingCounter',
  reason: 'eodUpdate',
  amountLabel: 'enterClosingAmount',
  finish: offerClosing,
} as const

/** What lies in the drawer at the beginning or the end of a shift, typed or counted. */
export function OpenCashierMainPopup() {
  const till = useTill()
  const { store } = till
  const mode = useAppSelector(({ popup }) => (popup.openCashierMainVisible ? opening : closing))
  const sum = useAppSelector(selectCountedSum)
  const [isCounting, setCounting] = useState(sum !== null)
  const fields = useEntryForm({ reason: mode.reason, ...(mode === closing && heldForm(store.getState())) })
  const form = isCounting ? { ...fields.form, amount: sum ?? '' } : fields.form

  const toggleSwitch = () => {
    fields.change({ amount: '' })
    setCounting(!isCounting)
  }
  // A report must not list notes and coins that its amount has nothing to do with.
  const typeAmount = (typed: Partial<EntryForm>) => {
    fields.change(typed)
    if (sum !== null) clearCounts(store)
  }
  const done = () => mode.finish(till, entryOf(store.getState(), mode.type, form))

  useHiding('openCashierMainVisible', 'closeCashierMainVisible')

  const counted = <CountedSum title={mode.amountLabel} sum={sum} />
  const details = (
    <>
      <DateBand />
      <Section gap={20}>
        <StaffField {...fields} />
        <Reasons {...fields} reasons={[mode.reason]} stacked={isCounting} />
        {!isCounting && <AmountField form={form} change={typeAmount} label={mode.amountLabel} />}
      </Section>
    </>
  )

  return (
    <CashPopup
      title={string(mode.title)}
      counterLine={mode.counterLine}
      header={{ showSecondTitle: isCounting, secondTitle: string('cashFloatCount') }}
      width={isCounting ? 944 : 720}
      scrolls={!isCounting}
      onClose={() => exitAndReset(store)}
      footer={
        <>
          <Switch title={string('switchToCashCounting')} isOn={isCounting} onPress={toggleSwitch} style={styles.half} />
          <View style={[styles.half, styles.row]}>
            <DoneButton complaint={complaintAbout(form, 'amount')} onPress={done} />
          </View>
        </>
      }
    >
      {isCounting ? <Counting details={details} sum={counted} /> : details}
    </CashPopup>
  )
}

/** The count beside the form on a tablet, above it on a phone. */
function Counting({ details, sum }: { details: ReactNode; sum: ReactNode }) {
  const count = (
    <NoDraft>
      <CashCounting />
    </NoDraft>
  )
  if (!isTablet) {
    return (
      <>
        <ScrollView>
          {count}
          {details}
        </ScrollView>
        {sum}
      </>
    )
  }
  return (
    <View style={[styles.row, styles.halves]}>
      <View style={Styles.grow}>
        <ScrollView>{details}</ScrollView>
        {sum}
      </View>
      <ScrollView style={[styles.half, styles.right]}>{count}</ScrollView>
    </View>
  )
}

/** The form as it was when its count didn't tally. */
function heldForm(state: RootState): Partial<EntryForm> {
  const entry = state.realmReducer.closeCashierReportObject?.cash_mgt_realm_obj
  if (!entry) return {}
  return {
    staffName: entry.staff_name ?? '',
    amount: asTypedAmount(entry.amount ?? 0, selectCountry(state)),
    ...(entry.reason !== string('eodUpdate') && { reason: 'other', typedReason: entry.reason ?? '' }),
  }
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  halves: { flexShrink: 1, minHeight: 0 },
  half: { flexGrow: 1, flexBasis: 0 },
  right: { borderLeftWidth: 1, borderLeftColor: Colors.line },
})
