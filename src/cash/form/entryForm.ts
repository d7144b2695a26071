import { useState } from 'react'
import { AppConstants } from '../../common/appConstants'
import { convertToDecimal, readAmount } from '../../common/typedAmount'
import { newCashEntry } from '../../database'
import type { CashEntry } from '../../database/schema'
import { string, type TextKey } from '../../i18n'
import { useAppSelector, type RootState } from '../../store'
import { selectCountry } from '../../store/selectors/restaurant'

/** What staff fill in for an entry of the journal. */
export interface EntryForm {
  staffName: string
  /** As typed, or a number where nobody types it. */
  amount: string | number
  amountError: string | null
  reason: TextKey
  /** Stays while another reason is chosen, but counts only with "other". */
  typedReason: string
}

export interface FormProps {
  form: EntryForm
  change(fields: Partial<EntryForm>): void
}

export function useEntryForm(start: Partial<EntryForm> & Pick<EntryForm, 'reason'>): FormProps {
  const onDuty = useAppSelector(({ dashboard }) => dashboard.staffDetails?.user_name)
  const country = useAppSelector(selectCountry)
  const [form, setForm] = useState<Omit<EntryForm, 'amountError'>>({
    amount: '',
    typedReason: '',
    ...start,
    staffName: onDuty || start.staffName || '',
  })
  const { problem } = readAmount(String(form.amount), country)
  return {
    form: { ...form, amountError: problem },
    change: (fields) => setForm((earlier) => ({ ...earlier, ...fields })),
  }
}

const isMissing = {
  validEnterStaffName: ({ staffName }: EntryForm) => !staffName,
  validEnterAmount: ({ amount }: EntryForm) => amount === '',
  validEnterReason: ({ reason, typedReason }: EntryForm) => reason === 'other' && !typedReason,
  invalidDecimal: ({ amountError }: EntryForm) => amountError !== null,
}

/** What Done answers instead of writing; the fields are asked for in the order in which the form shows them. */
export function complaintAbout(form: EntryForm, last: 'reason' | 'amount'): TextKey | undefined {
  const middle = ['validEnterAmount', 'validEnterReason'] as const
  const inOrder = last === 'reason' ? middle : middle.toReversed()
  return (['validEnterStaffName', ...inOrder, 'invalidDecimal'] as const).find((check) => isMissing[check](form))
}

/** A fixed reason is stored in the language of the moment. A count closes the shift for which it was begun. */
export const entryOf = (state: RootState, type: string, form: EntryForm): CashEntry =>
  newCashEntry(
    state,
    {
      type,
      amount: Number(convertToDecimal(form.amount, selectCountry(state))),
      staff_name: form.staffName,
      reason: form.reason === 'other' ? form.typedReason : string(form.reason),
    },
    (type === AppConstants.kCloseCashier && state.realmReducer.countedDrawer) || undefined,
  )
