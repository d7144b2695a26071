/*
 * Draws the tabs of a discount form and passes a choice through showTab, which clears the value,
 * search and preset but keeps the reason; choosing the open tab again changes nothing.
 */
import { Tabs, useString } from '../../ui'
import { showTab, type DiscountForm, type DiscountTab } from './form'

export interface FormProps {
  form: DiscountForm
  setForm(form: DiscountForm): void
}

const titles = { presets: 'presets', flat: 'flatCashDiscount', percentage: 'percentageDiscount' } as const

export function DiscountTabs({ form, setForm, hasPresets }: FormProps & { hasPresets?: boolean }) {
  const string = useString()
  const keys: DiscountTab[] = hasPresets ? ['presets', 'flat', 'percentage'] : ['flat', 'percentage']
  const tabs = keys.map((key) => ({ key, title: string(titles[key]) }))
  return <Tabs even tabs={tabs} chosen={form.tab} onChoose={(tab) => setForm(showTab(form, tab))} />
}
