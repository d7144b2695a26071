import { useState } from 'react'
import { useAppDispatch } from '../../store'
import type { Topup } from '../../store/commands'
import { setPopupVisible } from '../../store/popup'
import { useString } from '../../ui'
import { CashDiscount } from './CashDiscount'
import { DiscountPopup, type OfOrder } from './DiscountPopup'
import { asTopup, openTopup, type BillTerms } from './form'

interface TopupOnBillProps extends OfOrder {
  /** The cart or the order, with the top-up that it has. */
  terms: BillTerms | null | undefined
  applyTopupOnSubmit(topup: Topup): void
}

/** An amount on top of a whole bill. It writes nothing itself. */
export function TopupOnBill({ terms, applyTopupOnSubmit, ...ofOrder }: TopupOnBillProps) {
  const string = useString()
  const dispatch = useAppDispatch()
  const [form, setForm] = useState(() => openTopup(terms))
  return (
    <DiscountPopup
      title={string('addTopup')}
      {...ofOrder}
      form={form}
      onApply={() => applyTopupOnSubmit(asTopup(form))}
      onClose={() => dispatch(setPopupVisible('topupOnBillVisible', false))}
    >
      <CashDiscount kind="topup" heading="addtopupAmt" form={form} setForm={setForm} />
    </DiscountPopup>
  )
}
