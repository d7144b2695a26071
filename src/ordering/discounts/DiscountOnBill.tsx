/*
 * Holds the form for a discount on a whole bill and shows either the presets or the entry of a
 * value, depending on the chosen tab. The presets are settled first, since they decide which tab
 * the form opens on. Children replace the form through setForm, and on applying it is turned into
 * a BillDiscount for the caller, after which the popup closes itself.
 */
import { useState } from 'react'
import { now } from '../../common/clock'
import { isTablet } from '../../common/theme'
import { useAppStore } from '../../store'
import type { BillDiscount } from '../../store/commands'
import { setPopupVisible } from '../../store/popup'
import { useString } from '../../ui'
import { CashDiscount } from './CashDiscount'
import { DiscountPopup, type OfOrder } from './DiscountPopup'
import { DiscountTabs } from './DiscountTabs'
import { asBillDiscount, openDiscount, type BillTerms } from './form'
import { PresetChooser } from './PresetChooser'
import { presetsOnOffer } from './presets'

interface DiscountOnBillProps extends OfOrder {
  /** The cart or the order, with the discount that it has. */
  terms: BillTerms | null | undefined
  isFromCartScreen: boolean
  applyDiscountOnSubmit(discount: BillDiscount): void
}

/** A discount on a whole bill: a preset, an amount or a percentage. It writes nothing itself. */
export function DiscountOnBill(props: DiscountOnBillProps) {
  const { terms, isFromCartScreen, applyDiscountOnSubmit, ...ofOrder } = props
  const string = useString()
  // The store itself, not a selector: the state is read once at the opening, and later changes
  // don't redraw the popup.
  const store = useAppStore()
  // As they are at the opening: none comes or goes under a finger.
  const [presets] = useState(() => {
    const { restaurantDetail: restaurant, discountList } = store.getState().realmReducer
    // Null hides the presets tab altogether, while an empty list still shows it, with nothing to
    // choose.
    return restaurant?.settings?.discount?.preset ? presetsOnOffer(discountList, restaurant.time_zone, now()) : null
  })
  // Opening on presets drops the value that the bill has, because showTab clears it on a change of
  // tab: a flat discount of 10 starts with value 0 there, but with 10 on the flat tab.
  const [form, setForm] = useState(() => openDiscount(terms, presets ? 'presets' : 'flat'))
  const heading = presets ? 'selectDiscountAmount' : 'selectDiscountAmountPerItem'
  return (
    <DiscountPopup
      title={string('addDiscount')}
      {...ofOrder}
      form={form}
      tabs={<DiscountTabs form={form} setForm={setForm} hasPresets={presets !== null} />}
      height={isTablet ? 620 : 690}
      onApply={() => applyDiscountOnSubmit(asBillDiscount(form))}
      onClose={() => store.dispatch(setPopupVisible('discountOnBillVisible', false))}
    >
      {presets && form.tab === 'presets' ? (
        <PresetChooser form={form} setForm={setForm} presets={presets} isFromCartScreen={isFromCartScreen} />
      ) : (
        <CashDiscount kind="discount" heading={heading} form={form} setForm={setForm} />
      )}
    </DiscountPopup>
  )
}
